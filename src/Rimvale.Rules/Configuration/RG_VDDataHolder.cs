namespace Rimvale.Rules;

/// <summary>
/// The refined configuration. The game reads all its tuning, prices and rules from here; the records are shared and, but for the owned
/// counts that the catalogues merge in, stay as they were read.
/// </summary>
public sealed partial class RG_VDDataHolder
{
    public List<CardModel> cardModelInfo { get; set; } = [];
    public List<BallModel> ballsListInfo { get; set; } = [];
    public List<DeckData> deckInfo { get; set; } = [];

    /// <summary>The rooms.</summary>
    public List<WagerGateWayInfo> itemListInfo { get; set; } = [];

    public List<BoxCycleModel> boxCycleModelsListInfo { get; set; } = [];
    public List<WinStreaksList> winStreakListInfo { get; set; } = [];
    public List<RoomMatchMakingData> matchMakingInfo { get; set; } = [];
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
    public List<EventTickets> eventTickets { get; set; } = [];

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
    public List<ABTestModel> abTestModels { get; set; } = [];
    public List<BotProfile> botProfiles { get; set; } = [];
    public List<BotCourtWiseData> botCourtWiseData { get; set; } = [];
    public List<MatchMakingCriteriaModel> matchMakingCriteriasModel { get; set; } = [];
    public List<DailyCalendarInfo> dailyCalendarInfos { get; set; } = [];

    internal List<QuestMainDetails> GetQuestMainDetails(string bucketID) =>
        questMainDetails.FindAll(quest => quest.questBucketID == bucketID);

    public QuestScheduleProfileInfo? GetQuestScheduleDetails(string scheduleID) =>
        questScheduleProfileInfo.Find(profile => profile.scheduleID == scheduleID);
}
