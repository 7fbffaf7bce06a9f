using System.Text.Encodings.Web;
using System.Text.Json.Serialization;

namespace Rimvale.Game;

/// <summary>
/// The matches that the player can look at again. They are megabytes on file, so no frame waits for them: a worker does one thing after the other.
/// </summary>
public sealed class BattleLogs(LocalFiles files) : Component
{
    const string FileName = "Logs/BattleLogs.json";
    const int MostRecent = 15;

    /// <summary>The matches themselves are text in the text.</summary>
    static readonly BattleLogFormat Format = new(new() { Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping });

    Task _work = Task.CompletedTask;
    RVMatchesList? _logs;

    public RVMatchesList battleLogList
    {
        get
        {
            _work.Wait();
            return _logs ??= Load();
        }
    }

    /// <summary>Adds a match that just ended. The oldest goes when there are too many.</summary>
    /// <param name="match">Describes the match, away from the frame loop: thousands of events become text.</param>
    public void UpdateBattleLogDataToFile(Func<RVMatchData> match) => Do(() =>
    {
        var recent = (_logs ??= Load()).recent;
        recent.Add(match());
        if (recent.Count > MostRecent) recent.RemoveRange(0, recent.Count - MostRecent);
        Save();
    });

    /// <summary>Saves the logs after a change.</summary>
    public void UpdateReplaysDataToFile() => Do(Save);

    protected override void OnDestroyed() => _work.Wait();

    void Do(Action work) => _work = _work.ContinueWith(_ => work(), TaskScheduler.Default);

    void Save() => files.Write(FileName, _logs ??= Load(), Format.RVMatchesList);

    RVMatchesList Load()
    {
        try
        {
            return files.Read(FileName, Format.RVMatchesList) ?? new();
        }
        catch (IOException error)
        {
            // No reason to end a match. Those of this run can be looked at until it ends.
            Log.Error($"The earlier matches can't be read: {error.Message}");
            return new();
        }
    }
}

public sealed record RVMatchesList
{
    /// <summary>The last matches, oldest first.</summary>
    public List<RVMatchData> recent { get; set; } = [];

    public List<RVMatchData> favourite { get; set; } = [];
}

public sealed record RVMatchData
{
    public string matchId { get; set; } = "";
    public bool win { get; set; }
    public bool isFavourite { get; set; }
    public MatchSummaryData battleMetaData { get; set; } = new();

    /// <summary>The whole match as it was recorded, in JSON.</summary>
    public string replayLog { get; set; } = "";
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

    /// <summary>The trophies that a loss costs and a win brings.</summary>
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
