using System.Text.Json.Serialization;

namespace Rimvale.Game;

/// <summary>
/// What this machine knows of the player and no server does: above all, by which ids the servers know them. It is saved whole after changes
/// and when the game ends.
/// </summary>
public sealed record UserLocalDB
{
    public const string FileName = "LocalDB/UserInfo.json";

    /// <summary>The id that the servers gave the player. A file without it is none of ours.</summary>
    [JsonRequired]
    public string vdID { get; set; } = "";

    /// <summary>The same for a player without a social account.</summary>
    public string guestID { get; set; } = "";

    /// <summary>The id that the player goes by: the social account's, or else the servers'.</summary>
    public string userID { get; set; } = "";

    public string facebookID { get; set; } = "";

    // What the stored configuration was made for.
    public string gameVersion { get; set; } = "";
    public string gameInfoVersion { get; set; } = "";

    public string deviceToken { get; set; } = "";
    public string deviceName { get; set; } = "";
    public string bucketName { get; set; } = "";
    public string bucketCode { get; set; } = "";
    public string trackingQuestId { get; set; } = "";

    /// <summary>The player chose the name, so no social account may change it.</summary>
    public bool isProfileNameModified { get; set; }

    public bool isCleanShotTutorialShown { get; set; }
    public GameLocalData gameLocalData { get; set; } = new();

    /// <summary>The challenges whose notice the player has seen.</summary>
    public List<int> activeChallenges { get; set; } = [];

    public List<PostFTUEGameData> postFTUEGameDatas { get; set; } = [];
    public int watchCount { get; set; }
    public int wallOpenCount { get; set; }
    public bool didIAP { get; set; }
    public int winCount { get; set; }
    public CalendarData calendarData { get; set; } = new();

    /// <summary>Counts a visit of a screen in one of the first games, and answers how many there were.</summary>
    public int UpdatePanelVisitData(string panelName, int gameNumber)
    {
        if (postFTUEGameDatas.Find(game => game.gameNumber == gameNumber) is not { } data)
            postFTUEGameDatas.Add(data = new() { gameNumber = gameNumber });
        if (data.panelsData.Find(visited => visited.panelName == panelName) is not { } panel)
            data.panelsData.Add(panel = new() { panelName = panelName });
        return ++panel.visitCount;
    }

    /// <summary>Records a day of the calendar.</summary>
    public void UpdateCalendarData(int month, int day, bool isClaimed)
    {
        if (GetMonthData(month) is not { } data)
        {
            calendarData.monthDatas.Add(data = new() { month = month });
            (calendarData.currentMonth, calendarData.currentDay) = (month, day);
        }
        if (data.dayDatas.Find(recorded => recorded.day == day) is not { } record)
            data.dayDatas.Add(record = new() { day = day });
        record.isClaimed = isClaimed;
    }

    public MonthData? GetMonthData(int month) => calendarData.monthDatas.Find(data => data.month == month);

    /// <summary>The record of a month's day, counted from 1 in the order in which they were recorded.</summary>
    public DayData? GetDayData(int month, int day) => GetMonthData(month)?.dayDatas.ElementAtOrDefault(day - 1);

    public void ClearCalendarData() => calendarData = new();

    public void ClearMonthData(int month)
    {
        calendarData.monthDatas.RemoveAll(data => data.month == month);
        (calendarData.testMonth, calendarData.runningDay, calendarData.currentMonth, calendarData.currentDay) = (0, 0, 0, 0);
    }
}

public sealed record GameLocalData
{
    // The ranks that were last shown, so that a screen can let the player see them change.
    public int bestGlobalRank { get; set; }
    public int leaguePreviousRank { get; set; }
    public int globalPreviousRank { get; set; }
    public string previousLeagueID { get; set; } = "";
    public string previousLeagueUniqueId { get; set; } = "";
    public List<LeagueUserRank> leagueUsersPreviousRankList { get; set; } = [];

    public int lauchTimeShown_BundleCount { get; set; } = 1;
    public string currentBundleId { get; set; } = "";

    /// <summary>The number of the deck for the next match; 0 before one was chosen.</summary>
    public int selectedDeck { get; set; }

    /// <summary>The match whose result has not reached the server.</summary>
    public string gameMatchId { get; set; } = "";

    /// <summary>The language that the stored configuration was made for.</summary>
    public string currentLanguage { get; set; } = "en";

    /// <summary>The courts whose opening the player has seen.</summary>
    public List<RoomUnlockInfo> roomUnlockInfoList { get; set; } = [];

    public InGameNotificationList inGameNotifications { get; set; } = new();

    // The notes on friends have a file of their own by now, which begins with these.
    public InGameFBGiftSessionList inGameFBGiftSessionList { get; set; } = new();
    public List<FriendMatchResult> friendsMatchesResultList { get; set; } = [];

    public List<ChallengeMileStoneProgress> challengeMileStoneProgressesList { get; set; } = [];
}

public sealed record RoomUnlockInfo
{
    public string roomID { get; set; } = "";
}

public sealed record LeagueUserRank
{
    public string userID { get; set; } = "";
    public int previousRank { get; set; }
}

/// <summary>What the menu's badges tell of.</summary>
public sealed record InGameNotificationList
{
    public List<InGameNoficationModel> unlockedCards { get; set; } = [];
    public List<InGameNoficationModel> unlockedBalls { get; set; } = [];
    public List<NewsInfo> newsOffersNotificationInfo { get; set; } = [];

    /// <summary>Forgets the new cards and balls.</summary>
    public void ClearData()
    {
        unlockedCards.Clear();
        unlockedBalls.Clear();
    }
}

public sealed record InGameNoficationModel
{
    public string ObjectCode { get; set; } = "";
    public int objectCount { get; set; }
}

/// <summary>The gifts between the player and their friends.</summary>
public sealed record InGameFBGiftSessionList
{
    public List<FBGiftAccept> fbGiftAcceptInfoList { get; set; } = [];
    public List<FBGiftRequest> fbGiftRequestInfoList { get; set; } = [];
}

public sealed record ChallengeMileStoneProgress
{
    public string objectCode { get; set; } = "";
    public string progress { get; set; } = "";
}

/// <summary>The screens that a player opened in one of the first games.</summary>
public sealed record PostFTUEGameData
{
    public int gameNumber { get; set; }
    public List<PanelInfo> panelsData { get; set; } = [];
}

public sealed record PanelInfo
{
    public string panelName { get; set; } = "";
    public int visitCount { get; set; }
}

/// <summary>The days of the calendar, and whose reward was claimed.</summary>
public sealed record CalendarData
{
    public int testMonth { get; set; } = 3;
    public int runningDay { get; set; }
    public int currentMonth { get; set; }
    public int currentDay { get; set; }
    public List<MonthData> monthDatas { get; set; } = [];
}

public sealed record MonthData
{
    public int month { get; set; }
    public List<DayData> dayDatas { get; set; } = [];
}

public sealed record DayData
{
    public int day { get; set; }
    public bool isClaimed { get; set; }
}

[JsonSourceGenerationOptions(RespectNullableAnnotations = true)]
[JsonSerializable(typeof(UserLocalDB))]
sealed partial class UserLocalFormat : JsonSerializerContext;
