namespace Rimvale.Game;

/// <summary>The way to what features keep by themselves, under the names that others ask for. What is new is asked of its feature.</summary>
partial class GameSessionManager
{
    /// <summary>The player's cards or balls are others now, or their copies or levels.</summary>
    public Signal<Action> OnCollectionChanged => game.collection.OnChanged;

    public List<CardsSessionInfo> SessionCardDetails { get => game.collection.Cards; set => game.collection.Cards = value; }

    public List<BallsSessionInfo> SessionBallsDetails { get => game.collection.Balls; set => game.collection.Balls = value; }

    public bool IsBoosterCardUnlocked(string id) => game.collection.FindCard(id) is not null;

    public int GetCardCount(string id) => game.collection.FindCard(id)?.cards_count ?? 0;

    /// <summary>The card's level from 1; 1 also when the player doesn't own it.</summary>
    public int GetCardLevel(string id) => game.collection.GetCardLevel(id);

    public bool IsCardReadyToUpgrade(string id) => game.collection.IsReadyToUpgrade(id);

    public void UpdateCardDetails(CardsRewardsList reward) => game.collection.AddCard(reward);

    public bool IsBallUnlocked(string id) => game.collection.FindBall(id) is not null;

    public BallsSessionInfo? GetBallsSessionInfo(string id) => game.collection.FindBall(id);

    public int GetBallCardCount(string id) => game.collection.FindBall(id)?.balls_count ?? 0;

    /// <summary>The ball's level from 1; 1 also when the player doesn't own it.</summary>
    public int GetBallUpgradedLevelNumberWithId(string ballId) => game.collection.FindBall(ballId)?.level ?? 1;

    public void UpdateBallDetails(BallsRewardsList reward) => game.collection.AddBall(reward);

    /// <summary>Whether the player has a card or ball that they haven't looked at yet.</summary>
    public bool IsBallOrCardUnlockedRecently(string id, bool isCard) => game.collection.IsNew(id, isCard);

    /// <summary>The player has looked at a card or ball.</summary>
    public void removeCardNotificationFromList(string id, bool isCard) => game.collection.MarkSeen(id, isCard);

    /// <summary>The boxes that the player holds.</summary>
    public BoxSessionData RewardBoxes => game.rewardBoxes.Held;

    /// <summary>The courts that the player has reached.</summary>
    public List<StageSessionInfo> Rooms { get => game.Courts.Reached; set => game.Courts.Reached = value; }

    public WagerGateWayInfo? MaxUnlockedCourt => game.Courts.Highest;

    public void SetMaxUnlockedCourt() => game.Courts.OpenNext();

    /// <summary>The player's record of a court that they have reached.</summary>
    public StageSessionInfo? FindRoom(string id) => game.Courts.Find(id);

    public bool IsRoomUnlockedFromServer(string id) => game.Courts.Find(id) is not null;

    /// <summary>A court, reached or not.</summary>
    public WagerGateWayInfo? GetWagerGateWayInfo(string id) => Configuration.itemListInfo.Find(room => room.ID == id);
}
