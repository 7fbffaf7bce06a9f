namespace Rimvale.Game;

/// <summary>Shortcuts to data that belong to other features. New code should ask those features directly.</summary>
partial class GameSessionManager
{
    /// <summary>Raised when anything about the player's cards or balls changes, such as their copies or levels.</summary>
    public Signal<Action> OnCollectionChanged => game.collection.OnChanged;

    public List<CardsSessionInfo> SessionCardDetails { get => game.collection.Cards; set => game.collection.Cards = value; }

    public List<BallsSessionInfo> SessionBallsDetails { get => game.collection.Balls; set => game.collection.Balls = value; }

    public bool IsBoosterCardUnlocked(string id) => game.collection.FindCard(id) is not null;

    public int GetCardCount(string id) => game.collection.FindCard(id)?.cards_count ?? 0;

    /// <summary>Returns the card's level, from 1. It is also 1 if the player doesn't own the card.</summary>
    public int GetCardLevel(string id) => game.collection.GetCardLevel(id);

    public bool IsCardReadyToUpgrade(string id) => game.collection.IsReadyToUpgrade(id);

    public void UpdateCardDetails(CardsRewardsList reward) => game.collection.AddCard(reward);

    public bool IsBallUnlocked(string id) => game.collection.FindBall(id) is not null;

    public BallsSessionInfo? GetBallsSessionInfo(string id) => game.collection.FindBall(id);

    public int GetBallCardCount(string id) => game.collection.FindBall(id)?.balls_count ?? 0;

    /// <summary>Returns the ball's level, from 1. It is also 1 if the player doesn't own the ball.</summary>
    public int GetBallUpgradedLevelNumberWithId(string ballId) => game.collection.FindBall(ballId)?.level ?? 1;

    public void UpdateBallDetails(BallsRewardsList reward) => game.collection.AddBall(reward);

    /// <summary>Returns whether the player owns a card or ball but hasn't looked at it yet.</summary>
    public bool IsBallOrCardUnlockedRecently(string id, bool isCard) => game.collection.IsNew(id, isCard);

    /// <summary>Marks a card or ball as seen by the player.</summary>
    public void removeCardNotificationFromList(string id, bool isCard) => game.collection.MarkSeen(id, isCard);

    /// <summary>The boxes that the player holds.</summary>
    public BoxSessionData RewardBoxes => game.rewardBoxes.Held;

    /// <summary>The courts that the player has reached.</summary>
    public List<StageSessionInfo> Rooms { get => game.Courts.Reached; set => game.Courts.Reached = value; }

    public WagerGateWayInfo? MaxUnlockedCourt => game.Courts.Highest;

    public void SetMaxUnlockedCourt() => game.Courts.OpenNext();

    /// <summary>Returns the player's record of a court. Null if they haven't reached it.</summary>
    public StageSessionInfo? FindRoom(string id) => game.Courts.Find(id);

    public bool IsRoomUnlockedFromServer(string id) => game.Courts.Find(id) is not null;

    /// <summary>Returns the configuration of a court, whether or not the player has reached it.</summary>
    public WagerGateWayInfo? GetWagerGateWayInfo(string id) => Configuration.itemListInfo.Find(room => room.ID == id);
}
