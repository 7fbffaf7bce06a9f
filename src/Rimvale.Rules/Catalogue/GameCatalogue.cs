namespace Rimvale.Rules.Catalogue;

/// <summary>
/// The game's configuration as its designers write it: one file for each property that can be set, named after it (spawn-areas.json),
/// with the archive's groups that carry it.
/// </summary>
public sealed record GameCatalogue
{
    [Group("oc6")] public Table<Court> Courts { get; init; } = [];
    [Group("oc8")] public Table<BoxCycle> BoxCycles { get; init; } = [];
    [Group("oc24")] public Table<Stage> Stages { get; init; } = [];
    [Group("oc32")] public Table<Hoop> Hoops { get; init; } = [];
    [Group("oc30"), Group("oc31")] public Table<SpawnArea> SpawnAreas { get; init; } = [];
    [Group("oc25")] public Table<MatchMaking> MatchMaking { get; init; } = [];
    [Group("oc26", Rows = "hints")] public Table<Hint> Hints { get; init; } = [];

    [Group("oc1")] public Table<Card> Cards { get; init; } = [];
    [Group("oc5")] public Table<CardRarity> CardRarities { get; init; } = [];
    [Group("oc45", Rows = "deskTable")] public Table<Deck> Decks { get; init; } = [];
    [Group("oc3")] public Table<Ball> Balls { get; init; } = [];
    [Group("oc46")] public Table<SaleTimer> SaleTimers { get; init; } = [];
    [Group("oc23")] public Table<Box> Boxes { get; init; } = [];

    [Group("oc28", Rows = "botData")] public Table<Bot> Bots { get; init; } = [];
    [Group("oc29")] public BotLadder BotLadder { get; init; } = null!;
    public Table<LoadOut> LoadOuts { get; init; } = [];
    [Group("oc27")] public IEnumerable<CourtLoadOuts> CourtLoadOuts => Catalogue.CourtLoadOuts.Of(Courts, LoadOuts);

    [Group("oc33", Rows = "leaguesData")] public Table<League> Leagues { get; init; } = [];
    [Group("oc15")] public Tournament Tournament { get; init; } = null!;

    [Group("oc16")] public Table<WinStreak> WinStreaks { get; init; } = [];
    [Group("oc12")] public Table<StreakEvent> StreakEvents { get; init; } = [];
    [Group("oc40"), Group("oc39")] public Table<Challenge> Challenges { get; init; } = [];
    [Group("oc48")] public Table<TicketPack> TicketPacks { get; init; } = [];
    [Group("oc49")] public Table<CalendarMonth> Calendar { get; init; } = [];
    [Group("oc42", Rows = "questmaindetails"), Group("oc41", Rows = "questgoalsdetails")] public Table<Quest> Quests { get; init; } = [];
    [Group("oc44")] public Table<QuestSchedule> QuestSchedules { get; init; } = [];
    [Group("oc43", Rows = "questbucketdetails")] public Table<QuestBucket> QuestBuckets { get; init; } = [];
    [Group("oc37", Rows = "surveytriggerinfo")] public Table<Survey> Surveys { get; init; } = [];
    [Group("oc10", Rows = "abTest")] public Table<Trial> Trials { get; init; } = [];
    public Table<News> News { get; init; } = [];

    [Group("oc11")] public Table<StoreItem> StoreItems { get; init; } = [];
    [Group("oc19")] public IEnumerable<StoreShelf> CoinShelf => StoreShelf.Of(Shelf.Coins, StoreItems);
    [Group("oc20")] public IEnumerable<StoreShelf> GemShelf => StoreShelf.Of(Shelf.Gems, StoreItems);
    [Group("oc21")] public IEnumerable<StoreShelf> BoxShelf => StoreShelf.Of(Shelf.Boxes, StoreItems);
    [Group("oc14")] public Table<Offer> Offers { get; init; } = [];
    [Group("oc22")] public DailyDeals DailyDeals { get; init; } = null!;

    [Group("oc35")] public AimSettings Aim { get; init; } = null!;
    [Group("oc36")] public Table<AimGuide> AimGuides { get; init; } = [];
    [Group("oc38")] public Haptics Haptics { get; init; } = null!;
    public MasterValues MasterValues { get; init; } = null!;

    /// <summary>Things that every configuration has, under codes that the game knows.</summary>
    internal static IReadOnlyList<Coded> BuiltIn { get; } =
    [
        new Currency { Id = "coins", GroupCode = "oc2", Code = "o1", Name = "Coins" },
        new Currency { Id = "gems", GroupCode = "oc2", Code = "o2", Name = "Gems" },
        new BallRarity { Id = "default", GroupCode = "oc4", Code = "o387" },
        new BallRarity { Id = "common", GroupCode = "oc4", Code = "o38" },
        new BallRarity { Id = "uncommon", GroupCode = "oc4", Code = "o386" },
        new BallRarity { Id = "rare", GroupCode = "oc4", Code = "o40" },
        new BallRarity { Id = "epic", GroupCode = "oc4", Code = "o41" },
        new BallRarity { Id = "legendary", GroupCode = "oc4", Code = "o284" },
    ];

    /// <summary>Reads the catalogue from its folder; throws a <see cref="CatalogueException"/> that names every fault.</summary>
    public static GameCatalogue Load(string folder)
    {
        var (catalogue, faults) = Read(folder);
        return faults.Count == 0 ? catalogue : throw new CatalogueException(faults);
    }

    /// <summary>Reads the catalogue as far as it can be read, with all of its faults.</summary>
    public static (GameCatalogue Catalogue, IReadOnlyList<CatalogueFault> Faults) Read(string folder)
    {
        var reader = new CatalogueReader(folder);
        var catalogue = reader.Read();
        CatalogueChecker.Check(catalogue, reader);
        return (catalogue, [.. reader.Faults.OrderBy(fault => fault.File, StringComparer.Ordinal)]);
    }

    /// <summary>Writes the configuration as clients download it.</summary>
    public ConfigurationArchive ToArchive() => ArchiveWriter.Write(this);
}

/// <summary>One mistake in the catalogue, and where a designer finds it.</summary>
public sealed record CatalogueFault(string File, string Entry, string Key, string Problem)
{
    public override string ToString() => string.Join(": ", new[] { File, Entry, Key, Problem }.Where(part => part.Length > 0));
}

public sealed class CatalogueException(IReadOnlyList<CatalogueFault> faults)
    : Exception($"The game's configuration has {faults.Count} fault(s):{string.Concat(faults.Select(fault => $"{Environment.NewLine}  {fault}"))}")
{
    public IReadOnlyList<CatalogueFault> Faults => faults;
}
