namespace Rimvale.Rules;

/// <summary>The parts of the player's state that the configuration's methods need.</summary>
public interface IPlayerState
{
    /// <summary>Returns the player's record of a card, or null if they don't own it.</summary>
    CardsSessionInfo? GetOwnedCard(string cardId);

    bool HasRoom(string roomId);

    bool HasFinishedPowerCardTutorial { get; }
}
