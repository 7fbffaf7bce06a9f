namespace Rimvale.Game;

/// <summary>Answers short questions about the player's cards and balls, wherever the answer lies.</summary>
public sealed class SessionHelper(MainGameHandler game)
{
    GameSessionManager Session => game.gameSessionManager;

    public int GetCardLevel(string id) => Session.GetCardLevel(id);

    public int GetCardLevelIndex(string id) => Session.GetCardLevelIndex(id);

    public bool IsCardUnlocked(string id) => Session.IsBoosterCardUnlocked(id);

    /// <summary>The card with the player's copies and level.</summary>
    public CardModel? GetCard(string id) => game.rgVDDataHolder.cardsManager.GetCardItemInfo(id);

    /// <summary>The ids of all cards there are, owned or not.</summary>
    public List<string> GetUnlockedCards() => [.. game.rgVDDataHolder.cardsManager.GetCardsList().Select(static card => card.CardID)];

    public bool IsCardReadyToUpgrade(string id) => Session.IsCardReadyToUpgrade(id);

    public bool IsCardUpgradedToMaxLevel(string id) => Session.IsBoosterCardUpgradedToMaxLevel(id);

    public int GetBallLevelIndex(string id) => Session.GetBallLevelIndex(id);

    public bool IsBallUnlocked(string id) => Session.IsBallUnlocked(id);

    public BallModel? GetBall(string id) => game.rgVDDataHolder.ballsManager.GetBallItemWithID(id);

    /// <summary>The ids of all balls there are, owned or not.</summary>
    public List<string> GetUnlockedBalls() => [.. game.rgVDDataHolder.ballsManager.GetBallsList().Select(static ball => ball.BallID)];
}
