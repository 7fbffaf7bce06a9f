namespace Rimvale.Game;

/// <summary>A shelf of the store, with what stands on it now.</summary>
/// <param name="Category">Its code, such as <see cref="VDConstants.STORE_BOXES_CATEGORY"/>.</param>
/// <param name="End">When all of it is exchanged, in seconds of the server's time; 0 if it stays.</param>
public sealed record StoreRow(string Category, IReadOnlyList<StoreTile> Tiles, long End = 0)
{
    /// <summary>The key of a shelf's name.</summary>
    public static string NameOf(string category) => category switch
    {
        VDConstants.STORE_OFFERS_CATEGORY => "store_bundles",
        VDConstants.STORE_DAILY_CARDS_CATEGORY => "store_deals",
        VDConstants.STORE_BOXES_CATEGORY => "store_boxes",
        VDConstants.BALLS_CATEORY => "store_balls",
        _ => "store_coins",
    };
}

/// <summary>Something that the store has for this player, as it is at this moment. The same thing has the same category and code later on.</summary>
public sealed record StoreTile
{
    public required string Category { get; init; }

    public required string Code { get; init; }

    /// <summary>What it is; <see cref="SG_REWARD_TYPE.NONE"/> for a bundle.</summary>
    public required SG_REWARD_TYPE RewardType { get; init; }

    /// <summary>The code of the card, the ball or the box's type.</summary>
    public string ItemId { get; init; } = "";

    public string Name { get; init; } = "";

    /// <summary>What a bundle says of itself.</summary>
    public string Text { get; init; } = "";

    /// <summary>How many coins, gems or copies come at once.</summary>
    public int Amount { get; init; } = 1;

    /// <summary>The amount on a new player's first court. Coins become more with each court, but keep their picture.</summary>
    public int FirstAmount { get; init; } = 1;

    public SG_COST_TYPE Currency { get; init; }

    /// <summary>0 for what is given.</summary>
    public int Price { get; init; }

    /// <summary>Whether the player lacks coins or gems for it. Its button works all the same, and tells how to get some.</summary>
    public bool IsTooDear { get; init; }

    /// <summary>Whether it is given for watching a video.</summary>
    public bool NeedsVideo { get; init; }

    /// <summary>The percents that a ball costs less now.</summary>
    public int Discount { get; init; }

    /// <summary>When the thing or its sale goes, in seconds of the server's time; 0 if it stays.</summary>
    public long End { get; init; }

    /// <summary>How often a deal can still be had today; nothing for what has no limit.</summary>
    public int? Left { get; init; }

    public bool IsSoldOut => Left == 0;

    /// <summary>The copies that the player has of a card or ball, and of a card how many the next level takes.</summary>
    public int Owned { get; init; }
    public int Needed { get; init; }

    /// <summary>The player doesn't have the card or ball yet.</summary>
    public bool IsNew { get; init; }

    /// <summary>The card is at its highest level.</summary>
    public bool IsMax { get; init; }

    /// <summary>What is written on it, such as "+20 %" and "Best value"; empty if nothing is.</summary>
    public string Banner { get; init; } = "";
    public string Praise { get; init; } = "";

    /// <summary>A bundle's colour, such as "#9B5DE5".</summary>
    public string Color { get; init; } = "";

    /// <summary>What is in a bundle. A box has the code of its type.</summary>
    public IReadOnlyList<BoxRewardsInfo> Contents { get; init; } = [];
}
