namespace Rimvale.Game;

/// <summary>
/// The match that the player is about to play, is playing or played last, or a replay. Each gets a new object, so nothing here is ever
/// reset.
/// </summary>
/// <param name="parameters">The parameters with which the court opens.</param>
public sealed class CurrentMatch(GameStartParameters parameters)
{
    /// <summary>The match's id, also on the server. Players who meet in a room have the same one.</summary>
    public string matchId
    {
        get => Parameters.extraData.matchId;
        set => Parameters.extraData.matchId = value;
    }

    public GameStartParameters Parameters { get; } = parameters;

    /// <summary>The court whose fee and prizes apply. Null for replays, and if <see cref="Solo"/> is set.</summary>
    public WagerGateWayInfo? Court { get; init; }

    /// <summary>Whether the player watched a video instead of paying the fee.</summary>
    public bool isFreeEntry { get; init; }

    /// <summary>The cards that the player brings from their deck, in the order in which they appear.</summary>
    public List<CardModel> Cards { get; init; } = [];

    /// <summary>The challenge or event that the player plays alone. Null for other matches.</summary>
    public ISoloMatch? Solo { get; init; }

    /// <summary>The names of the opponents who have left before play began, so that somebody else had to step in.</summary>
    public List<string> LeftBy { get; } = [];

    /// <summary>How many times the player has played a card in this match.</summary>
    public int boosterCardsUsedInGame { get; set; }
    /// <summary>The ids of the cards that the player has played in this match.</summary>
    public HashSet<string> gameplayUsedCards { get; } = [];
}
