using System.Text.Json;
using System.Text.Json.Serialization;

namespace Rimvale.Rules;

/// <summary>
/// The refined configuration. The game reads all its tuning, prices and rules from here; the records are shared and stay as they were read.
/// </summary>
public sealed class RG_VDDataHolder
{
    const string DefaultAimGuide = "oc36-o330";

    IPlayerState? _player;

    public List<CardModel> cardModelInfo { get; set; } = [];
    public List<BallModel> ballsListInfo { get; set; } = [];
    public List<DeckData> deckInfo { get; set; } = [];

    /// <summary>The rooms.</summary>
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

    /// <summary>All quests by sequence; each bucket holds its own.</summary>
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

    /// <summary>The catalogues; there are none before <see cref="IntializeAllManagers"/>.</summary>
    [JsonIgnore] public CardsManager cardsManager { get; private set; } = null!;
    [JsonIgnore] public BallsManager ballsManager { get; private set; } = null!;

    /// <summary>Opens the catalogues over the player's state, once the session is in.</summary>
    public void IntializeAllManagers(IPlayerState player)
    {
        _player = player;
        cardsManager = new(this, player);
        ballsManager = new(ballsListInfo);
    }

    public CardModel? GetCardItemWithID(string id) => cardModelInfo.Find(card => card.CardID == id);

    public BallModel? GetBallItemWithID(string id) => ballsListInfo.Find(ball => ball.BallID == id);

    public CourtModel? GetCourtModelWithID(string objectCode) => coursInfo.Find(court => court.code == objectCode);

    /// <summary>The variant with the code, or else the one that every configuration has.</summary>
    public AimGuideConfig? GetAimGuideConfigModel(string code) =>
        aimGuideConfig.Find(guide => guide.code == code) ?? aimGuideConfig.Find(guide => guide.code == DefaultAimGuide);

    /// <summary>The last set of areas with the id.</summary>
    public SpawnBoxesModel? GetSpawnBoxesModelWithId(string id) =>
        id == "" ? null : spawnBoxesModels.FindLast(areas => areas.spawnWeightsId == id);

    public SinglePlayerRulesModel? GetSinglePlayerRulesWithID(string objectCode) =>
        singlePlayerRulesModels.Find(rules => rules.code == objectCode);

    public string? GetRoomNameWithIdForAnalytics(string roomId) =>
        itemListInfo.Find(room => room.ID == roomId)?.NameForAnalytics;

    public string? GetCardName(string cardId) => GetCardItemWithID(cardId)?.CardName;

    /// <summary>The ball's name in analytics.</summary>
    public string GetBallName(string ballID) => GetBallItemWithID(ballID)?.ballNameForAnalytics ?? "";

    public QuestScheduleProfileInfo? GetQuestScheduleDetails(string scheduleID) =>
        questScheduleProfileInfo.Find(profile => profile.scheduleID == scheduleID);

    /// <summary>Matches are decided by the tug-of-war bar.</summary>
    public bool IsTugOfWarMode() => RGMasterValues.IsTugOfWarMode;

    public bool CanShowQuestButton() => RGMasterValues.EnableQuest >= 1 && _player!.HasFinishedPowerCardTutorial;

    /// <summary>Challenges open with a room.</summary>
    public bool CanShowChallenges() =>
        RGMasterValues.challengeUnlockRoom is { Length: > 0 } room && _player!.HasRoom(Codes.GetSecondPartOfCodeSeperatedByDash(room));

    /// <summary>What the store's coins, and those for videos, are written for: courts whose fee is at most this.</summary>
    const int UsualFee = 250;

    /// <summary>How many coins a player gets for so many: more from court to court, so that they still pay a match there.</summary>
    /// <param name="courts">How many courts the player has.</param>
    public long GrowCoins(long coins, int courts)
    {
        var fee = itemListInfo[Math.Clamp(courts, 1, itemListInfo.Count) - 1].Cost[0].Coins;
        return fee <= UsualFee ? coins : coins * fee / UsualFee;
    }

    /// <summary>How many of something the store gives, on a shelf, as a deal or in a bundle. Only coins grow.</summary>
    /// <param name="courts">How many courts the player has.</param>
    public int GetStoreCount(SG_REWARD_TYPE kind, int count, int courts) =>
        kind == SG_REWARD_TYPE.COINS ? (int)GrowCoins(count, courts) : count;

    /// <summary>The coins and gems that a watched video pays. Gems are as many as the store promises for one.</summary>
    /// <param name="courts">How many courts the player has.</param>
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

    /// <summary>The refined copy, which spares the next start the download.</summary>
    public byte[] ToJson() => JsonSerializer.SerializeToUtf8Bytes(this, RefinedFormat.Default.RG_VDDataHolder);

    /// <exception cref="JsonException">The copy can't be read: the configuration must be downloaded anew.</exception>
    public static RG_VDDataHolder FromJson(ReadOnlySpan<byte> json) =>
        JsonSerializer.Deserialize(json, RefinedFormat.Default.RG_VDDataHolder) ?? throw new JsonException("There is no configuration.");
}

[JsonSourceGenerationOptions(IncludeFields = true, IgnoreReadOnlyProperties = true)]
[JsonSerializable(typeof(RG_VDDataHolder))]
sealed partial class RefinedFormat : JsonSerializerContext;
