namespace Rimvale.Game;

/// <summary>How a match ended for the player, as the results show it. All is booked by then.</summary>
/// <param name="Court">The room that it was played in.</param>
/// <param name="Coins">What the player won, or lost.</param>
/// <param name="Trophies">What the player won, or lost.</param>
/// <param name="Box">The box that it brought.</param>
public sealed record MatchEnd(bool HasWon, WagerGateWayInfo Court, long Coins, long Trophies, BoxesSessionInfo? Box)
{
    /// <summary>Displayed points by which a defeat is a close one.</summary>
    const int Close = 300;

    public required Contestant Player { get; init; }

    public required Contestant Opponent { get; init; }

    /// <summary>The tournament that the match belongs to, and the points that it brought or cost there.</summary>
    public (string Name, int Points)? Tournament { get; init; }

    /// <summary>The matches that the player and this friend have won against each other, if it is one.</summary>
    public (int Own, int Friend)? Friendly { get; init; }

    /// <summary>Whether the loser had left, or was away for too long.</summary>
    public bool IsForfeit { get; init; }

    /// <summary>How many balls the player threw, and how many of them went in.</summary>
    public int Thrown { get; init; }
    public int Made { get; init; }

    /// <summary>What it did for the player's quests.</summary>
    public IReadOnlyList<QuestMove> Quests { get; init; } = [];

    public bool IsClose => Opponent.Score - Player.Score <= Close;

    /// <summary>Coins that the winner gets: both fees.</summary>
    public long Pot => Court.rewards[0].Coins;

    public Wording CourtName => new("menu_court", Parameter: new object[] { Court.Index + 1, Court.Name });

    /// <param name="Score">As the match displayed it.</param>
    /// <param name="Trophies">What they have now.</param>
    public sealed record Contestant(string Name, Picture Picture, string Ball, int Score, long Trophies);
}
