using System.ComponentModel.DataAnnotations;
using Rimvale.Rules.Cards;

namespace Rimvale.Rules.Catalogue;

/// <summary>Coins and gems; the game knows them by fixed codes.</summary>
public sealed record Currency : Item
{
    public override required string Name { get; init; }
}

/// <summary>How rare a card is, and with it what its levels cost.</summary>
public sealed record CardRarity : Coded
{
    /// <summary>Copies and coins for each level; the first is the card's own find.</summary>
    public required IReadOnlyList<int> Copies { get; init; }
    public required IReadOnlyList<int> Coins { get; init; }

    [Wire("upgradeInfo")] public IReadOnlyList<CardUpgrade> Upgrades =>
        [.. Copies.Zip(Coins, (copies, coins) => new CardUpgrade { Copies = copies, Coins = coins })];
}

[Always("", "Premium_Upgrade_Cost")]
public sealed record CardUpgrade : Entry
{
    [Wire("Card_Count")] public int Copies { get; init; }
    [Wire("Normal_Upgrade_Cost")] public int Coins { get; init; }
}

/// <summary>How rare a ball is; the game knows the kinds by fixed codes.</summary>
public sealed record BallRarity : Coded;

public enum CardBehaviour { Attack = 1, Booster, Modify, Risk }

/// <summary>A card, filed under its kind. What a level changes is given as a climb from the first level to the last.</summary>
public sealed record Card : Item
{
    [Wire("cardfunctionality")] public CARD_TYPE Kind => Enum.TryParse<CARD_TYPE>(Id.Replace('-', '_'), true, out var kind) ? kind : CARD_TYPE.NONE;
    [Wire("label"), Wire("cardName")] public override required string Name { get; init; }
    [Wire("description")] public required string Text { get; init; }
    [Wire("cardType")] public required Ref<CardRarity> Rarity { get; init; }
    [Wire("cardbehaviour")] public required CardBehaviour Behaviour { get; init; }

    /// <summary>Displayed points that its owner must score before it can be played.</summary>
    [Wire("unlockpoints")] public required int UnlockAt { get; init; }

    /// <summary>Seconds that an opponent's basket takes from an attack.</summary>
    [Wire("cardtimebreaker")] public double? Breaker { get; init; }

    /// <summary>Cards of the same side that it ends or puts on hold.</summary>
    [Wire("cardCancel")] public IReadOnlyList<Ref<Card>>? Cancels { get; init; }

    /// <summary>How much likelier the bot hits while this is in play, and how long it hesitates.</summary>
    [Wire("percentaccuracychange"), Range(-1, 1)] public double? BotAccuracy { get; init; }
    [Wire("throwtimedelay")] public double? BotDelay { get; init; }

    /// <summary>What it asks of a ceiling over the same court, and the greatest height at which it lets balls appear.</summary>
    [Wire("minCeilingCardValue"), Range(-5, 5)] public double? Ceiling { get; init; }
    [Wire("maxSpawnY"), Range(-2.6, 2.9)] public double? HighestBall { get; init; }

    [Range(4, 10)] public required int Levels { get; init; }

    /// <summary>Seconds in play.</summary>
    [Level("duration")] public Curve? Duration { get; init; }

    /// <summary>The number that the kind works with, and the further ones that a few kinds take.</summary>
    [Range(-100, 100)] public Curve? Value { get; init; }
    [Range(-100, 100)] public IReadOnlyList<Curve> More { get; init; } = [];

    /// <summary>How strong the card's page says it is.</summary>
    [Level("effectivenesspercentage")] public Curve? Strength { get; init; }
    public string Unit { get; init; } = " %";

    /// <summary>Seconds before the first and every later use where cards unlock by waiting.</summary>
    [Level("1stUseCooldown")] public Curve Wait { get; init; } = new([10]);
    [Level("subsequentCooldown")] public Curve NextWait { get; init; } = new([15]);

    [Level("CasterCleanShotMod"), Range(-10, 10)] public Curve? CleanShots { get; init; }
    [Level("CasterBankShotMod"), Range(-10, 10)] public Curve? BankShots { get; init; }
    [Level("CasterPointMod"), Range(-10, 10)] public Curve? Baskets { get; init; }
    [Level("CasterScoreMulti")] public Curve? Times { get; init; }
    [Level("OppPointDrain")] public Curve? Drain { get; init; }
    [Level("OppPointSub")] public Curve? Loss { get; init; }

    /// <summary>How fast new balls come, as a multiple of the usual time.</summary>
    [Level("CasterBallSpnSpeedMod")] public Curve? OwnBalls { get; init; }
    [Level("OppBallSpnSpeedMod")] public Curve? OpponentBalls { get; init; }

    /// <summary>Chances of the three zones for new balls.</summary>
    [Length(3, 3), Range(0, 1)] public IReadOnlyList<Curve>? OwnZones { get; init; }
    [Length(3, 3), Range(0, 1)] public IReadOnlyList<Curve>? OpponentZones { get; init; }

    [Wire("leveldata")] public IEnumerable<IReadOnlyDictionary<string, string>> LevelData => CardLevels.Of(this);
}

/// <summary>Ties a card's climbing value to the key that each of its levels carries.</summary>
[AttributeUsage(AttributeTargets.Property)]
public sealed class LevelAttribute(string key) : Attribute
{
    public string Key => key;
}

/// <summary>A ball: how quickly the next one comes, how far the aim shows and from where it is thrown.</summary>
public sealed record Ball : Item
{
    [Wire("label"), Wire("ballName")] public override required string Name { get; init; }
    [Wire("description")] public required string Text { get; init; }
    [Wire("ballTypes")] public required Ref<BallRarity> Rarity { get; init; }

    /// <summary>Chances in percent of the one-, two- and three-point zone.</summary>
    [Wire("ballplacement"), Length(3, 3)] public required IReadOnlyList<int> Zones { get; init; }

    /// <summary>Seconds to the next ball.</summary>
    [Range(0.1, 3)] public double Respawn { get; init; } = 1;

    /// <summary>Length of the drawn path, and how fast it is drawn.</summary>
    [Range(0.1, 2)] public double Aim { get; init; } = 1.75;
    [Range(0.1, 2)] public double AimSpeed { get; init; } = 0.5;

    /// <summary>Seconds that a basket takes from an opponent's attack.</summary>
    [Range(0, 10)] public double Breaker { get; init; } = 2;

    [Wire("purchaseCostBallAvailable")] public IReadOnlyList<BallOffer> Copies { get; init; } = [];
    [Wire("saleduration")] public Ref<SaleTimer>? Sale { get; init; }
    [Wire("isitemonsale")] public bool OnSale => Sale is not null;
    [Wire("iseventball")] public bool Event { get; init; }

    [Wire("balldata")] public IReadOnlyList<BallStats> Stats =>
        [new() { ThreePoints = Zones[2] / 100.0, Respawn = Respawn, Aim = Aim, AimSpeed = AimSpeed, Breaker = Breaker }];
}

public sealed record BallStats : Entry
{
    [Wire("3_Point_Zone_Spawn")] public double ThreePoints { get; init; }
    [Wire("Spawn_Speed")] public double Respawn { get; init; }
    [Wire("Arch_Draw_Length")] public double Aim { get; init; }
    [Wire("Arch_Draw_Speed")] public double AimSpeed { get; init; }
    [Wire("Card_Breaker_Seconds")] public double Breaker { get; init; }
}

public sealed record BallOffer : Entry
{
    [Wire("Count"), Range(1, 1000)] public required int Copies { get; init; }
    [Wire("sequence")] public int Sequence => Position;
    public required ItemCount Price { get; init; }

    /// <summary>Percent off while the ball's sale runs.</summary>
    [Wire("offer"), Range(0, 99)] public int Sale { get; init; }
    [Wire("cost")] public string Cost => $"{Price.Code},{Price.Count}";
}

/// <summary>A period during which balls are on sale.</summary>
public sealed record SaleTimer : Coded
{
    [Wire("starttime")] public required DateTimeOffset Start { get; init; }
    [Wire("endtime")] public required DateTimeOffset End { get; init; }
}

public enum BoxLook { Common, Uncommon, Rare, Epic, Legendary }

/// <summary>A reward box. What it holds is given court by court; the last entry of a list holds for all further courts.</summary>
public sealed record Box : Item
{
    [Wire("boxName"), Wire("label")] public override required string Name { get; init; }
    [Wire("storeboxtype")] public BoxLook Look { get; init; }

    /// <summary>How long the box takes to open by itself.</summary>
    public TimeSpan OpensIn { get; init; }

    /// <summary>Gems to open it at once, and to open it when no slot is free.</summary>
    [Wire("instantUnlockCost")] public required int OpenNow { get; init; }
    [Wire("instantUnlockCostWhenSlotsFull")] public required int OpenWithoutSlot { get; init; }

    public IReadOnlyList<Between> Coins { get; init; } = [];
    public IReadOnlyList<Between> Gems { get; init; } = [];
    public IReadOnlyList<Between> Cards { get; init; } = [];
    public IReadOnlyList<Between> Balls { get; init; } = [];

    /// <summary>Chances in percent for common, rare, epic and legendary, and how many of each are certain.</summary>
    [Length(4, 4)] public IReadOnlyList<int> CardOdds { get; init; } = [100, 0, 0, 0];
    [Length(4, 4)] public IReadOnlyList<int> SureCards { get; init; } = [0, 0, 0, 0];
    [Length(4, 4)] public IReadOnlyList<int> BallOdds { get; init; } = [100, 0, 0, 0];
    [Length(4, 4)] public IReadOnlyList<int> SureBalls { get; init; } = [0, 0, 0, 0];

    [Wire("rewardsTable")] public IReadOnlyList<IReadOnlyList<BoxReward>> Tables =>
        [.. Enumerable.Range(0, Math.Max(1, new[] { Coins, Gems, Cards, Balls }.Max(list => list.Count))).Select(Table)];

    IReadOnlyList<BoxReward> Table(int court)
    {
        (string Type, IReadOnlyList<Between> Counts, IReadOnlyList<int>? Odds, IReadOnlyList<int>? Sure)[] rewards =
            [("oc2-o1", Coins, null, null), ("oc2-o2", Gems, null, null), ("oc1", Cards, CardOdds, SureCards), ("oc3", Balls, BallOdds, SureBalls)];
        return [.. rewards.Where(reward => reward.Counts.Count > 0).Select((reward, place) => new BoxReward
        {
            Row = place + 1,
            Box = Code,
            Court = court + 1,
            Type = reward.Type,
            Count = reward.Counts[Math.Min(court, reward.Counts.Count - 1)],
            Odds = reward.Odds,
            Sure = reward.Sure,
        })];
    }
}

/// <summary>A row of a box's table. Its certain copies are numbers, not shares of the whole.</summary>
[Always("0,0,0,0", "DistributionPercentage")]
public sealed record BoxReward : Entry
{
    [Wire("id")] public int Row { get; init; }
    [Wire("entity_id")] public required string Box { get; init; }
    [Wire("sub_table_id")] public int Court { get; init; }
    [Wire("rewardType")] public required string Type { get; init; }
    [Wire("rewardCount")] public Between Count { get; init; }
    [Wire("rarityPercentage_CREL", IfNone = "")] public IReadOnlyList<int>? Odds { get; init; }
    [Wire("guaranteedCount_CREL", IfNone = "")] public IReadOnlyList<int>? Sure { get; init; }
}
