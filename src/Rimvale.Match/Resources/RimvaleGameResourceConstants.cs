namespace Rimvale.Match;

/// <summary>The paths under which the match finds its templates. Whoever builds one registers it under its path.</summary>
public static class RimvaleGameResourceConstants
{
    public const string blindTestAnimationPath = "Prefabs/VFXandTutorial/CardEffects/BlindFx";
    public const string cleanShotCardEffectsPath = "Prefabs/VFXandTutorial/CardEffects/CleanShot";
    public const string snowFallFXPath = "Prefabs/VFXandTutorial/CardEffects/SnowFallFX";
    public const string cardHudFreezerAnimationPath = "Prefabs/VFXandTutorial/CardEffects/CardHudFreezerAnimation";
    public const string gravityFXPath = "Prefabs/VFXandTutorial/CardEffects/GravityFx";
    public const string magnetAnimationPath = "Prefabs/VFXandTutorial/CardEffects/Magnet";
    public const string multiplierCardAnimation = "Prefabs/VFXandTutorial/CardEffects/MultiplierFx";
    public const string rapidFireFx = "Prefabs/VFXandTutorial/CardEffects/RapidFireFx";
    public const string windFX = "Prefabs/VFXandTutorial/CardEffects/WindFX";
    public const string fartCloudPath = "Prefabs/VFXandTutorial/CardEffects/FartCloud";
    public const string sameSpotPath = "Prefabs/VFXandTutorial/CardEffects/Anchor";
    public const string vampirePath = "Prefabs/VFXandTutorial/CardEffects/Vampire";
    public const string brickWallPath = "Prefabs/VFXandTutorial/CardEffects/BrickWall";
    public const string movingHoopPath = "Prefabs/VFXandTutorial/CardEffects/MovingHoop";
    public const string softBackBoardPath = "Prefabs/VFXandTutorial/CardEffects/SoftBackBoard";
    public const string twoBasketsPath = "Prefabs/VFXandTutorial/CardEffects/TwoBaskets";
    public const string hideScorePath = "Prefabs/VFXandTutorial/CardEffects/HideScoreFx";
    public const string skillShotPath = "Prefabs/VFXandTutorial/CardEffects/SkillShotFx";
    public const string pongPath = "Prefabs/VFXandTutorial/CardEffects/Pong";
    public const string earthquakePath = "Prefabs/VFXandTutorial/CardEffects/Earthquake";
    public const string onFirePath = "Prefabs/VFXandTutorial/CardEffects/OnFire";
    public const string ufoPath = "Prefabs/VFXandTutorial/CardEffects/UFO";
    public const string slamDunkPath = "Prefabs/VFXandTutorial/CardEffects/SlamDunk";
    public const string ceilingPath = "Prefabs/VFXandTutorial/CardEffects/Ceiling";
    public const string clubbingPath = "Prefabs/VFXandTutorial/CardEffects/Clubbing";
    public const string blimpPath = "Prefabs/VFXandTutorial/CardEffects/BlimpFx";
    public const string kidsHoopPath = "Prefabs/VFXandTutorial/CardEffects/KidsHoopFx";
    public const string rainbowsPath = "Prefabs/VFXandTutorial/CardEffects/RainbowFx";
    public const string xxlHoopPath = "Prefabs/VFXandTutorial/CardEffects/XXLHoopFx";
    public const string bankShotsOnlyPath = "Prefabs/VFXandTutorial/CardEffects/OnlyBankShotsFx";
    public const string bounceShotPath = "Prefabs/VFXandTutorial/CardEffectsDefault/BounceShotFx";
    public const string bouncyRimPath = "Prefabs/VFXandTutorial/CardEffectsDefault/BouncyRimFx";
    public const string cardSpeedUpPath = "Prefabs/VFXandTutorial/CardEffectsDefault/CardSpeedUpFx";
    public const string deflatePath = "Prefabs/VFXandTutorial/CardEffectsDefault/DeflateFx";
    public const string hoopAngleDownPath = "Prefabs/VFXandTutorial/CardEffectsDefault/HoopAngleDownFx";
    public const string hoopAngleUpPath = "Prefabs/VFXandTutorial/CardEffectsDefault/HoopAngleUpFx";
    public const string hoopShrinkerPath = "Prefabs/VFXandTutorial/CardEffectsDefault/HoopShrinkerFx";
    public const string slowAimPath = "Prefabs/VFXandTutorial/CardEffectsDefault/SlowAimFx";
    public const string defaultFxPath = "Prefabs/VFXandTutorial/CardEffectsDefault/DefaultCardFx";
    public const string defaultCourtPath = "Prefabs/VFXandTutorial/Courts/DefaultCourt";
    public const string beachCourtPath = "Prefabs/VFXandTutorial/Courts/BeachCourt";
    public const string genericCourtPath = "Prefabs/VFXandTutorial/Courts/GenericCourt";
    public const string nightCourtPath = "Prefabs/VFXandTutorial/Courts/NightCourt";
    public const string airportCourtPath = "Prefabs/VFXandTutorial/Courts/AirportCourt";
    public const string trainStationPath = "Prefabs/VFXandTutorial/Courts/TrainStation";
    public const string junkYardPath = "Prefabs/VFXandTutorial/Courts/JunkYard";
    public const string neonPath = "Prefabs/VFXandTutorial/Courts/Neon";
    public const string roofTopPath = "Prefabs/VFXandTutorial/Courts/Rooftop";
    public const string moonPath = "Prefabs/VFXandTutorial/Courts/Moon";
    public const string lightedBallsPathPrefix = "Art/Rimvale_InGameResources/LightedBalls/";
    public const string defaultLightsTemplatePath = "Art/Rimvale_InGameResources/AdditionalCourtAssets/DefaultLights";
    public const string streetLightsTemplatePath = "Art/Rimvale_InGameResources/AdditionalCourtAssets/StreetCourtLights";
    public const string beachLightsTemplatePath = "Art/Rimvale_InGameResources/AdditionalCourtAssets/BeachCourtLights";
    public const string genericCourtLightsTemplatePath = "Art/Rimvale_InGameResources/AdditionalCourtAssets/GenericCourtLights";
    public const string nightCourtLightsTemplatePath = "Art/Rimvale_InGameResources/AdditionalCourtAssets/NightCourtLights";
    public const string pointAreaQuadTemplatePath = "Prefabs/GamePlay/PointAreaQuad";
    public const string uiBallSpritesResourcesPath = "Balls/Balls_Sprite";

    /// <summary>The template of a card's effect on the court; none for those that have the common one.</summary>
    public static string? EffectPathOf(CARD_TYPE card) => card switch
    {
        CARD_TYPE.MULTIPLIER => multiplierCardAnimation,
        CARD_TYPE.HIDE_SCORE => hideScorePath,
        CARD_TYPE.BASKET_LARGE => xxlHoopPath,
        CARD_TYPE.VAMPIRE_BUCKETS => vampirePath,
        CARD_TYPE.MAGNET => magnetAnimationPath,
        CARD_TYPE.SAME_SPOT => sameSpotPath,
        CARD_TYPE.WINDY => windFX,
        CARD_TYPE.FART_CLOUD => fartCloudPath,
        CARD_TYPE.GRAVITY => gravityFXPath,
        CARD_TYPE.HOOP_TILT_UP => hoopAngleUpPath,
        CARD_TYPE.FREEZER => snowFallFXPath,
        CARD_TYPE.HOOP_TILT_DOWN => hoopAngleDownPath,
        CARD_TYPE.BLIND_TEST => blindTestAnimationPath,
        CARD_TYPE.EARTHQUAKE => earthquakePath,
        CARD_TYPE.PISTONS => rapidFireFx,
        CARD_TYPE.BRICK_WALL => brickWallPath,
        CARD_TYPE.DR_DIET => hoopShrinkerPath,
        CARD_TYPE.MOVING_HOOPS => movingHoopPath,
        CARD_TYPE.CLEAN_SHOT => cleanShotCardEffectsPath,
        CARD_TYPE.SOFT_BACKBOARD => softBackBoardPath,
        CARD_TYPE.CEILING => ceilingPath,
        CARD_TYPE.DEFLATE_BALL => deflatePath,
        CARD_TYPE.SLOW_AIM => slowAimPath,
        CARD_TYPE.TWO_BASKETS => twoBasketsPath,
        CARD_TYPE.RUBBER_RING => bouncyRimPath,
        CARD_TYPE.CARD_SPEED_UP => cardSpeedUpPath,
        CARD_TYPE.ONLY_BANK_SHOT => bankShotsOnlyPath,
        CARD_TYPE.SKILL_SHOT => skillShotPath,
        CARD_TYPE.PONG => pongPath,
        CARD_TYPE.ON_FIRE => onFirePath,
        CARD_TYPE.UFO => ufoPath,
        CARD_TYPE.SLAM_DUNK => slamDunkPath,
        CARD_TYPE.CLUBBING => clubbingPath,
        CARD_TYPE.BLIMP => blimpPath,
        CARD_TYPE.BOUNCE_SHOT => bounceShotPath,
        CARD_TYPE.KIDS_HOOP => kidsHoopPath,
        CARD_TYPE.RAINBOWS => rainbowsPath,
        _ => null,
    };

    /// <summary>The template of a court; none for one that isn't known.</summary>
    public static string? PathOf(Court court) => court switch
    {
        Court.Default => defaultCourtPath,
        Court.Beach => beachCourtPath,
        Court.Generic => genericCourtPath,
        Court.Night => nightCourtPath,
        Court.Airport => airportCourtPath,
        Court.TrainStation => trainStationPath,
        Court.JunkYard => junkYardPath,
        Court.Neon => neonPath,
        Court.Rooftop => roofTopPath,
        Court.Moon => moonPath,
        _ => null,
    };
}
