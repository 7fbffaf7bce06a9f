namespace Rimvale.Match;

/// <summary>Makes the cards of both sides, and does to the match what they do.</summary>
public abstract class GameManagerCardHelper : Component
{
    public abstract void Init(GameManager gameManager, GameManagerBallHelper ballHelper);

    public abstract void CreatePlayerCards(List<MultiplayerCardData> cards, int numCards);

    public abstract void CreateEnemyCards(List<MultiplayerCardData> cards, int numCards);

    public abstract void FinalPlayCardEntranceAnimation();
}
