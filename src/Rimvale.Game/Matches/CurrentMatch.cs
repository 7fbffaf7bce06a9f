namespace Rimvale.Game;

/// <summary>
/// The match that the player goes to, plays or has played last. <see cref="MatchPreparation"/> makes it. The next one takes its place whole, so
/// nothing here is ever set back.
/// </summary>
/// <param name="order">What the court opens with.</param>
public sealed class CurrentMatch(GameStartParameters order)
{
    /// <summary>Its name, for the server too. Players who meet in a room share it.</summary>
    public string matchId
    {
        get => Parameters.extraData.matchId;
        set => Parameters.extraData.matchId = value;
    }

    public GameStartParameters Parameters { get; } = order;

    /// <summary>The court whose fee and prizes it is played for. A match that one plays alone has none, and a replay neither.</summary>
    public WagerGateWayInfo? Court { get; init; }

    /// <summary>A video paid the fee.</summary>
    public bool isFreeEntry { get; init; }

    /// <summary>The cards of the player's deck, as they come.</summary>
    public List<CardModel> Cards { get; init; } = [];

    /// <summary>Who ordered it, if the player plays it alone.</summary>
    public ISoloMatch? Solo { get; init; }

    /// <summary>How often the player has played a card in it, and which.</summary>
    public int boosterCardsUsedInGame { get; set; }
    public HashSet<string> gameplayUsedCards { get; } = [];
}
