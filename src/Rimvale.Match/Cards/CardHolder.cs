namespace Rimvale.Match;

/// <summary>The hand of one side.</summary>
public abstract class CardHolder : Component
{
    public abstract void Init(int numCards, bool isLocal);

    public abstract void UpdateWithDelta(float gameSeconds);

    public abstract int GetNumUsableCards();

    public abstract Card? GetRandomUsableCard();

    /// <summary>A card that hasn't been used yet, locked or not.</summary>
    public abstract Card? CardGetRandomForceUsableCard();

    public abstract void ActivateCardWithId(string uniqueCardId, CardContextData? context);
}
