namespace Rimvale.Game;

/// <summary>The decks that players put their cards in.</summary>
public sealed class DeckManager(List<DeckData> decks)
{
    public List<DeckData> Decks { get; } = decks;
}
