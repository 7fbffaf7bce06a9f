namespace Rimvale.Game;

/// <summary>The outcome of a match for the player, as the results screen shows it. It has already been recorded.</summary>
/// <param name="Court">The court that the match was played on.</param>
/// <param name="Coins">The number of coins won, or lost after a defeat. Never negative.</param>
/// <param name="Trophies">The number of trophies won, or lost after a defeat. Never negative.</param>
/// <param name="Box">The box that the player won, if any.</param>
public sealed record MatchEnd(bool HasWon, WagerGateWayInfo Court, long Coins, long Trophies, BoxesSessionInfo? Box)
{
    /// <summary>A defeat by up to this many displayed points counts as close.</summary>
    const int Close = 300;

    public required Contestant Player { get; init; }

    public required Contestant Opponent { get; init; }

    /// <summary>
    /// The tournament of the match, and the points that a win gains or a loss costs. Null if it wasn't a tournament match.
    /// </summary>
    public (string Name, int Points)? Tournament { get; init; }

    public bool IsBetweenFriends { get; init; }

    /// <summary>
    /// How many matches the player and this friend have won against each other. Null if it wasn't a match between friends, or if the list
    /// of friends isn't loaded.
    /// </summary>
    public (int Own, int Friend)? Friendly { get; init; }

    /// <summary>Whether the match was decided early, because the loser left or was away for too long.</summary>
    public bool IsForfeit { get; init; }

    /// <summary>How many balls the player threw.</summary>
    public int Thrown { get; init; }

    /// <summary>How many of the thrown balls went in.</summary>
    public int Made { get; init; }

    /// <summary>The quests that the match has advanced.</summary>
    public IReadOnlyList<QuestMove> Quests { get; init; } = [];

    public bool IsClose => Opponent.Score - Player.Score <= Close;

    /// <summary>The coins that the winner gets, usually the fees of both players.</summary>
    public long Pot => Court.rewards[0].Coins;

    public Wording CourtName => new("menu_court", Parameter: new object[] { Court.Index + 1, Court.Name });

    /// <param name="Score">The final score as the match displayed it.</param>
    /// <param name="Trophies">The number of trophies after the match.</param>
    public sealed record Contestant(string Name, Picture Picture, string Ball, int Score, long Trophies);
}
