namespace Rimvale.Match;

/// <summary>
/// Lets a match run by itself, on fixed data and without the rest of the game: the program starts into one, and tests play them.
/// </summary>
/// <param name="order">The match to play, if not the usual one.</param>
/// <param name="configuration">Finds the configuration of the last download, if there is one, for cards and balls that aren't fixed.</param>
/// <param name="scores">What the player scored lately. Without it the opponent plays against a newcomer.</param>
/// <param name="analytics">Who hears how the match goes, if anybody does.</param>
public class DummyMetaGameAdapter(
    GameStartParameters? order = null, Func<RG_VDDataHolder?>? configuration = null, RecentScores? scores = null,
    MatchAnalytics? analytics = null)
    : MetaGameAdapter
{
    const string TestUser = "test_user";

    static readonly CardModel[] Cards =
    [
        CardDataUtils.TestCardModel(
            RimvaleGameConstants.dummyCardId, CARD_TYPE.SKILL_SHOT, Cardbehaviour.Attack, VDConstants.CARD_RARE, value: 8),
        CardDataUtils.TestCardModel(RimvaleGameConstants.dummyCardId2, CARD_TYPE.UFO, value: 2),
        CardDataUtils.TestCardModel(RimvaleGameConstants.dummyCardId3, CARD_TYPE.BLIMP, value: 2),
        CardDataUtils.TestCardModel(RimvaleGameConstants.dummyCardId4, CARD_TYPE.PONG),
        CardDataUtils.TestCardModel(RimvaleGameConstants.dummyCardId5, CARD_TYPE.DR_DIET),
        CardDataUtils.TestCardModel(RimvaleGameConstants.dummyCardId6, CARD_TYPE.LOADING),
    ];

    readonly GameStartParameters _order = order ?? MakeOrder();
    readonly GameEndParameters _end = new();

    /// <summary>Reading the configuration takes longer than a frame, so it is done once, and only when something is asked of it.</summary>
    readonly Lazy<RG_VDDataHolder?> _configuration = new(() => configuration?.Invoke());

    public override bool IsStandAlone => true;

    public override MatchAnalytics? GetAnalytics() => analytics;

    public override GameStartParameters GetGameStartParameters() => _order;

    public override MultiplayerMatch? GetCurrentMatch() => null;

    public override CardModel? GetCardModelWithId(string cardId) =>
        Array.Find(Cards, card => card.CardID == cardId) ?? _configuration.Value?.GetCardItemWithID(cardId);

    public override BallModel? GetBallItem(string ballId) => _configuration.Value?.GetBallItemWithID(ballId);

    public override SpawnBoxesModel? GetSpawnBoxesModel(string? spawnWeightsId) => null;

    public override MultiplayerCardData GetCardDataForLocalPlayerCard(string cardId, int uniqueCardId) =>
        CardDataUtils.GetMultiplayerCardData(
            GetCardModelWithId(cardId) ?? throw new KeyNotFoundException($"There is no card \"{cardId}\"."), upgradeIndex: 0, uniqueCardId);

    public override List<CardModel> GetLocalPlayerSelectedCardModels() => _order.cardsDisabled ? [] : [.. Cards];

    public override WagerGateWayInfo? GetCurrentChallengeInfo() => null;

    public override int GetTrajectoryDirection() => 1;

    public override AimConfig GetAimConfig() => new();

    /// <summary>Nobody has shown a new player how to throw, so the match does it until the first hit, and after some misses once more.</summary>
    public override AimGuideConfig GetAimGuideConfig(string id) => new()
    {
        showSlingShotInstructionsAtStart = scores is not { AverageRate: > 0 },
        showSlingShotInstructionsEachTime = false,
        showSlingShotInstructionsAfterMisses = true,
        // Higher paths leave the screen.
        minFallHeight = 1.4f,
        maxFallHeight = 1.8f,
    };

    public override string GetAimGuideConfigIdWithFTUE(TutorialType tutorial) => "";

    /// <summary>An opponent that scores about as much as the player usually does, and throws about as often.</summary>
    public override BotUser GetBotUser()
    {
        var bot = new BotUserInfo { avgScorePer = 100, minScore = -6, maxScore = 1 };
        bot.ThrowLike(GetPlayerAverageScorePerSecond());
        return new() { botDetails = bot };
    }

    public override float GetPlayerAverageScorePerSecond() => scores?.AverageRate ?? 0.3f;

    public override RGMasterValues GetMasterValues() => new();

    public override bool IsCheatEnabled() => true;

    public override string GetProfileId(bool localPlayer, bool forAnalytics) => TestUser;

    public override GameEndParameters GetGameEndParameters() => _end;

    public override bool IsSoundOn() => true;

    public override bool IsMusicOn() => true;

    public override HapticsManager GetHapticsManager() => new();

    public override void GameDidEnd(bool isSuccessfulMatch, bool isGameOwn)
    {
        if (isSuccessfulMatch) scores?.Add(_end.playerScore, _end.totalGameDuration);
    }

    // Nobody is there to hear more of the match.

    public override void GameSceneDidLoad(GameStartParameters order, bool isBotGame)
    {
    }

    public override void GameDidBegin(bool isRegularGame, bool isBotGame, bool isReplay)
    {
    }

    public override void IncrementPVPEventLoseCount()
    {
    }

    public override void IncrementPVPEventWinCount()
    {
    }

    public override void LocalCardConsumed(string canonicalCardId)
    {
    }

    public override void InitGameEndParameters()
    {
    }

    public override void IncrementBoosterCardUsedAchievement()
    {
    }

    public override void PlayerScoreAPoint(int scoreChange, int baseZone)
    {
    }

    public override void PlayerShotACardBreaker(string cardId)
    {
    }

    static GameStartParameters MakeOrder()
    {
        var order = new GameStartParameters().InitForTesting();
        (order.localPlayerName, order.localTrophies) = ("You", 1236);
        (order.enemyPlayerName, order.enemyTrophies) = ("Otto", 1284);
        return order;
    }
}
