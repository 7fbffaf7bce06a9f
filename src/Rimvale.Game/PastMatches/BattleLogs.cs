using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Rimvale.Game;

/// <summary>
/// The matches that the player can look at again. They are megabytes on file, so no frame waits for them: one worker reads and adds,
/// another one saves.
/// </summary>
public sealed class BattleLogs(LocalFiles files) : Component
{
    const string FileName = "Logs/BattleLogs.json";
    const string OpenMatch = "Logs/OpenMatch.json";
    const int MostRecent = 15;

    /// <summary>The matches themselves are text in the text.</summary>
    static readonly BattleLogFormat Format = new(new()
    {
        Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping, RespectNullableAnnotations = true
    });

    readonly Lock _turn = new();
    Task _work = Task.CompletedTask;
    Task _saving = Task.CompletedTask;
    volatile bool _isSaved = true;

    /// <summary>The matches, as soon as they are read. What changes becomes a new record, for somebody may be saving the old one.</summary>
    public RVMatchesList? battleLogList { get; private set; }

    /// <summary>Where the player left the list to watch a match. The menu brings them back there.</summary>
    public WatchedPlace? Watched { get; set; }

    /// <summary>Reads the matches, if that is still to be done. They are there when it ends, with all that were played before.</summary>
    public Task ReadDataFromFile() => Do(Load);

    /// <summary>Adds a match that just ended. The oldest goes when there are too many.</summary>
    /// <param name="match">Describes the match, away from the frame loop: thousands of events become text.</param>
    public void UpdateBattleLogDataToFile(Func<RVMatchData> match) => Do(() =>
    {
        Load();
        Add(match());
    });

    /// <summary>Notes how the match stands that is played. If it breaks off, nobody knows more of it.</summary>
    public void NoteOpenMatch(RVMatchData match) => Do(() => files.Write(OpenMatch, match, Format.RVMatchData));

    /// <summary>Adds a match that ended without the player, unless it is there already.</summary>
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

    /// <summary>Keeps a match for good.</summary>
    public void MakeReplayAsFavourite(RVMatchData match)
    {
        if (match.isFavourite) return;
        match.isFavourite = true;
        Change(logs => logs with { favourite = [.. logs.favourite, match] });
    }

    /// <summary>Takes the star off a match. As long as it is a recent one, it stays among those.</summary>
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

    void Add(RVMatchData match) => Change(logs => logs with { recent = [.. logs.recent.TakeLast(MostRecent - 1), match] });

    Task Do(Action work) => _work = Continue(_work, work);

    /// <summary>Does something after what goes before. When one match fails, the others are kept.</summary>
    static Task Continue(Task before, Action work) => before.ContinueWith(_ =>
    {
        try
        {
            work();
        }
        catch (Exception error)
        {
            Log.Error($"A match can't be kept: {error}");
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

    /// <summary>Saves what changed. Several changes in a row are saved once.</summary>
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
            // What is in both lists stands there twice, and is one match.
            battleLogList = logs with { recent = [.. logs.recent.Select(match => logs.favourite.Find(match.IsSame) ?? match)] };
        }
        catch (IOException error)
        {
            // No reason to end a match. Those of this run can be looked at until it ends.
            Log.Error($"The earlier matches can't be read: {error.Message}");
            battleLogList = new();
        }
    }

    static RVMatchesList Parse(ReadOnlySpan<byte> json) =>
        JsonSerializer.Deserialize(json, Format.RVMatchesList) is { } logs && !logs.recent.Concat(logs.favourite).Contains(null!)
            ? logs
            : throw new JsonException("A match is missing.");
}

/// <summary>The place of a match in the list that the player watches it from.</summary>
/// <param name="IsFavourites">Whether that is the list of those they keep.</param>
/// <param name="Matches">What stood there.</param>
/// <param name="Scrolled">How far the list was scrolled.</param>
public sealed record WatchedPlace(bool IsFavourites, List<RVMatchData> Matches, RVMatchData Match, Vector2 Scrolled);

public sealed record RVMatchesList
{
    /// <summary>The last matches, oldest first.</summary>
    public List<RVMatchData> recent { get; init; } = [];

    /// <summary>Those that are kept for good, in the order in which the player chose them.</summary>
    public List<RVMatchData> favourite { get; init; } = [];
}

public sealed record RVMatchData
{
    public string matchId { get; set; } = "";
    public bool win { get; set; }
    public bool isFavourite { get; set; }

    /// <summary>The scenery of its court. Matches of earlier versions don't tell.</summary>
    public string court { get; set; } = "";

    public MatchSummaryData battleMetaData { get; set; } = new();

    /// <summary>The whole match as it was recorded, in JSON.</summary>
    public string replayLog { get; set; } = "";

    public bool IsSame(RVMatchData other) => matchId == other.matchId && replayLog == other.replayLog;
}

/// <summary>A match in short: p and e are the player and the enemy.</summary>
public sealed record MatchSummaryData
{
    public List<CardData> pc { get; set; } = [];
    public List<CardData> ec { get; set; } = [];
    public string pbId { get; set; } = "";
    public string ebId { get; set; } = "";
    public string pn { get; set; } = "";
    public string en { get; set; } = "";

    /// <summary>The trophies that the match has cost or brought. Those of earlier versions tell what it could have.</summary>
    public long ltc { get; set; }
    public long wtc { get; set; }

    public int lps { get; set; }
    public int eps { get; set; }
    public bool didWin { get; set; }

    /// <summary>The shots from each of the three zones.</summary>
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
