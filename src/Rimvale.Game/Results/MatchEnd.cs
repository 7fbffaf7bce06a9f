namespace Rimvale.Game;

/// <summary>How a match ended for the player, as the results show it. All is booked by then.</summary>
/// <param name="court">The room that it was played in.</param>
/// <param name="coins">What the player won, or lost.</param>
/// <param name="trophies">What the player won, or lost.</param>
/// <param name="box">The box that it brought.</param>
public sealed record MatchEnd(bool hasWon, WagerGateWayInfo court, long coins, long trophies, BoxesSessionInfo? box)
{
    /// <summary>Displayed points by which a defeat is a close one.</summary>
    const int Close = 300;

    public required Contestant player { get; init; }

    public required Contestant opponent { get; init; }

    /// <summary>The tournament that the match belongs to, and the points that it brought or cost there.</summary>
    public (string Name, int Points)? tournament { get; init; }

    /// <summary>The matches that the player and this friend have won against each other, if it is one.</summary>
    public (int Own, int Friend)? friendly { get; init; }

    /// <summary>Whether the loser had left, or was away for too long.</summary>
    public bool isForfeit { get; init; }

    /// <summary>How many balls the player threw, and how many of them went in.</summary>
    public int thrown { get; init; }
    public int made { get; init; }

    /// <summary>What it did for the player's quests.</summary>
    public IReadOnlyList<QuestMove> quests { get; init; } = [];

    public bool isClose => opponent.score - player.score <= Close;

    /// <summary>Coins that the winner gets: both fees.</summary>
    public long pot => court.rewards[0].Coins;

    public Wording CourtName => new("menu_court", Parameter: new object[] { court.Index + 1, court.Name });

    /// <param name="score">As the match displayed it.</param>
    /// <param name="trophies">What they have now.</param>
    public sealed record Contestant(string name, Picture picture, string ball, int score, long trophies);
}
