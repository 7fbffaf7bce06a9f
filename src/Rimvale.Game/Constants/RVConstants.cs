namespace Rimvale.Game;

/// <summary>What the game's build settles, and no server.</summary>
public static partial class RVConstants
{
    public enum SCENE { LAUNCH, MAINMENU, GAMEPLAY, VERSES_SCENE }

    // How many matches and courts a player must have behind them for a lesson.
    public const int FTUE_MATCHES_TO_BE_PLAYED = 2;
    public const int ROOMS_TO_BE_UNLOCKED_TO_TRIGGER_WEEKLY_LEAGUES = 3;

    /// <summary>The setting that makes the next start download the configuration anew, unless it is empty.</summary>
    public const string RefineGameInfo = "RefineGameInfo";

    /// <summary>Whether this build is for those who make the game.</summary>
    public const bool IsDevelopment =
#if DEBUG
        true;
#else
        false;
#endif

    /// <summary>The name by which scenes are loaded.</summary>
    public static string GetSceneNameWithSceneType(SCENE scene) => scene switch
    {
        SCENE.LAUNCH => "Launch",
        SCENE.MAINMENU => "MainMenu",
        SCENE.GAMEPLAY => GameScene.Name,
        SCENE.VERSES_SCENE => "VsScreen",
        _ => "",
    };
}
