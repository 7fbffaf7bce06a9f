namespace Rimvale.Game;

/// <summary>Data that are only valid for one run of the game and never saved. Most features hold such data themselves.</summary>
public sealed class RunTimeInfoHandler
{
    /// <summary>
    /// The code that stands for this game in the server's addresses. The server sends it at the start, but
    /// <see cref="ServerSettings.GameCode"/> can replace it.
    /// </summary>
    public string gameCode { get; set; } = "";

    /// <summary>The version of the server's configuration.</summary>
    public string gameSubVersion { get; set; } = "";

    public string ABTestingId { get; set; } = "";

    /// <summary>When the player's account was created, in milliseconds since 1970.</summary>
    public long installTimeStamp { get; set; }

    public long InstallTimeInSeconds => installTimeStamp / 1000;

    // Which steps of the game's start are complete.
    public bool gameLaunched { get; set; }
    public bool launchOperationsCompleted { get; set; }
    public bool splashLoadingCompleted { get; set; }
    public bool isGamelaunchedSuccessfully { get; set; }

    /// <summary>Whether the menu still has to show the cards that other players gave the player, if there are any.</summary>
    public bool showCardsOnLaunch { get; set; }

    /// <summary>The scene that the player is in.</summary>
    public string currentScene { get; set; } = "";

    // The player's team.
    public string currentUserClanId { get; set; } = "";
    public string currentUserRole { get; set; } = "";
    public string currentClanName { get; set; } = "";
    public string currentClanIconId { get; set; } = "";

    /// <summary>The last won box that the player has seen fall into its slot. It isn't shown falling again.</summary>
    public BoxesSessionInfo? SeenMatchBox { get; set; }

    /// <summary>The server's id for the next rewarded video. Empty if there is none.</summary>
    public string rewardVideoUniqueId { get; set; } = "";

    public int avilableRewardVideoAds { get; set; }

    // Why the last request failed, for the analytics event of the alert about it.
    public string connectionALertType { get; set; } = "";
    public string EventdebugResponseStr { get; set; } = "";

    /// <summary>
    /// The number of the court that is selected when the player next chooses one, from 1. It is usually the last one that they played on.
    /// With 0, or if a new court has opened, the highest open court is selected.
    /// </summary>
    public int previousRoom { get; set; }

    /// <summary>
    /// The id of the last new court that the player has been shown. If they play their next match there, the store's bundle for the court
    /// is offered again afterwards.
    /// </summary>
    public string recentOpenedBundleCourtID { get; set; } = "";

    /// <summary>The amounts that the menu's top bar showed last. After a match, the bar counts from these to the new amounts.</summary>
    public (long Coins, long Gems, long Trophies)? ShownAmounts { get; set; }

    /// <summary>The screen or panel that the player is on.</summary>
    public string currentScreenPanel { get; set; } = "";

    /// <summary>The colours that players can choose. Profiles store the index in this list.</summary>
    public IReadOnlyList<Color> profileColors { get; } =
    [
        Color.White, new(0, 255, 255), new(23, 17, 236), new(250, 116, 17), new(243, 40, 147),
        new(157, 40, 243), new(40, 243, 67), new(243, 4, 48), new(147, 57, 147), new(8, 86, 135),
    ];

    public Color selectedProfileColor { get; set; } = Color.White;

    /// <summary>The player's own picture, if they have one.</summary>
    public Picture? profilePic
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            OnFaceChanged.Listeners?.Invoke();
        }
    }

    /// <summary>Raised when the player's picture has changed or been loaded.</summary>
    public Signal<Action> OnFaceChanged { get; } = new();
}
