namespace Rimvale.Rules;

/// <summary>What the configuration's catalogues and switches ask of the player's state.</summary>
public interface IPlayerState
{
    /// <summary>The player's record of a card; nothing when it isn't owned.</summary>
    CardsSessionInfo? GetOwnedCard(string cardId);

    bool HasRoom(string roomId);

    bool HasFinishedPowerCardTutorial { get; }
}
