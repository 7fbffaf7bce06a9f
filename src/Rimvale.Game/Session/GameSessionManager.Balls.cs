using static Rimvale.Rules.QuestEventConditionType;
using static Rimvale.Rules.QuestEventType;

namespace Rimvale.Game;

partial class GameSessionManager
{
    /// <summary>The ball chosen for matches.</summary>
    public string selectedBallID
    {
        get => UserProfile.stats.selected_ball_id;
        set => UserProfile.stats.selected_ball_id = SessionReader.AddPrefix(value);
    }

    /// <summary>The player's record of the chosen ball.</summary>
    public BallsSessionInfo? CurrentBallSessionData => GetBallsSessionInfo(selectedBallID);

    /// <summary>The chosen ball as it is configured.</summary>
    public BallModel? CurrentBallGameInfoData => GetBall(selectedBallID);

    /// <summary>Gives the player copies of a ball, or takes some. The first ones come with the ball itself, at level 1.</summary>
    /// <param name="isNotRequireToTriggerQuest">Whether quests don't hear that a ball is new.</param>
    public void UpdateBallDetails(BallsRewardsList reward, bool isNotRequireToTriggerQuest = false)
    {
        var code = Codes.Qualify(VDConstants.BALLS_CATEORY, reward.ID);
        var rarity = Codes.Qualify(VDConstants.BALLS_UPGRADEINFO_CATEGORY, GetBall(reward.ID)?.type ?? "");
        if (GetBallsSessionInfo(reward.ID) is { } owned)
        {
            owned.balls_count = Math.Max(0, owned.balls_count + reward.Count);
        }
        else
        {
            SessionBallsDetails.Add(new() { ball_id = reward.ID, level = 1, balls_count = reward.Count });
            if (!isNotRequireToTriggerQuest) game.questTaskHandler?.UpdateQuest(UNLOCK_ITEM, BALLS, 1, code, rarity);
            userLocalDB.gameLocalData.inGameNotifications.unlockedBalls.Add(new() { ObjectCode = reward.ID, objectCount = reward.Count });
            SaveUserLocalDB();
        }
        game.questTaskHandler?.UpdateQuest(COLLECT_BALL, BALLS, reward.Count, code, rarity);
        onCollectionChanged.Tell?.Invoke();
    }

    public BallsSessionInfo? GetBallsSessionInfo(string ballId) => SessionBallsDetails.Find(ball => ball.ball_id == ballId);

    public int GetBallCardCount(string id) => GetBallsSessionInfo(id)?.balls_count ?? 0;

    /// <summary>The ball's level from 1; 1 also when the player doesn't own it.</summary>
    public int GetBallUpgradedLevelNumberWithId(string ballId) => GetBallsSessionInfo(ballId)?.level ?? 1;

    public int GetBallLevelIndex(string ballId) => GetBallUpgradedLevelNumberWithId(ballId) - 1;

    public bool IsBallUnlocked(string ballId) => GetBallsSessionInfo(ballId) is not null;

    BallModel? GetBall(string id) => Configuration.ballsListInfo.Find(ball => ball.BallID == id);
}
