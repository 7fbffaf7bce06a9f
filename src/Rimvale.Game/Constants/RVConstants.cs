namespace Rimvale.Game;

/// <summary>What the game's build settles, and no server.</summary>
public static partial class RVConstants
{
    public enum SCENE
    {
        LAUNCH, LOADING, MAINMENU, GAMEPLAY, VERSES_SCENE, MULTIPLAYER_SCENE, GAMEOVER_SCENE, DUMMY, SPECIAL_EVENT_GAMEOVER_SCENE,
        TUTORIAL_BOX_SCENE, SAMPLE,
    }

    // How many matches and courts a player must have behind them for a lesson.
    public const int FTUE_MATCHES_TO_BE_PLAYED = 2;
    public const int POST_FTUE_BOT_GAMES_TO_BE_PLAYED = 3;
    public const int MATCHES_TO_BE_PLAYED_TO_TRIGGER_PROFILE_NAME_CHANGE = 6;
    public const int MATCHES_TO_BE_PLAYED_TO_TRIGGER_QUESTS_TUTORIAL = 10;
    public const int ROOMS_TO_BE_UNLOCKED_TO_TRIGGER_CARD_UPGRADE = 2;
    public const int ROOMS_TO_BE_UNLOCKED_TO_TRIGGER_WEEKLY_LEAGUES = 3;

    /// <summary>The setting that makes a development build download the configuration anew.</summary>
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
        SCENE.LOADING => "Loading",
        SCENE.MAINMENU => "MainMenu",
        SCENE.GAMEPLAY => GameScene.Name,
        SCENE.VERSES_SCENE => "VsScreen",
        SCENE.MULTIPLAYER_SCENE => "Multiplayer",
        SCENE.GAMEOVER_SCENE => "GameOver",
        SCENE.DUMMY => "Dummy",
        SCENE.SPECIAL_EVENT_GAMEOVER_SCENE => "SpecialEventGameOverScene",
        SCENE.TUTORIAL_BOX_SCENE => "TutorialBoxScene",
        SCENE.SAMPLE => "Sample",
        _ => "",
    };
}
