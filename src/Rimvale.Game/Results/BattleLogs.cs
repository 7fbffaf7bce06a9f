using System.Text.Json.Serialization;

namespace Rimvale.Game;

/// <summary>The matches that the player can look at again. They are on file as soon as they are here.</summary>
public sealed class BattleLogs(LocalFiles files)
{
    const string FileName = "Logs/BattleLogs.json";
    const int MostRecent = 15;

    public RVMatchesList battleLogList => field ??= Load();

    /// <summary>Adds a match that just ended. The oldest goes when there are too many.</summary>
    public void UpdateBattleLogDataToFile(RVMatchData match)
    {
        var recent = battleLogList.recent;
        recent.Add(match);
        if (recent.Count > MostRecent) recent.RemoveRange(0, recent.Count - MostRecent);
        UpdateReplaysDataToFile();
    }

    /// <summary>Saves the logs after a change.</summary>
    public void UpdateReplaysDataToFile() => files.Write(FileName, battleLogList, BattleLogFormat.Default.RVMatchesList);

    RVMatchesList Load()
    {
        try
        {
            return files.Read(FileName, BattleLogFormat.Default.RVMatchesList) ?? new();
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
}

/// <summary>A card of a match, and whether it was played.</summary>
public sealed record CardData(string c, bool u);

[JsonSerializable(typeof(RVMatchesList))]
sealed partial class BattleLogFormat : JsonSerializerContext;
