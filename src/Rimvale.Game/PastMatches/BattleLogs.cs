using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Rimvale.Game;

/// <summary>
/// The player's recent and favourite matches. Their file can have a few megabytes, so background tasks handle it without delaying a frame:
/// one chain of tasks loads and adds matches, another one saves them.
/// </summary>
public sealed class BattleLogs(LocalFiles files) : Component
{
    const string FileName = "Logs/BattleLogs.json";
    const string OpenMatch = "Logs/OpenMatch.json";
    const int MaxRecent = 15;

    /// <summary>
    /// The recordings are JSON texts within the JSON file. This encoder writes their quotes as \" instead of the longer \u0022.
    /// </summary>
    static readonly BattleLogFormat Format = new(new()
    {
        Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping, RespectNullableAnnotations = true
    });

    readonly Lock _turn = new();
    Task _work = Task.CompletedTask;
    Task _saving = Task.CompletedTask;
    volatile bool _isSaved = true;

    /// <summary>
    /// The matches, or null until they are loaded. Each change creates a new record, because another thread may be saving the old one.
    /// </summary>
    public RVMatchesList? battleLogList { get; private set; }

    /// <summary>The place in the list from which the player went to watch a match. After the replay, the list opens there again.</summary>
    public WatchedPlace? Watched { get; set; }

    /// <summary>
    /// Loads the matches if necessary. When the task ends, <see cref="battleLogList"/> contains them, including the matches that were added
    /// before this call.
    /// </summary>
    public Task ReadDataFromFile() => Do(Load);

    /// <summary>Adds a match that has just ended. If there are too many, the oldest one is removed.</summary>
    /// <param name="match">Creates the match's data. Called on another thread, because writing all events as text takes time.</param>
    public void UpdateBattleLogDataToFile(Func<RVMatchData> match) => Do(() =>
    {
        Load();
        Add(match());
    });

    /// <summary>
    /// Saves the state of the match that is being played. If the game quits before the match has ended, the list of past matches shows this
    /// state.
    /// </summary>
    public void NoteOpenMatch(RVMatchData match) => Do(() => files.Write(OpenMatch, match, Format.RVMatchData));

    /// <summary>Adds a match that ended while the player was away, unless it is in the list already.</summary>
    public void AddMissed(MissedMatch missed) => Do(() =>
    {
        Load();
        if (battleLogList!.recent.Concat(battleLogList.favourite).Any(match => match.matchId == missed.match_id)) return;
        var match = files.Read(OpenMatch, Format.RVMatchData) is { } open && open.matchId == missed.match_id ? open
            : new() { matchId = missed.match_id, battleMetaData = new() { en = missed.opponent } };
        match.win = match.battleMetaData.didWin = missed.end == MissedEnd.Won;
        (match.battleMetaData.wtc, match.battleMetaData.ltc) = (Math.Max(0, missed.trophies), Math.Max(0, -missed.trophies));
        Add(match);
    });

    /// <summary>Adds a match to the favourites, which are kept permanently.</summary>
    public void MakeReplayAsFavourite(RVMatchData match)
    {
        if (match.isFavourite) return;
        match.isFavourite = true;
        Change(logs => logs with { favourite = [.. logs.favourite, match] });
    }

    /// <summary>Removes a match from the favourites. If it is also one of the recent matches, it stays among them.</summary>
    public void RemoveReplay(RVMatchData match)
    {
        match.isFavourite = false;
        Change(logs => logs with { favourite = [.. logs.favourite.Where(other => !ReferenceEquals(other, match))] });
    }

    protected override void OnDestroyed()
    {
        _work.Wait();
        _saving.Wait();
    }

    void Add(RVMatchData match) => Change(logs => logs with { recent = [.. logs.recent.TakeLast(MaxRecent - 1), match] });

    Task Do(Action work) => _work = Continue(_work, work);

    /// <summary>Runs some work after a task. An error is logged, and doesn't prevent the work that follows.</summary>
    static Task Continue(Task before, Action work) => before.ContinueWith(_ =>
    {
        try
        {
            work();
        }
        catch (Exception error)
        {
            Log.Error($"A past match can't be saved: {error}");
        }
    }, TaskScheduler.Default);

    void Change(Func<RVMatchesList, RVMatchesList> change)
    {
        lock (_turn)
        {
            battleLogList = change(battleLogList!);
            _isSaved = false;
            _saving = Continue(_saving, Save);
        }
    }

    /// <summary>Saves the matches if they have changed. Several changes in quick succession are saved together.</summary>
    void Save()
    {
        if (_isSaved) return;
        _isSaved = true;
        files.Write(FileName, battleLogList!, Format.RVMatchesList);
    }

    void Load()
    {
        if (battleLogList is not null) return;
        try
        {
            var logs = files.Read(FileName, Parse) ?? new();
            // A match that is in both lists was saved twice. Use the same object for both.
            battleLogList = logs with { recent = [.. logs.recent.Select(match => logs.favourite.Find(match.IsSame) ?? match)] };
        }
        catch (IOException error)
        {
            // Continue with an empty list: the matches of this session can still be watched until the game ends.
            Log.Error($"The past matches can't be read: {error.Message}");
            battleLogList = new();
        }
    }

    static RVMatchesList Parse(ReadOnlySpan<byte> json) =>
        JsonSerializer.Deserialize(json, Format.RVMatchesList) is { } logs && !logs.recent.Concat(logs.favourite).Contains(null!)
            ? logs
            : throw new JsonException("A match is missing.");
}

/// <summary>The place in the list of past matches from which the player went to watch one.</summary>
/// <param name="IsFavourites">Whether the list showed the favourites.</param>
/// <param name="Matches">The matches in the list.</param>
/// <param name="Match">The match that the player watched.</param>
/// <param name="Scrolled">The list's scroll position.</param>
public sealed record WatchedPlace(bool IsFavourites, List<RVMatchData> Matches, RVMatchData Match, Vector2 Scrolled);

public sealed record RVMatchesList
{
    /// <summary>The last matches, oldest first.</summary>
    public List<RVMatchData> recent { get; init; } = [];

    /// <summary>The matches that are kept permanently, in the order in which the player chose them.</summary>
    public List<RVMatchData> favourite { get; init; } = [];
}

public sealed record RVMatchData
{
    public string matchId { get; set; } = "";
    public bool win { get; set; }
    public bool isFavourite { get; set; }

    /// <summary>The scenery of the match's court. Empty if it isn't known, such as for matches from earlier versions.</summary>
    public string court { get; set; } = "";

    public MatchSummaryData battleMetaData { get; set; } = new();

    /// <summary>The whole match as it was recorded, in JSON. Empty if the match ended while the player was away.</summary>
    public string replayLog { get; set; } = "";

    public bool IsSame(RVMatchData other) => matchId == other.matchId && replayLog == other.replayLog;
}

/// <summary>The summary of a match. In the names, p stands for the player and e for the enemy.</summary>
public sealed record MatchSummaryData
{
    public List<CardData> pc { get; set; } = [];
    public List<CardData> ec { get; set; } = [];
    public string pbId { get; set; } = "";
    public string ebId { get; set; } = "";
    public string pn { get; set; } = "";
    public string en { get; set; } = "";

    // The trophies that the player lost (ltc) or won (wtc). Matches from earlier versions have those that were at stake instead.
    public long ltc { get; set; }
    public long wtc { get; set; }

    public int lps { get; set; }
    public int eps { get; set; }
    public bool didWin { get; set; }

    // The balls that the player threw, and those that went in, from each of the three zones.
    public long[] numThrown { get; set; } = new long[3];
    public long[] numMade { get; set; } = new long[3];

    public static MatchSummaryData FromMatchLogData(MultiplayerMatchLogData log)
    {
        var general = log.generalData;
        return new()
        {
            pc = Describe(general.localPlayerCardDatas, general.usedLocalCards),
            ec = Describe(general.enemyPlayerCardDatas, general.usedEnemyCards),
            pbId = general.localBallData?.bID ?? "",
            ebId = general.enemyBallData?.bID ?? "",
            pn = general.localPlayerName,
            en = general.enemyPlayerName,
            ltc = general.loseTrophyCount,
            wtc = general.winTrophyCount,
            lps = general.localPlayerScore,
            eps = general.enemyPlayerScore,
            didWin = general.didWin,
            numThrown = general.numThrown,
            numMade = general.numMade,
        };

        static List<CardData> Describe(List<MultiplayerCardData> cards, List<string> used) =>
            [.. cards.Select(card => new CardData(card.cCID ?? "", used.Contains(card.cCID ?? "")))];
    }
}

/// <summary>A card of a match, and whether it was played.</summary>
public sealed record CardData(string c, bool u);

[JsonSerializable(typeof(RVMatchesList))]
sealed partial class BattleLogFormat : JsonSerializerContext;
