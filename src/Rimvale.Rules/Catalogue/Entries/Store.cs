using System.ComponentModel.DataAnnotations;

namespace Rimvale.Rules.Catalogue;

public enum Shelf { Coins, Gems, Boxes }

/// <summary>An item on one of the store's shelves. It is paid for with gems, or by watching a video.</summary>
public sealed record StoreItem : Coded
{
    [Wire("categoryCode")] public string Group => GroupCode;
    [Wire("displayOrder")] public int Order => Position;
    [Wire("label"), Wire("displayName")] public required string Name { get; init; }
    public required Shelf Shelf { get; init; }
    public required ItemCount Gives { get; init; }
    [Wire("productType")] public string Product => Gives.Code;
    [Wire("amount")] public int Amount => Gives.Count;
    [Wire("costAmount")] public required int Gems { get; init; }
    [Wire("bonusbanner", IfNone = "")] public string? Banner { get; init; }
    [Wire("suggestionbanner", IfNone = "")] public string? Praise { get; init; }

    internal override void Check(Expect expect)
    {
        expect(Gives.Item.Value is Box or Currency, "gives", "must be coins, gems or a box");
        expect(Shelf == (Gives.Item.Value is Box ? Shelf.Boxes : Gives.Item.Id == "gems" ? Shelf.Gems : Shelf.Coins),
            "shelf", $"isn't the right shelf for {Gives.Item}");
    }
}

/// <summary>A shelf of the store, with its items.</summary>
public sealed record StoreShelf : Coded
{
    [Wire("label"), Wire("displayName")] public required string Name { get; init; }
    [Wire("storeItems")] public required IReadOnlyList<string> Items { get; init; }

    public static IEnumerable<StoreShelf> Of(Shelf shelf, IEnumerable<StoreItem> items) =>
    [
        new()
        {
            Code = "o1",
            Name = shelf.ToString(),
            Items = [.. items.Where(item => item.Shelf == shelf).Select(item => item.QualifiedCode)],
        },
    ];
}

/// <summary>A bundle of several items for one price.</summary>
public sealed record Offer : Coded, ISeasonal
{
    [Wire("label"), Wire("packname")] public required string Name { get; init; }
    [Wire("bannertext")] public string Text { get; init; } = "";

    /// <summary>A word or two for the ribbon on the offer.</summary>
    [Wire("offerText")] public string Praise { get; init; } = "";
    [Wire("offerPackType")] public required STORE_OFFER_PACK_TYPE Kind { get; init; }
    public required ItemCount Price { get; init; }
    [Wire("costType")] public string Currency => Price.Code;
    [Wire("costAmount")] public int Cost => Price.Count;

    /// <summary>The court that players must have reached to see the offer. Only offers of the kind wager-pack depend on it.</summary>
    public Ref<Court>? From { get; init; }
    [Wire("unlockRoom")] public int Court => From?.Value.Position ?? 1;

    // How long each player can buy the offer, or the period in which everybody can buy it.
    [Wire("offerDuration")] public TimeSpan? Time { get; init; }
    [Wire("offerStartTime")] public DateTimeOffset? Start { get; init; }
    [Wire("offerEndTime")] public DateTimeOffset? End { get; init; }

    /// <summary>The time from one start to the next, or null if the offer doesn't return.</summary>
    public TimeSpan? Repeats { get; init; }
    [Wire("bgColor")] public string Colour { get; init; } = "#9B5DE5";

    [Length(1, 10)] public required IReadOnlyList<ItemCount> Holds { get; init; }
    [Wire("packContents")] public IReadOnlyList<OfferContent> Contents =>
        [.. Holds.Select((item, place) => new OfferContent { Row = place + 1, Offer = Code, Item = item })];

    internal override void Check(Expect expect)
    {
        expect(Price.IsMoney, "price", "must be coins or gems");
        expect(!(Start >= End), "end", "must come after the start");
        expect(Repeats is null || End is not null && !(Repeats < Over - Start), "repeats",
            "needs an end, and must not start again before it");
    }

    /// <summary>
    /// The offer keeps its dates for a few seconds after its end, because requests to buy it in the last second arrive later.
    /// </summary>
    DateTimeOffset? Over => End?.AddSeconds(StoreDay.Grace);

    DateTimeOffset? ISeasonal.Over => Over;

    Entry ISeasonal.Later(Func<DateTimeOffset, DateTimeOffset> delay) =>
        this with { Start = Start is { } start ? delay(start) : null, End = End is { } end ? delay(end) : null };
}

public sealed record OfferContent : Entry
{
    [Wire("id")] public int Row { get; init; }
    [Wire("entity_id")] public required string Offer { get; init; }
    public required ItemCount Item { get; init; }
    [Wire("item_name")] public string Code => Item.Code;
    [Wire("count")] public int Count => Item.Count;
}

/// <summary>The deals from which the store picks each day: up to three for sale, and one gift.</summary>
public sealed record DailyDeals : Coded
{
    [Wire("label"), Wire("displayName")] public required string Name { get; init; }
    [Wire("categorydetails")] public required IReadOnlyList<Deal> Paid { get; init; }

    /// <summary>The gifts for the first days after the installation, one for each day.</summary>
    [Wire("scheduledfreereward")] public required IReadOnlyList<DailyGift> FirstDays { get; init; }
    [Wire("randomizedreward")] public required IReadOnlyList<LuckyDeal> Later { get; init; }

    internal override void Check(Expect expect)
    {
        expect(LuckyDeal.Tiers.All(tier => Later.Any(deal => deal.Tier == tier)),
            "later", "must have a deal for every tier, or some days have none");
    }
}

/// <summary>The content of a deal: coins, gems, or any card or ball of a rarity.</summary>
public abstract record DealThing : Entry
{
    public Ref<CardRarity>? Card { get; init; }
    public Ref<BallRarity>? Ball { get; init; }
    public Ref<Currency>? Money { get; init; }

    protected string Thing => ((Coded?)Card?.Value ?? (Coded?)Ball?.Value ?? Money?.Value)?.QualifiedCode ?? "";

    internal override void Check(Expect expect)
    {
        expect(new object?[] { Card, Ball, Money }.Count(thing => thing is not null) == 1,
            "", "must have exactly one of card, ball and money");
    }
}

public sealed record Deal : DealThing
{
    [Wire("RewardID")] public string Row => $"paid{Position}";
    [Wire("Category")] public string Category => Thing;
    [Wire("CourtAvailable")] public required Ref<Court> Court { get; init; }
    public required ItemCount Price { get; init; }
    [Wire("CostType")] public string Currency => Price.Code;
    [Wire("InitialCost")] public int Cost => Price.Count;

    /// <summary>The amount by which each purchase raises the price for the rest of the day.</summary>
    [Wire("Increment")] public int Rise { get; init; }

    // How often a card or ball can be bought in a day, and the number of copies in each purchase.
    [Range(1, 1000)] public int Purchases { get; init; } = 3;
    [Wire("MaxQuantity"), Range(1, 1000)] public int Copies { get; init; } = 1;

    /// <summary>The number of coins or gems that are sold.</summary>
    [Range(1, 100000)] public int? Amount { get; init; }
    [Wire("Quantity")] public int Quantity => Amount ?? Purchases;
    [Wire("Weight"), Range(1, 1000)] public required int Weight { get; init; }
    [Wire("IsNewCard")] public bool New { get; init; }

    internal override void Check(Expect expect)
    {
        base.Check(expect);
        expect(Price.IsMoney, "price", "must be coins or gems");
        expect(Money is null == Amount is null, "amount", "must be given for coins and gems, and for nothing else");
    }
}

public sealed record DailyGift : DealThing
{
    [Wire("RewardID")] public string Row => $"gift{Position}";
    [Wire("Item")] public string Item => Thing;
    [Wire("DaysAfterInstall")] public int Day => Position - 1;
    [Wire("Quantity"), Range(1, 100000)] public required int Count { get; init; }
}

public sealed record LuckyDeal : DealThing
{
    [Wire("RewardID")] public string Row => $"lucky{Position}";
    [Wire("Item")] public string Item => Thing;

    internal static readonly int[] Tiers = [80, 95, 98, 99, 100];

    /// <summary>
    /// The highest random number from 1 to 100 for which this deal can be picked. The lowest such number is one more than the next lower
    /// tier.
    /// </summary>
    [Wire("Tier")] public required int Tier { get; init; }
    [Wire("Quantity"), Range(1, 100000)] public required int Count { get; init; }
    public ItemCount? Price { get; init; }
    [Wire("CostType", IfNone = "")] public string? Currency => Price?.Code;
    [Wire("InitialCost")] public int Cost => Price?.Count ?? 0;
    [Wire("Increment")] public int Rise { get; init; }

    internal override void Check(Expect expect)
    {
        base.Check(expect);
        expect(Tiers.Contains(Tier), "tier", $"must be one of {string.Join(", ", Tiers)}");
        expect(Price is null || Price.IsMoney, "price", "must be coins or gems");
    }
}
