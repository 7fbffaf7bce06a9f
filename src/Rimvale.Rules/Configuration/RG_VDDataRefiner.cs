using System.IO.Compression;
using static Rimvale.Rules.VDConstants;

namespace Rimvale.Rules;

/// <summary>The conversion of the configuration that games download into typed records.</summary>
public static class RG_VDDataRefiner
{
    /// <summary>
    /// The maximum size of an unpacked text, in bytes. The game's own text has a third of a megabyte, but a small archive could unpack to
    /// gigabytes.
    /// </summary>
    const int MaxBytes = 32 << 20;

    /// <summary>Reads the archive that games download.</summary>
    /// <exception cref="ConfigurationException">The archive is damaged, or a text in it breaks the format.</exception>
    public static RG_VDDataHolder RefineArchive(byte[] archive)
    {
        try
        {
            using var zip = new ZipArchive(new MemoryStream(archive));
            return RefineGameInfo(
                ReadText(zip, GameInfo.FileName) ?? throw new InvalidDataException($"The archive has no {GameInfo.FileName}."),
                ReadText(zip, NewsInfo.FileName));
        }
        catch (InvalidDataException error)
        {
            throw new ConfigurationException("gameInfo.zip", "", "", error.Message, error);
        }
    }

    static string? ReadText(ZipArchive zip, string name)
    {
        if (zip.GetEntry(name) is not { } entry)
            return null;
        if (entry.Length > MaxBytes) throw new InvalidDataException($"{name} is too large: {entry.Length >> 20} MB.");
        using var reader = new StreamReader(entry.Open());
        return reader.ReadToEnd();
    }

    /// <summary>Reads the configuration, and the news if there are any.</summary>
    /// <exception cref="ConfigurationException">A text breaks the format.</exception>
    public static RG_VDDataHolder RefineGameInfo(string gameInfo, string? announcements = null)
    {
        var holder = new RG_VDDataHolder();
        if (announcements is not null)
            holder.newsInfos = NewsInfo.ReadAll(announcements);
        Fill(holder, new(gameInfo));
        return holder;
    }

    /// <summary>
    /// Fills the holder. The order matters: rooms add up the contents of the box types, balls and cards look for the room that unlocks
    /// them, balls look for their sale among the timers, and quest buckets for their quests. Where the holder has a single record or table
    /// instead of a list, the last active entity sets it.
    /// </summary>
    static void Fill(RG_VDDataHolder holder, GameInfo game)
    {
        holder.timerModel = game.Read(TIMER, RVTimerCategoryModel.Read);
        holder.rewardBoxTypes = game.Read(REWARDBOX_TYPES, RewardBoxType.Read);
        holder.itemListInfo =
        [
            .. game.Active(RIMVALESEASON_CATAGORY).Select((room, index) => WagerGateWayInfo.Read(room, index, holder.rewardBoxTypes)),
        ];
        holder.ballsListInfo = game.Read(BALLS_CATEORY, ball => BallModel.Read(ball, holder.timerModel, holder.itemListInfo));
        holder.cardModelInfo = [.. game.Active(CARDS_CATEGORY).Select((card, index) => CardModel.Read(card, index, holder.itemListInfo))];
        CheckUpgradeTables(game, holder.cardModelInfo);
        holder.deckInfo = game.Read(CARD_DECK, DeckData.ReadTable).LastOrDefault([]);
        holder.winStreakListInfo = [.. game.Active(WINSTREAK_CATAGORY).SelectMany(WinStreaksList.ReadSteps)];
        holder.RGMasterValues = RGMasterValues.Read(game.Root.Object("masterValues"));
        holder.leaguesModel = game.Read(LEAGUES, LeagueCategoryModel.Read).LastOrDefault(new LeagueCategoryModel());
        holder.matchMakingCriteriasModel = game.ReadRows(MATCH_MAKING_CRITERIA, "matchmakecriteria", MatchMakingCriteriaModel.Read);
        holder.storeItemsHashTable = StoreItemCategories.ReadStore(game, holder.ballsListInfo);
        holder.streakEventsInfo = [.. game.Active(SPECIAL_EVENTS_CATEGORY).Select(RGStreak.ReadEvent).OfType<RGStreak>()];
        holder.singlePlayerRulesModels = game.Read(SINGLEPLAYER_RULES_CONFIG, SinglePlayerRulesModel.Read);
        holder.tournamentStreak = game.Read(TOURNAMENT_CATEGORY, cup => RGStreak.ReadTournament(cup, game.Root)).LastOrDefault();
        holder.boxCycleModelsListInfo = game.Read(BOXCYCLE_CATAGORY, BoxCycleModel.Read);
        holder.hintsModelsTable = game.ReadRowsIfAny(HINTS, "hints", HintsModel.Read);
        holder.botProfiles = game.ReadRows(Bot_Profiles_CATEGORY, "botData", BotProfile.Read);
        holder.botCourtWiseData = game.Read(Load_Outs_CATEGORY, BotCourtWiseData.Read);

        var hoops = game.ByCode(COURT_PARAMETERS_CATEGORY);
        var ranges = game.ByCode(POINT_RANGES_CATEGORY);
        holder.spawnBoxesModels = game.Read(SPAWN_WEIGHTS_CATEGORY, SpawnBoxesModel.Read);
        holder.coursInfo = game.Read(COURT_MODEL_CATEGORY, court => CourtModel.Read(court, hoops, ranges));

        holder.hapticsConfigModel = game.Read(SOUND_AND_HAPTICS_CONFIG, HapticsConfigModel.Read).LastOrDefault();
        holder.aimConfig = game.Read(AIM_CONFIG, AimConfig.Read).LastOrDefault();
        holder.aimGuideConfig = game.Read(AIM_GUIDE_CONFIG, AimGuideConfig.Read);
        holder.bundleAssetsList =
        [
            .. game.Root.Rows("bundleAssets").Select(BundleAssetsInfo.ReadBundle)
                .Where(bundle => bundle.IsForThisPlatform)
                .OrderBy(bundle => bundle.download_priority),
        ];
        holder.bundleLocalizationAssetsList = [.. game.Root.Rows("assets").Select(BundleAssetsInfo.ReadLanguage)];
        holder.targetedMobileSurveysInfo = game.Read(TARGETED_MOBILE_SURVEYS, SurveyDetails.ReadTable).FindLast(table => table is not null);

        holder.questMainDetails = [.. game.Read(QUEST_MAIN, QuestMainDetails.ReadTable).LastOrDefault([]).OrderBy(quest => quest.sequence)];
        holder.questGoalsInfo = game.ReadRows(QUEST_GOALS, "questgoalsdetails", QuestGoalsDetails.Read);
        holder.questScheduleProfileInfo =
        [
            .. game.Active(QUEST_SCHEDULE_PROFILE)
                .Where(profile => profile.Defaulted("enabled", 0) == 1)
                .Select(QuestScheduleProfileInfo.Read),
        ];
        holder.questBucketDetails =
        [
            .. game.Read(QUEST_BUCKET, table => QuestBucketDetails.ReadTable(table, holder))
                .LastOrDefault([])
                .OrderBy(bucket => bucket.sequence),
        ];

        holder.challengeMainConfigDetails =
        [
            .. game.Active(CHALLENGE_MAIN_CONFIG)
                .Where(challenge => challenge.Optional("enabled", 0) == 1)
                .Select(ChallengeMainConfigInfo.Read),
        ];
        holder.dailyCalendarInfos = [.. game.Read(DAILY_CALENDAR, DailyCalendarInfo.Read).OrderBy(month => month.monthId)];
    }

    /// <summary>
    /// Checks the upgrade tables of the rarities. They aren't used, because every card has its own upgrade steps. But a configuration with
    /// broken tables is rejected as a whole.
    /// </summary>
    static void CheckUpgradeTables(GameInfo game, List<CardModel> cards)
    {
        if (cards is [])
            return;
        var rarities = cards.Select(card => Codes.GetSecondPartOfCodeSeperatedByDash(card.cardCattagoryType)).ToHashSet();
        foreach (var step in game.Entities(CARD_UPGRADE_CATEGORY)
            .Where(table => rarities.Contains(table.Required("code")))
            .SelectMany(table => table.Rows("upgradeInfo")))
        {
            step.Required<int>("Card_Count");
            step.Required<int>("Normal_Upgrade_Cost");
            if (step.Required("Premium_Upgrade_Cost") != "")
                step.Required<int>("Premium_Upgrade_Cost");
        }
    }
}
