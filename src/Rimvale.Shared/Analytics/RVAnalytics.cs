using System.Globalization;
using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Rimvale.Shared;

/// <summary>
/// Takes the events that tell how the game is played, and writes them to a file on this machine. They go nowhere else. The file has an event a
/// line, with what each destination hears of it under that one's name.
/// </summary>
public class RVAnalytics : Component
{
    public const string FileName = "GameDoc/AnalyticsDB/AnalyticsData.json";

    const long MostBytes = 4 << 20;

    /// <summary>More fields than these the destination "analytics" doesn't take.</summary>
    const int MostAnalyticsFields = 10;

    /// <summary>Leaves all scripts as they are, so that people can read the file.</summary>
    static readonly JsonSerializerOptions Plain = new() { Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping };

    Journal? _journal;

    /// <summary>Who hears of an event: those who count how the game goes, those who care for the player, or both.</summary>
    public enum AnalyticsType { ALL, ANALYTICS_ONLY = 4, ENGAGEMENT_ONLY }

    /// <summary>The events; each travels under its name.</summary>
    public enum Event
    {
        None, PelloraPlayStart = 2, PelloraPlayEnd, PelloraCardUpgrade, PelloraCurrencySink, PelloraCurrencySource, PelloraCourtUnlock,
        PelloraBoxStart, PelloraBoxOpen, FtueComplete, PelloraPlayInitiate, PelloraPlayCancel, PelloraFtueStageStart,
        PelloraFtueStageEnd, PelloraNewsOpen = 18, PelloraMessageRead, PelloraMessageEngage, PelloraFtueMessageShow, PlayDisconnect,
        PelloraQuestClaim, PelloraProfileChange, PelloraInternetDisconnect, PelloraSocialLink, PelloraSocialDisconnect, SessionStart,
        GameInfoLoadSuccess, SessionLoadSuccess, UserLoginSuccess, SceneLoadOnLaunch, VDOpSuccess, SplashAnimSuccess, AppLaunchSuccess,
        FTUEInterrupt, NoNetworkOnLaunch, FirstLaunch, SpalshAnimFinished, PostFTUE_GameStart, PostFTUE_GameEnd, MainMenuToGamePlay,
        SlingShot, FirstOpponent, PowerCardUse, GameEndedEvent, PlayStartCardData, PlayEndCardData, ApiFailure, AdStarted, AdEnded,
        AdNotAvailable, OfferWall, DailyCalendar, Quest, InstantBox, VideoAd,
    }

    /// <summary>The screens whose visits are counted in a player's first games.</summary>
    public enum PANEL_TYPE { MainMenu, ModeSelection, WagerGateWay, BallSelection, VsScreen }

    /// <summary>Tells how many matches the player has played, once that is known.</summary>
    public Func<long?> MatchesPlayed { get; set; } = static () => null;

    /// <summary>The one of this game.</summary>
    public static RVAnalytics Of(Host host) => host.GetOrAddSingleton<RVAnalytics>();

    /// <summary>Tells everybody of an event.</summary>
    public void LogEvent(Event what, params IEnumerable<(string Key, object? Value)> data) => LogEvent(what, AnalyticsType.ALL, data);

    public virtual void LogEvent(Event what, AnalyticsType type, params IEnumerable<(string Key, object? Value)> data)
    {
        // The last words of others come when the file is closed.
        if (IsDestroyed) return;
        var values = data.Select(static pair => (pair.Key, Value: ToText(pair.Value))).ToList();
        var all = MatchesPlayed() is { } count ? [.. values, ("matches_played", ToText(count))] : values;
        var entry = new JsonObject
        {
            ["time"] = Host.Options.WallClock.GetUtcNow().ToString("yyyy-MM-ddTHH:mm:ss.fffZ", CultureInfo.InvariantCulture),
            ["event"] = $"{what}"
        };
        if (type != AnalyticsType.ENGAGEMENT_ONLY) entry["analytics"] = ToJson(all.Count <= MostAnalyticsFields ? all : values);
        if (type != AnalyticsType.ANALYTICS_ONLY) entry["engagement"] = ToJson(all);
        _journal ??= new(Host.Files.Player, FileName, MostBytes);
        _journal.Write(entry.ToJsonString(Plain));
    }

    protected override void OnDestroyed() => _journal?.Dispose();

    static string ToText(object? value) => Convert.ToString(value, CultureInfo.InvariantCulture) ?? "";

    static JsonObject ToJson(List<(string Key, string Value)> values) =>
        new(values.Select(static pair => KeyValuePair.Create<string, JsonNode?>(pair.Key, pair.Value)));
}

/// <summary>What coins and gems are called in analytics.</summary>
public enum RimvaleCurrencyType { None, Soft, Hard }
