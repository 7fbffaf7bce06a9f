namespace Rimvale.Game;

/// <summary>Constants of the game that no server can change.</summary>
public static partial class RVConstants
{
    public enum SCENE { LAUNCH, MAINMENU, GAMEPLAY, VERSES_SCENE }

    /// <summary>
    /// The number of matches in the tutorial, which count as played. The lesson about weekly leagues requires at least one more match.
    /// </summary>
    public const int FTUE_MATCHES_TO_BE_PLAYED = 2;

    /// <summary>The number of courts that a player must have reached for the lesson about weekly leagues.</summary>
    public const int ROOMS_TO_BE_UNLOCKED_TO_TRIGGER_WEEKLY_LEAGUES = 3;

    /// <summary>The name of a setting. If its value isn't empty, the next start downloads the configuration again.</summary>
    public const string RefineGameInfo = "RefineGameInfo";

    /// <summary>Whether this is a debug build, for the developers of the game.</summary>
    public const bool IsDevelopment =
#if DEBUG
        true;
#else
        false;
#endif

    /// <summary>Returns the name with which a scene is loaded.</summary>
    public static string GetSceneNameWithSceneType(SCENE scene) => scene switch
    {
        SCENE.LAUNCH => "Launch",
        SCENE.MAINMENU => "MainMenu",
        SCENE.GAMEPLAY => GameScene.Name,
        SCENE.VERSES_SCENE => "VsScreen",
        _ => "",
    };
}
