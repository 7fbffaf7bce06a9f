using System.Text.Json;
using System.Text.Json.Serialization;

namespace Rimvale.Rules;

/// <summary>
/// The configuration after it was read: all tuning values, prices and rules of the game. Everything that reads them shares the same
/// records.
/// </summary>
public sealed class RG_VDDataHolder
{
    const string DefaultAimGuide = "oc36-o330";

    IPlayerState? _player;

    public List<CardModel> cardModelInfo { get; set; } = [];
    public List<BallModel> ballsListInfo { get; set; } = [];
    public List<DeckData> deckInfo { get; set; } = [];

    /// <summary>The rooms: the courts that players choose for their matches, in order.</summary>
    public List<WagerGateWayInfo> itemListInfo { get; set; } = [];

    public List<BoxCycleModel> boxCycleModelsListInfo { get; set; } = [];
    public List<WinStreaksList> winStreakListInfo { get; set; } = [];
    public List<RGStreak> streakEventsInfo { get; set; } = [];
    public List<SinglePlayerRulesModel> singlePlayerRulesModels { get; set; } = [];
    public HapticsConfigModel? hapticsConfigModel { get; set; }
    public RGStreak? tournamentStreak { get; set; }
    public AimConfig? aimConfig { get; set; }
    public List<AimGuideConfig> aimGuideConfig { get; set; } = [];
    public RGMasterValues RGMasterValues { get; set; } = new();
    public LeagueCategoryModel leaguesModel { get; set; } = new();

    /// <summary>The store's categories by the code of their group.</summary>
    public Dictionary<string, List<StoreItemCategories>> storeItemsHashTable { get; set; } = [];

    /// <summary>All quests, sorted by sequence. Each bucket also has a list of its own quests.</summary>
    public List<QuestMainDetails> questMainDetails { get; set; } = [];

    public List<QuestBucketDetails> questBucketDetails { get; set; } = [];
    public List<QuestScheduleProfileInfo> questScheduleProfileInfo { get; set; } = [];
    public List<QuestGoalsDetails> questGoalsInfo { get; set; } = [];
    public List<ChallengeMainConfigInfo> challengeMainConfigDetails { get; set; } = [];

    /// <summary>The news, newest first.</summary>
    public List<NewsInfo> newsInfos { get; set; } = [];

    public List<RVTimerCategoryModel> timerModel { get; set; } = [];
    public List<BundleAssetsInfo> bundleAssetsList { get; set; } = [];
    public List<BundleAssetsInfo> bundleLocalizationAssetsList { get; set; } = [];
    public List<SpawnBoxesModel> spawnBoxesModels { get; set; } = [];
    public List<CourtModel> coursInfo { get; set; } = [];
    public List<RewardBoxType> rewardBoxTypes { get; set; } = [];
    public List<HintsModel> hintsModelsTable { get; set; } = [];
    public List<SurveyDetails>? targetedMobileSurveysInfo { get; set; }
    public List<BotProfile> botProfiles { get; set; } = [];
    public List<BotCourtWiseData> botCourtWiseData { get; set; } = [];
    public List<MatchMakingCriteriaModel> matchMakingCriteriasModel { get; set; } = [];
    public List<DailyCalendarInfo> dailyCalendarInfos { get; set; } = [];

    // The card and ball catalogues. Both are null until IntializeAllManagers is called.
    [JsonIgnore] public CardsManager cardsManager { get; private set; } = null!;
    [JsonIgnore] public BallsManager ballsManager { get; private set; } = null!;

    /// <summary>Creates the card and ball catalogues, once the player's session is loaded.</summary>
    public void IntializeAllManagers(IPlayerState player)
    {
        _player = player;
        cardsManager = new(this, player);
        ballsManager = new(ballsListInfo);
    }

    public CardModel? GetCardItemWithID(string id) => cardModelInfo.Find(card => card.CardID == id);

    public BallModel? GetBallItemWithID(string id) => ballsListInfo.Find(ball => ball.BallID == id);

    public CourtModel? GetCourtModelWithID(string objectCode) => coursInfo.Find(court => court.code == objectCode);

    /// <summary>Returns the aim guide with this code, or else the default one, which every configuration has.</summary>
    public AimGuideConfig? GetAimGuideConfigModel(string code) =>
        aimGuideConfig.Find(guide => guide.code == code) ?? aimGuideConfig.Find(guide => guide.code == DefaultAimGuide);

    /// <summary>Returns the last set of spawn areas with this id, or null.</summary>
    public SpawnBoxesModel? GetSpawnBoxesModelWithId(string id) =>
        id == "" ? null : spawnBoxesModels.FindLast(areas => areas.spawnWeightsId == id);

    public SinglePlayerRulesModel? GetSinglePlayerRulesWithID(string objectCode) =>
        singlePlayerRulesModels.Find(rules => rules.code == objectCode);

    public string? GetRoomNameWithIdForAnalytics(string roomId) =>
        itemListInfo.Find(room => room.ID == roomId)?.NameForAnalytics;

    public string? GetCardName(string cardId) => GetCardItemWithID(cardId)?.CardName;

    /// <summary>Returns the ball's name for analytics.</summary>
    public string GetBallName(string ballID) => GetBallItemWithID(ballID)?.ballNameForAnalytics ?? "";

    public QuestScheduleProfileInfo? GetQuestScheduleDetails(string scheduleID) =>
        questScheduleProfileInfo.Find(profile => profile.scheduleID == scheduleID);

    /// <summary>Whether matches against an opponent are decided by the tug-of-war bar.</summary>
    public bool IsTugOfWarMode() => RGMasterValues.IsTugOfWarMode;

    public bool CanShowQuestButton() => RGMasterValues.EnableQuest >= 1 && _player!.HasFinishedPowerCardTutorial;

    /// <summary>Whether the player has reached the room that unlocks challenges.</summary>
    public bool CanShowChallenges() =>
        RGMasterValues.challengeUnlockRoom is { Length: > 0 } room && _player!.HasRoom(Codes.GetSecondPartOfCodeSeperatedByDash(room));

    /// <summary>
    /// Players get the configured amounts of coins while their newest court has at most this fee. With a higher fee, they get more.
    /// </summary>
    const int UsualFee = 250;

    /// <summary>
    /// Converts a configured amount of coins to the amount that the player gets. That amount grows with the fee of the player's newest
    /// court, so that the coins still pay for a match there.
    /// </summary>
    /// <param name="courts">The number of courts that the player has.</param>
    public long GrowCoins(long coins, int courts)
    {
        var fee = itemListInfo[Math.Clamp(courts, 1, itemListInfo.Count) - 1].Cost[0].Coins;
        return fee <= UsualFee ? coins : coins * fee / UsualFee;
    }

    /// <summary>
    /// Converts a configured amount to the amount that the player gets in the store, on a shelf, in a deal or in a bundle. Only amounts of
    /// coins grow with the player's courts.
    /// </summary>
    /// <param name="courts">The number of courts that the player has.</param>
    public int GetStoreCount(SG_REWARD_TYPE kind, int count, int courts) =>
        kind == SG_REWARD_TYPE.COINS ? (int)GrowCoins(count, courts) : count;

    /// <summary>
    /// Returns the coins or gems for a watched video. The number of gems is that of the store item <see cref="VDConstants.FREE_GEMS"/>.
    /// </summary>
    /// <param name="courts">The number of courts that the player has.</param>
    public (long Coins, long Gems) GetVideoReward(VideoRewardTypeEnum kind, int courts) => kind switch
    {
        VideoRewardTypeEnum.COINS => (GrowCoins(RGMasterValues.videoRewardCoins, courts), 0),
        VideoRewardTypeEnum.GEMS => (0, storeItemsHashTable[VDConstants.STORE_GEMS_CATEGORY]
            .SelectMany(static shelf => shelf.StoreInfo ?? []).FirstOrDefault(static item => item.Code == VDConstants.FREE_GEMS)?.Amount
            ?? 0),
        _ => (0, 0),
    };

    internal List<QuestMainDetails> GetQuestMainDetails(string bucketID) =>
        questMainDetails.FindAll(quest => quest.questBucketID == bucketID);

    /// <summary>Returns the configuration as JSON. The game saves this copy, so that the next start needs no download.</summary>
    public byte[] ToJson() => JsonSerializer.SerializeToUtf8Bytes(this, RefinedFormat.Default.RG_VDDataHolder);

    /// <exception cref="JsonException">The copy can't be read, so the configuration must be downloaded again.</exception>
    public static RG_VDDataHolder FromJson(ReadOnlySpan<byte> json) =>
        JsonSerializer.Deserialize(json, RefinedFormat.Default.RG_VDDataHolder) ?? throw new JsonException("There is no configuration.");
}

[JsonSourceGenerationOptions(IncludeFields = true, IgnoreReadOnlyProperties = true)]
[JsonSerializable(typeof(RG_VDDataHolder))]
sealed partial class RefinedFormat : JsonSerializerContext;
