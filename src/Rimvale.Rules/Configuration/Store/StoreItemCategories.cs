using System.Globalization;
using System.Numerics;
using static Rimvale.Rules.VDConstants;

namespace Rimvale.Rules;

public enum STORE_OFFER_PACK_TYPE { NONE, STARTER_PACK, SEASONAL_PACK, WAGER_PACK, SPECIAL_PACK }

/// <summary>A category of the store, an offer, or the table of daily deals.</summary>
public sealed record StoreItemCategories
{
    public string objectCode { get; set; } = "";

    public string nameForAnalytics { get; set; } = "";
    public string? displayName { get; set; }
    public long offerStartTimeStamp { get; set; }
    public long offerEndTimeStamp { get; set; }

    /// <summary>How many courts a player must have reached to see the offer, if it is a WAGER_PACK.</summary>
    public int unlockRoom { get; set; }

    public long offerDuration { get; set; }
    public string offerText { get; set; } = "";
    public string bannertext { get; set; } = "";
    public STORE_OFFER_PACK_TYPE offerPackType { get; set; }
    public SG_COST_TYPE costType { get; set; }
    public List<StoreModel>? StoreInfo { get; set; }
    public List<PackContents>? storeOffersInfo { get; set; }
    public List<DailyRewardsContent>? dailyRewards { get; set; }

    /// <summary>The price of an offer, as it is configured.</summary>
    public string? identifierCost { get; set; }

    public string bundleBGColor { get; set; } = "#df00ff";

    /// <summary>Whether the offer ends at the same time for everybody. Otherwise a player's time begins when they first see it.</summary>
    public bool IsSeasonal => offerPackType is STORE_OFFER_PACK_TYPE.SEASONAL_PACK or STORE_OFFER_PACK_TYPE.SPECIAL_PACK;

    /// <summary>
    /// The start of the season for a seasonal offer, otherwise 0. Players who bought the offer in one season can buy it again in the next.
    /// </summary>
    public long Run => IsSeasonal ? offerStartTimeStamp : 0;

    /// <summary>The price of an offer, or 0 if it isn't a whole number.</summary>
    public int OfferCost => int.TryParse(identifierCost, CultureInfo.InvariantCulture, out var cost) ? cost : 0;

    /// <summary>Whether an offer is available to a player who has reached this many courts.</summary>
    /// <param name="now">The server's time in seconds.</param>
    public bool IsOpen(int courts, long now) => offerPackType switch
    {
        STORE_OFFER_PACK_TYPE.SEASONAL_PACK or STORE_OFFER_PACK_TYPE.SPECIAL_PACK => now >= offerStartTimeStamp && now < offerEndTimeStamp,
        STORE_OFFER_PACK_TYPE.STARTER_PACK => true,
        STORE_OFFER_PACK_TYPE.WAGER_PACK => courts >= unlockRoom,
        _ => false,
    };

    /// <summary>Reads the store's categories by the codes of their groups.</summary>
    internal static Dictionary<string, List<StoreItemCategories>> ReadStore(GameInfo game, List<BallModel> balls)
    {
        Dictionary<string, ConfigEntry> items = [];
        foreach (var item in game.Active(Store_Category))
            items.TryAdd($"{Store_Category}-{item.Required("code")}", item);
        return new()
        {
            // The offers of the highest room come first.
            [STORE_OFFERS_CATEGORY] = [.. Group(STORE_OFFERS_CATEGORY).OrderBy(offer => offer.unlockRoom).Reverse()],
            [STORE_DAILY_CARDS_CATEGORY] = Group(STORE_DAILY_CARDS_CATEGORY),
            [STORE_BOXES_CATEGORY] = Group(STORE_BOXES_CATEGORY),
            [STORE_COINS_CATEGORY] = Group(STORE_COINS_CATEGORY),
            [BALLS_CATEORY] = [OfBalls(balls)],
            [STORE_GEMS_CATEGORY] = Group(STORE_GEMS_CATEGORY),
        };

        List<StoreItemCategories> Group(string code) => game.Read(code, category => Read(category, items));
    }

    static StoreItemCategories Read(ConfigEntry entity, Dictionary<string, ConfigEntry> items)
    {
        var category = new StoreItemCategories
        {
            objectCode = entity.Required("code"),
            displayName = entity.Optional("displayName"),
            nameForAnalytics = entity.IsNull("label") ? "" : entity.Required("label"),
            offerStartTimeStamp = NumberIfAny<long>(entity, "offerStartTime"),
            offerEndTimeStamp = NumberIfAny<long>(entity, "offerEndTime"),
            offerDuration = NumberIfAny<long>(entity, "offerDuration"),
            unlockRoom = NumberIfAny<int>(entity, "unlockRoom"),
            offerText = entity.Defaulted("offerText", ""),
            bannertext = entity.Defaulted("bannertext", ""),
        };
        if (entity.Has("storeItems"))
            category.StoreInfo = [.. StoreModel.ReadItems(entity, items).OrderBy(item => item.Index)];
        else if (entity.Has("packContents"))
            category.ReadOffer(entity);
        else if (entity.Has("categorydetails"))
            category.dailyRewards = [.. DailyRewardsContent.ReadTables(entity).OrderBy(deal => deal.day)];
        return category;
    }

    /// <summary>Returns a category with the balls that can be bought: all except the default ball, which everybody has.</summary>
    static StoreItemCategories OfBalls(List<BallModel> balls) => new()
    {
        StoreInfo =
        [
            .. balls.Where(ball => ball.BallID != DEFAULT_BALL).Select(ball => new StoreModel
            {
                packRewardObjectCode = ball.BallID,
                rewardType = SG_REWARD_TYPE.BALL,
            }),
        ],
    };

    void ReadOffer(ConfigEntry entity)
    {
        displayName = entity.Required("packname");
        costType = Codes.GetCostTypeWithCode(entity.Defaulted("costType", ""));
        offerPackType = (STORE_OFFER_PACK_TYPE)entity.Optional("offerPackType", 0);
        bundleBGColor = entity.Defaulted("bgColor", "");
        identifierCost = entity.Defaulted("costAmount", "0.1");
        storeOffersInfo = [.. entity.RowsIfAny("packContents").Select(PackContents.Read).OrderBy(line => line.id, StringComparer.Ordinal)];
    }

    static T NumberIfAny<T>(ConfigEntry entity, string key) where T : struct, INumber<T> =>
        entity.Optional(key, "") is "" ? T.Zero : entity.Required<T>(key);
}

/// <summary>An item of the store.</summary>
public sealed record StoreModel
{
    /// <summary>The number by which the items of a category are sorted.</summary>
    public int Index { get; set; }

    public string? Code { get; set; }

    public string? DisplayName { get; set; }
    public string? analyticsName { get; set; }
    public int Amount { get; set; }
    public float CostAmount { get; set; }
    public string? ProductType { get; set; }
    public SG_REWARD_TYPE rewardType { get; set; }

    public string? packRewardObjectCode { get; set; }

    public string bonusbanner { get; set; } = "";
    public string suggestionbanner { get; set; } = "";

    /// <summary>
    /// Reads the items of a category. Each code in the category's list is that of an active store item, or else that of the reward itself.
    /// </summary>
    internal static IEnumerable<StoreModel> ReadItems(ConfigEntry category, Dictionary<string, ConfigEntry> items) =>
        category.Required("storeItems").Split(',').Select(entry => items.TryGetValue(entry, out var item)
            ? ReadItem(item)
            : new()
            {
                packRewardObjectCode = category.ItemPart("storeItems", entry),
                rewardType = Codes.GetRewardTypeWithCode(entry),
            });

    static StoreModel ReadItem(ConfigEntry item) => new()
    {
        Index = item.Required<int>("displayOrder"),
        Code = item.Required("code"),
        analyticsName = item.Required("label"),
        DisplayName = item.Required("displayName"),
        ProductType = item.Required("productType"),
        Amount = item.Required<int>("amount"),
        CostAmount = item.Required<float>("costAmount"),
        bonusbanner = item.Defaulted("bonusbanner", ""),
        suggestionbanner = item.Defaulted("suggestionbanner", ""),
        rewardType = Codes.GetRewardTypeWithCode(item.Required("productType")),
    };
}

/// <summary>A row of an offer's contents.</summary>
public sealed record PackContents
{
    public string id { get; set; } = "";
    public string packRewardID { get; set; } = "";
    public string count { get; set; } = "";
    public SG_REWARD_TYPE rewardType { get; set; }

    internal static PackContents Read(ConfigEntry row) => new()
    {
        id = row.Required("id"),
        packRewardID = row.Required("item_name"),
        count = row.Required("count"),
        rewardType = Codes.GetRewardTypeWithCode(row.Required("item_name")),
    };
}
