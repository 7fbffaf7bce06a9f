namespace Rimvale.Match;

/// <summary>
/// The adapter for stand-alone matches, which run on fixed data and without the rest of the game, for example in tests and in the gallery.
/// </summary>
/// <param name="parameters">The match to play, or null for the default one.</param>
/// <param name="configuration">Returns the configuration, if there is one, for cards and balls that aren't defined here.</param>
/// <param name="scores">The player's recent scores. If null, the opponent plays as against a weak player.</param>
/// <param name="analytics">The receiver of the match's analytics, or null.</param>
public class DummyMetaGameAdapter(
    GameStartParameters? parameters = null, Func<RG_VDDataHolder?>? configuration = null, RecentScores? scores = null,
    MatchAnalytics? analytics = null)
    : MetaGameAdapter
{
    const string TestUser = "test_user";

    static readonly CardModel[] Cards =
    [
        CardDataUtils.TestCardModel(RimvaleGameConstants.dummyCardId, CARD_TYPE.SKILL_SHOT, Cardbehaviour.Attack, VDConstants.CARD_RARE),
        CardDataUtils.TestCardModel(RimvaleGameConstants.dummyCardId2, CARD_TYPE.UFO),
        CardDataUtils.TestCardModel(RimvaleGameConstants.dummyCardId3, CARD_TYPE.BLIMP),
        CardDataUtils.TestCardModel(RimvaleGameConstants.dummyCardId4, CARD_TYPE.PONG),
        CardDataUtils.TestCardModel(RimvaleGameConstants.dummyCardId5, CARD_TYPE.DR_DIET),
        CardDataUtils.TestCardModel(RimvaleGameConstants.dummyCardId6, CARD_TYPE.LOADING),
    ];

    readonly GameStartParameters _parameters = parameters ?? MakeOrder();
    readonly GameEndParameters _end = new();

    /// <summary>Reading the configuration takes longer than a frame, so it is read only once, when it is first needed.</summary>
    readonly Lazy<RG_VDDataHolder?> _configuration = new(() => configuration?.Invoke());

    public override bool IsStandAlone => true;

    public override MatchAnalytics? GetAnalytics() => analytics;

    public override GameStartParameters GetGameStartParameters() => _parameters;

    public override MultiplayerMatch? GetCurrentMatch() => null;

    public override CardModel? GetCardModelWithId(string cardId) =>
        Array.Find(Cards, card => card.CardID == cardId) ?? _configuration.Value?.GetCardItemWithID(cardId);

    public override BallModel? GetBallItem(string ballId) => _configuration.Value?.GetBallItemWithID(ballId);

    public override SpawnBoxesModel? GetSpawnBoxesModel(string? spawnWeightsId) => null;

    public override MultiplayerCardData GetCardDataForLocalPlayerCard(string cardId, int uniqueCardId) =>
        CardDataUtils.GetMultiplayerCardData(
            GetCardModelWithId(cardId) ?? throw new KeyNotFoundException($"There is no card \"{cardId}\"."), upgradeIndex: 0, uniqueCardId);

    public override List<CardModel> GetLocalPlayerSelectedCardModels() => _parameters.cardsDisabled ? [] : [.. Cards];

    public override WagerGateWayInfo? GetCurrentChallengeInfo() => null;

    public override int GetTrajectoryDirection() => 1;

    public override AimConfig GetAimConfig() => new();

    /// <summary>
    /// Returns settings that show new players how to throw, until their first hit and again after some misses. There is no lesson before a
    /// stand-alone match.
    /// </summary>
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

    /// <summary>Returns an opponent who scores about as much as the player usually does, and throws about as often.</summary>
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

    // A stand-alone match has nothing that needs these events.

    public override void GameSceneDidLoad(GameStartParameters parameters, bool isBotGame)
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

    static GameStartParameters MakeOrder()
    {
        var parameters = new GameStartParameters().InitForTesting();
        (parameters.localPlayerName, parameters.localTrophies) = ("You", 1236);
        (parameters.enemyPlayerName, parameters.enemyTrophies) = ("Otto", 1284);
        return parameters;
    }
}
