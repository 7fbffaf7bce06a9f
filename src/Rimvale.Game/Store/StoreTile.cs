namespace Rimvale.Game;

/// <summary>A shelf of the store, with the items that it has now.</summary>
/// <param name="Category">The category's code, such as <see cref="VDConstants.STORE_BOXES_CATEGORY"/>.</param>
/// <param name="End">When all items of the shelf are replaced, in seconds of the server's time. 0 if they stay.</param>
public sealed record StoreRow(string Category, IReadOnlyList<StoreTile> Tiles, long End = 0)
{
    /// <summary>Returns the text key of a shelf's name.</summary>
    public static string NameOf(string category) => category switch
    {
        VDConstants.STORE_OFFERS_CATEGORY => "store_bundles",
        VDConstants.STORE_DAILY_CARDS_CATEGORY => "store_deals",
        VDConstants.STORE_BOXES_CATEGORY => "store_boxes",
        VDConstants.BALLS_CATEORY => "store_balls",
        _ => "store_coins",
    };
}

/// <summary>
/// An item of the store, as it is offered to the player at one moment. To find the same item later, compare the category and the code.
/// </summary>
public sealed record StoreTile
{
    public required string Category { get; init; }

    public required string Code { get; init; }

    /// <summary>The type of the item, or <see cref="SG_REWARD_TYPE.NONE"/> for a bundle.</summary>
    public required SG_REWARD_TYPE RewardType { get; init; }

    /// <summary>The code of the card, the ball or the box type. Empty for other items.</summary>
    public string ItemId { get; init; } = "";

    public string Name { get; init; } = "";

    /// <summary>The description of a bundle.</summary>
    public string Text { get; init; } = "";

    /// <summary>The number of coins, gems or copies that the player gets for one purchase.</summary>
    public int Amount { get; init; } = 1;

    /// <summary>
    /// The amount that a player with only one court would get. Players with many courts get more coins, but see the same picture, which is
    /// chosen by this amount.
    /// </summary>
    public int FirstAmount { get; init; } = 1;

    public SG_COST_TYPE Currency { get; init; }

    /// <summary>The price. 0 for free items, and for balls, whose details show the price.</summary>
    public int Price { get; init; }

    /// <summary>Whether the player can't afford the item. Its button still works: it offers more coins or gems.</summary>
    public bool IsTooDear { get; init; }

    /// <summary>Whether the player gets the item for watching a video.</summary>
    public bool NeedsVideo { get; init; }

    /// <summary>The present discount on a ball, in percent.</summary>
    public int Discount { get; init; }

    /// <summary>When the item leaves the store or its sale ends, in seconds of the server's time. 0 if neither will happen.</summary>
    public long End { get; init; }

    /// <summary>How many times a deal can still be bought today. Null for items without a limit.</summary>
    public int? Left { get; init; }

    public bool IsSoldOut => Left == 0;

    /// <summary>The number of copies of the card or ball that the player has.</summary>
    public int Owned { get; init; }

    /// <summary>The number of copies that the card's next level costs.</summary>
    public int Needed { get; init; }

    /// <summary>Whether the player doesn't have the card or ball yet.</summary>
    public bool IsNew { get; init; }

    /// <summary>Whether the card is at its highest level.</summary>
    public bool IsMax { get; init; }

    /// <summary>A bonus that the tile advertises, such as "+20%". Empty if there is none.</summary>
    public string Banner { get; init; } = "";

    /// <summary>A recommendation on the tile, such as "Best value". Empty if there is none.</summary>
    public string Praise { get; init; } = "";

    /// <summary>A bundle's colour, such as "#9B5DE5".</summary>
    public string Color { get; init; } = "";

    /// <summary>The contents of a bundle. The id of a box is the code of its type.</summary>
    public IReadOnlyList<BoxRewardsInfo> Contents { get; init; } = [];
}
