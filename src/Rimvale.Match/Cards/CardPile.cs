namespace Rimvale.Match;

/// <summary>The cards of one side that are still to be drawn.</summary>
public abstract class CardPile : Component
{
    public abstract void Init(
        List<MultiplayerCardData> cards, GameManagerCardHelper cardSetup, int firstIndex, int numCards, CardHolder holder, bool isEnemy);

    public abstract void ForceDrawCard(string canonicalCardId, string uniqueCardId, int slotIndex);
}
