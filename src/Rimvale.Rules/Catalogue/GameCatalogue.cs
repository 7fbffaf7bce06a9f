using System.Reflection;
using System.Text.Json;
using static Rimvale.Rules.Codes;
using static Rimvale.Rules.VDConstants;

namespace Rimvale.Rules.Catalogue;

/// <summary>
/// The game's configuration as its designers write it. Each property that can be set has a file with its name, such as spawn-areas.json.
/// The attributes name the groups that contain the entries in the configuration that games download.
/// </summary>
public sealed record GameCatalogue
{
    [Group(RIMVALESEASON_CATAGORY)] public Table<Court> Courts { get; init; } = [];
    [Group(BOXCYCLE_CATAGORY)] public Table<BoxCycle> BoxCycles { get; init; } = [];
    [Group(COURT_MODEL_CATEGORY)] public Table<Stage> Stages { get; init; } = [];
    [Group(COURT_PARAMETERS_CATEGORY)] public Table<Hoop> Hoops { get; init; } = [];
    [Group(SPAWN_WEIGHTS_CATEGORY), Group(POINT_RANGES_CATEGORY)] public Table<SpawnArea> SpawnAreas { get; init; } = [];
    [Group(HINTS, Rows = "hints")] public Table<Hint> Hints { get; init; } = [];

    [Group(CARDS_CATEGORY)] public Table<Card> Cards { get; init; } = [];
    [Group(CARD_UPGRADE_CATEGORY)] public Table<CardRarity> CardRarities { get; init; } = [];
    [Group(CARD_DECK, Rows = "deskTable")] public Table<Deck> Decks { get; init; } = [];
    [Group(BALLS_CATEORY)] public Table<Ball> Balls { get; init; } = [];
    [Group(TIMER)] public Table<SaleTimer> SaleTimers { get; init; } = [];
    [Group(REWARDBOX_TYPES)] public Table<Box> Boxes { get; init; } = [];

    [Group(Bot_Profiles_CATEGORY, Rows = "botData")] public Table<Bot> Bots { get; init; } = [];
    [Group(MATCH_MAKING_CRITERIA)] public BotLadder BotLadder { get; init; } = null!;
    public Table<LoadOut> LoadOuts { get; init; } = [];
    [Group(Load_Outs_CATEGORY)] public IEnumerable<CourtLoadOuts> CourtLoadOuts => Catalogue.CourtLoadOuts.Of(Courts, LoadOuts);

    [Group(LEAGUES, Rows = "leaguesData")] public Table<League> Leagues { get; init; } = [];
    [Group(TOURNAMENT_CATEGORY)] public Tournament Tournament { get; init; } = null!;

    [Group(WINSTREAK_CATAGORY)] public Table<WinStreak> WinStreaks { get; init; } = [];
    [Group(SPECIAL_EVENTS_CATEGORY)] public Table<StreakEvent> StreakEvents { get; init; } = [];
    [Group(CHALLENGE_MAIN_CONFIG), Group(SINGLEPLAYER_RULES_CONFIG)] public Table<Challenge> Challenges { get; init; } = [];
    [Group(DAILY_CALENDAR)] public Table<CalendarMonth> Calendar { get; init; } = [];
    [Group(QUEST_MAIN, Rows = "questmaindetails"), Group(QUEST_GOALS, Rows = "questgoalsdetails")]
    public Table<Quest> Quests { get; init; } = [];
    [Group(QUEST_SCHEDULE_PROFILE)] public Table<QuestSchedule> QuestSchedules { get; init; } = [];
    [Group(QUEST_BUCKET, Rows = "questbucketdetails")] public Table<QuestBucket> QuestBuckets { get; init; } = [];
    [Group(TARGETED_MOBILE_SURVEYS, Rows = "surveytriggerinfo")] public Table<Survey> Surveys { get; init; } = [];
    public Table<News> News { get; init; } = [];

    [Group(Store_Category)] public Table<StoreItem> StoreItems { get; init; } = [];
    [Group(STORE_COINS_CATEGORY)] public IEnumerable<StoreShelf> CoinShelf => StoreShelf.Of(Shelf.Coins, StoreItems);
    [Group(STORE_GEMS_CATEGORY)] public IEnumerable<StoreShelf> GemShelf => StoreShelf.Of(Shelf.Gems, StoreItems);
    [Group(STORE_BOXES_CATEGORY)] public IEnumerable<StoreShelf> BoxShelf => StoreShelf.Of(Shelf.Boxes, StoreItems);
    [Group(STORE_OFFERS_CATEGORY)] public Table<Offer> Offers { get; init; } = [];
    [Group(STORE_DAILY_CARDS_CATEGORY)] public DailyDeals DailyDeals { get; init; } = null!;

    [Group(AIM_CONFIG)] public AimSettings Aim { get; init; } = null!;
    [Group(AIM_GUIDE_CONFIG)] public Table<AimGuide> AimGuides { get; init; } = [];
    [Group(SOUND_AND_HAPTICS_CONFIG)] public Haptics Haptics { get; init; } = null!;
    public MasterValues MasterValues { get; init; } = null!;

    /// <summary>The properties that are read from a file.</summary>
    internal static IEnumerable<PropertyInfo> Files { get; } =
        [.. typeof(GameCatalogue).GetProperties().Where(property => property.CanWrite)];

    /// <summary>The entries that exist in every configuration. Their codes are fixed, because the source code refers to them.</summary>
    internal static IReadOnlyList<Coded> BuiltIn { get; } =
    [
        new Currency { Id = "coins", Name = "Coins", GroupCode = CURRENCY_CATEGORY, Code = GetSecondPartOfCodeSeperatedByDash(GoldCoins) },
        new Currency { Id = "gems", Name = "Gems", GroupCode = CURRENCY_CATEGORY, Code = GetSecondPartOfCodeSeperatedByDash(purpleCoins) },
        new Ticket { Id = "ticket", Name = "Ticket", GroupCode = TICKETS_CATEGORY, Code = "o1" },
        .. new[]
        {
            ("default", BALL_DEFAULT), ("common", BALL_COMMON), ("uncommon", BALL_UNCOMMON),
            ("rare", BALL_RARE), ("epic", BALL_EPIC), ("legendary", BALL_LEGENDARY),
        }.Select(((string Id, string Code) rarity) => new BallRarity
        {
            Id = rarity.Id,
            GroupCode = BALLS_UPGRADEINFO_CATEGORY,
            Code = GetSecondPartOfCodeSeperatedByDash(rarity.Code),
        }),
    ];

    /// <summary>Reads the catalogue from its folder; throws a <see cref="CatalogueException"/> that names every fault.</summary>
    public static GameCatalogue Load(string folder)
    {
        var (catalogue, faults) = Read(folder);
        return faults.Count == 0 ? catalogue : throw new CatalogueException(faults);
    }

    /// <summary>Reads as much of the catalogue as possible, and returns it with all of its faults.</summary>
    public static (GameCatalogue Catalogue, IReadOnlyList<CatalogueFault> Faults) Read(string folder)
    {
        var reader = new CatalogueReader(folder);
        var catalogue = reader.Read();
        CatalogueChecker.Check(catalogue, reader);
        // List the files that couldn't be read first, because other faults may follow from them.
        var faults = reader.Faults.OrderBy(fault => !reader.IsLost(fault.File)).ThenBy(fault => fault.File, StringComparer.Ordinal);
        return (catalogue, [.. faults]);
    }

    /// <summary>
    /// Returns the catalogue as it is at a certain time. A recurring entry has the dates of its current run, or of the next run once the
    /// current one has completely ended. News isn't included before its day.
    /// </summary>
    public GameCatalogue At(DateTimeOffset now) => this with
    {
        StreakEvents = Seasons.At(StreakEvents, now),
        Challenges = Seasons.At(Challenges, now),
        SaleTimers = Seasons.At(SaleTimers, now),
        Offers = Seasons.At(Offers, now),
        News = Seasons.At(News, now),
    };

    /// <summary>Returns the next moment at which <see cref="At"/> would return something else.</summary>
    public DateTimeOffset GetNextChange(DateTimeOffset now)
    {
        var current = At(now);
        var (over, news) =
            (Seasons.GetNextChange([.. current.StreakEvents, .. current.Challenges, .. current.SaleTimers, .. current.Offers]),
                Seasons.GetNext(News, now));
        return over < news ? over : news;
    }

    /// <summary>Returns the configuration in the form that clients download.</summary>
    /// <param name="downloads">The art packs and texts that are newer than the game.</param>
    public ConfigurationArchive ToArchive(params IReadOnlyList<Download> downloads) => ArchiveWriter.Write(this, downloads);
}

/// <summary>A fault in the catalogue, and where a designer finds it.</summary>
public sealed record CatalogueFault(string File, string Entry, string Key, string Problem)
{
    /// <summary>Creates the fault of a file that isn't valid JSON, with the line as editors count it.</summary>
    public static CatalogueFault Of(string file, JsonException error)
    {
        var problem = error.Message.Split(" LineNumber:")[0];
        // For a misspelt word, the exception's message quotes the whole rest of the file.
        if (problem.IndexOfAny(['\r', '\n']) is >= 0 and var end) problem = $"{problem[..Math.Min(end, 40)]}… isn't valid JSON.";
        return new(file, error.LineNumber is { } line ? $"line {line + 1}" : "", "", problem);
    }

    public override string ToString() => string.Join(": ", new[] { File, Entry, Key, Problem }.Where(part => part.Length > 0));
}

public sealed class CatalogueException(IReadOnlyList<CatalogueFault> faults)
    : Exception($"The game's content has mistakes:{string.Concat(faults.Select(fault => $"{Environment.NewLine}  {fault}"))}")
{
    public IReadOnlyList<CatalogueFault> Faults => faults;
}
