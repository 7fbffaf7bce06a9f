using System.Text.Json.Serialization;

namespace Rimvale.Match;

/// <summary>The record of a match: what both sides did, and when.</summary>
public sealed record MultiplayerMatchLog
{
    public MultiplayerMatchLogData data { get; set; } = new();

    public static MultiplayerMatchLog FromJson(string text) => MatchJson.Read<MultiplayerMatchLog>(text);

    /// <summary>
    /// The balls' paths, which are recorded during the match. For a log that was read from JSON, use <see cref="GetBallPathLog"/>.
    /// </summary>
    [JsonIgnore]
    public BallPathLog ballPaths { get; init; } = new();

    public string ToJson()
    {
        if (!ballPaths.IsEmpty) data.ballPathLogString = ballPaths.ToText();
        return MatchJson.Write(this);
    }

    /// <summary>Returns the balls' recorded paths, or null if there are none. Without them, a replay simulates the balls.</summary>
    public BallPathLog? GetBallPathLog()
    {
        if (data.ballPathLogString is "") return null;
        try
        {
            return BallPathLog.FromText(data.ballPathLogString);
        }
        catch (Exception error) when (error is FormatException or IOException or InvalidDataException)
        {
            Log.Error($"Can't read the ball paths of a recorded match: {error.Message}");
            return null;
        }
    }

    /// <summary>Returns a copy of the record so far. The copy stays unchanged while the last balls are still landing.</summary>
    public MultiplayerMatchLog Copy()
    {
        var general = data.generalData;
        return new()
        {
            ballPaths = ballPaths.Copy(),
            data = data with
            {
                gameLogEvents = [.. data.gameLogEvents],
                generalData = general with
                {
                    usedLocalCards = [.. general.usedLocalCards], usedEnemyCards = [.. general.usedEnemyCards],
                    numThrown = [.. general.numThrown], numMade = [.. general.numMade],
                },
            },
        };
    }

    public void LocalPlayerSentMessage(MultiPlayerMessage message, float time, int tieRound, (int Local, int Enemy) scores, float delay = 0)
    {
        if (!Add(message, time, tieRound, scores, isLocal: true, delay)) return;
        var general = data.generalData;
        switch (message)
        {
            case { mT: MultiPlayerMessageType.CardPlayed }: general.usedLocalCards.Add(message.cCID ?? ""); break;
            case { mT: MultiPlayerMessageType.ThrowBall, a: >= 1 and <= 3 }: general.numThrown[message.a - 1]++; break;
            case { mT: MultiPlayerMessageType.BallResolved, bR: { didScore: true } result }
                when FindZone(result.ballId) is >= 1 and <= 3 and var zone:
                general.numMade[zone - 1]++;
                break;
        }
    }

    /// <summary>Returns the zone from which the player threw a ball, or 0 if they didn't throw it.</summary>
    int FindZone(int ballId) =>
        data.gameLogEvents.FindLast(it =>
            it is { localPlayer: true, message.mT: MultiPlayerMessageType.ThrowBall } && it.message.gBID == ballId)
            ?.message.a ?? 0;

    /// <param name="message">The opponent's message, with positions as the opponent sees them.</param>
    public void EnemyPlayerMessageGenerated(MultiPlayerMessage message, float time, int tieRound, (int Local, int Enemy) scores)
    {
        if (Add(message, time, tieRound, scores, isLocal: false) && message.mT == MultiPlayerMessageType.CardPlayed)
            data.generalData.usedEnemyCards.Add(message.cCID ?? "");
    }

    public void SetGameStartParameters(GameStartParameters parameters)
    {
        var general = data.generalData;
        (general.localPlayerCardDatas, general.enemyPlayerCardDatas) = (parameters.localPlayerCardDatas, parameters.enemyPlayerCardDatas);
        (general.localBallData, general.enemyBallData) = (parameters.localBallData, parameters.enemyBallData);
        (general.gameType, general.isFriendGame) = (parameters.gameType, parameters.isFriendGame);
        general.courtSettings = parameters.GetDeterminedCourtSettings();
        (general.localPlayerName, general.enemyPlayerName) = (parameters.localPlayerName, parameters.enemyPlayerName);
        general.gameDuration = parameters.GetGameDuration();
        general.forceUseScoreBoard = parameters.forceUseScoreBoard;
        (general.localPlayerColor, general.enemyPlayerColor) = (parameters.localPlayerColor, parameters.enemyPlayerColor);
        (general.localPlayerPicture, general.enemyPlayerPicture) =
            (parameters.LocalPicture?.Name ?? "", parameters.EnemyPicture?.Name ?? "");
    }

    public void SetChallengeInfo(WagerGateWayInfo court)
    {
        if (court.rewards is not [var reward, ..]) return;
        (data.generalData.winTrophyCount, data.generalData.loseTrophyCount, data.generalData.stake) =
            (reward.WinTrophys, reward.loseTrophys, reward.Coins);
    }

    /// <param name="localScore">The player's score.</param>
    /// <param name="enemyScore">The opponent's score.</param>
    /// <param name="hasWon">Whether the player has won. A player who leaves loses, even when in the lead.</param>
    public void SetGameEndInfo(int localScore, int enemyScore, bool hasWon)
    {
        var general = data.generalData;
        (general.localPlayerScore, general.enemyPlayerScore, general.didWin) = (localScore, enemyScore, hasWon);
    }

    /// <summary>Records when the match ended, for whatever reason.</summary>
    /// <param name="time">The play time in the last round.</param>
    /// <param name="tieRound">The number of the last round: 0 for regular time, then the tie rounds.</param>
    /// <param name="tieRounds">The number of tie rounds that were played or announced.</param>
    public void SetEnd(float time, int tieRound, int tieRounds)
    {
        var general = data.generalData;
        (general.endTime, general.endTieRound, general.tieRounds) = (time, tieRound, tieRounds);
    }

    public GameLogEvent? GetEvent(int index) => index >= 0 && index < data.gameLogEvents.Count ? data.gameLogEvents[index] : null;

    bool Add(MultiPlayerMessage message, float time, int tieRound, (int Local, int Enemy) scores, bool isLocal, float delay = 0)
    {
        // The timestamps of the other messages are enough, so don't log clock ticks.
        if (message.mT == MultiPlayerMessageType.TimeTick) return false;
        data.gameLogEvents.Add(new()
        {
            timestamp = time, delay = delay, tieRound = tieRound, localPlayer = isLocal, message = message, localPlayerScore = scores.Local,
            enemyPlayerScore = scores.Enemy,
        });
        return true;
    }
}

public sealed record MultiplayerMatchLogData
{
    public List<GameLogEvent> gameLogEvents { get; set; } = [];
    public MatchGeneralData generalData { get; set; } = new();

    /// <summary>The balls' paths in Base64, or empty if they weren't recorded.</summary>
    public string ballPathLogString { get; set; } = "";
}

public sealed record GameLogEvent
{
    /// <summary>The play time in seconds.</summary>
    public float timestamp { get; set; }

    /// <summary>The match seconds from <see cref="timestamp"/> until a played card took effect.</summary>
    public float delay { get; set; }

    public int tieRound { get; set; }

    /// <summary>Whether this is an action of the player, not of the opponent.</summary>
    public bool localPlayer { get; set; }

    public MultiPlayerMessage message { get; set; } = new();

    // The scores at the time of the event.
    public int localPlayerScore { get; set; }
    public int enemyPlayerScore { get; set; }
}

/// <summary>The settings, results and statistics of a whole match.</summary>
public sealed record MatchGeneralData
{
    public MultiplayerBallData? localBallData { get; set; }
    public MultiplayerBallData? enemyBallData { get; set; }
    public List<MultiplayerCardData> localPlayerCardDatas { get; set; } = [];
    public List<MultiplayerCardData> enemyPlayerCardDatas { get; set; } = [];
    public RGGameType gameType { get; set; }
    public bool isFriendGame { get; set; }
    public CourtSettings? courtSettings { get; set; }
    public float gameDuration { get; set; }
    public bool forceUseScoreBoard { get; set; }

    /// <summary>Whether the opponent was simulated. Missing in older logs, and false then.</summary>
    public bool isBotGame { get; set; }

    /// <summary>The coins that the winner got.</summary>
    public long stake { get; set; }

    // The end of the match: the play time and number of its last round, and the number of tie rounds that were announced.
    public float endTime { get; set; }
    public int endTieRound { get; set; }
    public int tieRounds { get; set; }

    // The catalogue ids of the played cards, with one entry per use.
    public List<string> usedLocalCards { get; set; } = [];
    public List<string> usedEnemyCards { get; set; } = [];

    public string localPlayerName { get; set; } = "";
    public string enemyPlayerName { get; set; } = "";
    public Color localPlayerColor { get; set; }
    public Color enemyPlayerColor { get; set; }

    // The names of both players' portraits. They are empty for players without one, and in older logs.
    public string localPlayerPicture { get; set; } = "";
    public string enemyPlayerPicture { get; set; } = "";

    public long loseTrophyCount { get; set; }
    public long winTrophyCount { get; set; }
    public int localPlayerScore { get; set; }
    public int enemyPlayerScore { get; set; }
    public bool didWin { get; set; }

    /// <summary>The number of the player's throws from each of the three zones.</summary>
    public long[] numThrown { get; set; } = new long[3];

    /// <summary>
    /// The number of the player's baskets from each of the three zones. Cards can let a basket score the points of another zone, but it
    /// counts here for the zone that it was thrown from.
    /// </summary>
    public long[] numMade { get; set; } = new long[3];
}
