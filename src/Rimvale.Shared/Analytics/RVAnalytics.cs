using System.Globalization;
using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Rimvale.Shared;

/// <summary>
/// A log of how the game is played, in a file on this machine. Nothing is sent anywhere. Each line is one event. Its fields are grouped by
/// the kind of service that they are meant for, "analytics" or "engagement".
/// </summary>
public class RVAnalytics : Component
{
    public const string FileName = "GameDoc/AnalyticsDB/AnalyticsData.json";

    const long MaxBytes = 4 << 20;

    /// <summary>If an event would have more fields than this for the "analytics" destination, matches_played is left out.</summary>
    const int MaxAnalyticsFields = 10;

    /// <summary>Leaves characters of all scripts unescaped, so that people can read the file.</summary>
    static readonly JsonSerializerOptions Plain = new() { Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping };

    Journal? _journal;

    /// <summary>
    /// The destinations of an event: "analytics" is for statistics about the game, and "engagement" for services that address single
    /// players, for instance with messages.
    /// </summary>
    public enum AnalyticsType { ALL, ANALYTICS_ONLY = 4, ENGAGEMENT_ONLY }

    /// <summary>The events. They are written to the file by name, so renaming one changes the data.</summary>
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

    /// <summary>The screens whose visits are counted in a player's first games after the tutorial.</summary>
    public enum PANEL_TYPE { MainMenu, ModeSelection, WagerGateWay, BallSelection, VsScreen }

    /// <summary>Returns how many matches the player has played, or null as long as that isn't known.</summary>
    public Func<long?> MatchesPlayed { get; set; } = static () => null;

    /// <summary>Returns the game's only instance. The first call creates it.</summary>
    public static RVAnalytics Of(Host host) => host.GetOrAddSingleton<RVAnalytics>();

    /// <summary>Logs an event for all destinations.</summary>
    public void LogEvent(Event what, params IEnumerable<(string Key, object? Value)> data) => LogEvent(what, AnalyticsType.ALL, data);

    public virtual void LogEvent(Event what, AnalyticsType type, params IEnumerable<(string Key, object? Value)> data)
    {
        // Other components can still log events while the game closes. Ignore them once the file is closed.
        if (IsDestroyed) return;
        var values = data.Select(static pair => (pair.Key, Value: ToText(pair.Value))).ToList();
        var all = MatchesPlayed() is { } count ? [.. values, ("matches_played", ToText(count))] : values;
        var entry = new JsonObject
        {
            ["time"] = Host.Options.WallClock.GetUtcNow().ToString("yyyy-MM-ddTHH:mm:ss.fffZ", CultureInfo.InvariantCulture),
            ["event"] = $"{what}"
        };
        if (type != AnalyticsType.ENGAGEMENT_ONLY) entry["analytics"] = ToJson(all.Count <= MaxAnalyticsFields ? all : values);
        if (type != AnalyticsType.ANALYTICS_ONLY) entry["engagement"] = ToJson(all);
        _journal ??= new(Host.Files.Player, FileName, MaxBytes);
        _journal.Write(entry.ToJsonString(Plain));
    }

    protected override void OnDestroyed() => _journal?.Dispose();

    static string ToText(object? value) => Convert.ToString(value, CultureInfo.InvariantCulture) ?? "";

    static JsonObject ToJson(List<(string Key, string Value)> values) =>
        new(values.Select(static pair => KeyValuePair.Create<string, JsonNode?>(pair.Key, pair.Value)));
}

/// <summary>The names of the currencies in analytics: coins are "Soft", gems are "Hard".</summary>
public enum RimvaleCurrencyType { None, Soft, Hard }
