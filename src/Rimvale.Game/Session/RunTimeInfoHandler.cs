namespace Rimvale.Game;

/// <summary>What holds for one run of the game and is never saved, as far as no feature keeps it by itself.</summary>
public sealed class RunTimeInfoHandler
{
    // What the servers said at the start.

    /// <summary>The part of the server's addresses that leads to this game.</summary>
    public string gameCode { get; set; } = "";

    /// <summary>The version of the configuration that the server has.</summary>
    public string gameSubVersion { get; set; } = "";

    public string ABTestingId { get; set; } = "";

    /// <summary>When the player first started the game, in milliseconds since 1970.</summary>
    public long installTimeStamp { get; set; }

    public long InstallTimeInSeconds => installTimeStamp / 1000;

    // How far the start has come.
    public bool gameLaunched { get; set; }
    public bool launchOperationsCompleted { get; set; }
    public bool splashLoadingCompleted { get; set; }
    public bool isGamelaunchedSuccessfully { get; set; }

    /// <summary>Whether the menu still has to show the cards that others gave the player.</summary>
    public bool showCardsOnLaunch { get; set; }

    /// <summary>The scene that the player is in.</summary>
    public string currentScene { get; set; } = "";

    // The player's team.
    public string currentUserClanId { get; set; } = "";
    public string currentUserRole { get; set; } = "";
    public string currentClanName { get; set; } = "";
    public string currentClanIconId { get; set; } = "";

    /// <summary>The box of a match that the player saw fall into its slot.</summary>
    public BoxesSessionInfo? SeenMatchBox { get; set; }

    /// <summary>The id under which the next rewarded video counts.</summary>
    public string rewardVideoUniqueId { get; set; } = "";

    public int avilableRewardVideoAds { get; set; }

    // Why the last request failed, for the analytics of the alert that tells of it.
    public string connectionALertType { get; set; } = "";
    public string EventdebugResponseStr { get; set; } = "";

    /// <summary>The place of the court that the player entered last, from 1; 0 when there was none in this run.</summary>
    public int previousRoom { get; set; }

    /// <summary>The court that the player saw open last. Its bundle is offered after the first match there.</summary>
    public string recentOpenedBundleCourtID { get; set; } = "";

    /// <summary>What the menu's top bar told last. After a match it counts on from there.</summary>
    public (long Coins, long Gems, long Trophies)? ShownAmounts { get; set; }

    /// <summary>The screen or panel that the player is on.</summary>
    public string currentScreenPanel { get; set; } = "";

    /// <summary>The colours that players choose from. They are known by their place here.</summary>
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
            OnFaceChanged.Tell?.Invoke();
        }
    }

    /// <summary>The player has another picture, or it is there now.</summary>
    public Signal<Action> OnFaceChanged { get; } = new();
}
