/*
 * Builds a ball from its configuration entry and joins it with data that is configured elsewhere.
 * BallModel.Read looks up the room and the sale timer in the lists it receives, so both must be
 * loaded before the balls. It leaves the stat rows to ReadProperties and the price rows to
 * BallCountPurchase.Read. The resulting times are what BallOffer uses to decide whether a sale or
 * season runs, and that decides which price GetOfferCost returns.
 */
namespace Rimvale.Rules;

/// <summary>A collectible ball.</summary>
public sealed record BallModel
{
    // The ranges of the stat bars for a ball's respawn time and for its aiming path. The first one is reversed, because 0 is the fastest.
    const float BallRespawnMin = 3;
    const float BallRespawnMax = 0;
    const float ArcMaxLengthMin = 0;
    const float ArcMaxLengthMax = 2;

    public string BallID { get; set; } = "";

    /// <summary>The rarity code, such as "oc4-o38".</summary>
    public string type { get; set; } = "";

    public string ballNameForAnalytics { get; set; } = "";
    public string Name { get; set; } = "";
    public string Description { get; set; } = "";
    public string roomUnlock { get; set; } = "";
    public List<Properties> propertyList { get; set; } = [];
    public CARD_BALL_TYPE ballTypeEnum { get; set; }
    public float onePointerChance { get; set; } = 0.34f;
    public float twoPointerChance { get; set; } = 0.33f;
    public float threePointerChance { get; set; } = 0.33f;
    public List<BallCountPurchase> PurchaseCostBallAvailable { get; set; } = [];
    public bool isitemonsale { get; set; }
    public bool iseventball { get; set; }
    /// <summary>
    /// In seconds, on the same clock as the time given to BallOffer.Of. Both ends belong to the
    /// period: with 100 and 200, it runs at 100 and at 200, and is over at 201.
    /// </summary>
    public long startTime { get; set; }
    /// <summary>
    /// A value below 1 means that no period is configured. BallOffer.Of then returns Endless for a
    /// sale or seasonal ball, which doesn't count as running.
    /// </summary>
    public long endTime { get; set; }
    public int maxOfferValue { get; set; }

    internal static BallModel Read(ConfigEntry ball, List<RVTimerCategoryModel> timers, List<WagerGateWayInfo> rooms)
    {
        var id = ball.Required("code");
        var type = ball.Required("ballTypes");
        // Rooms are searched by the ball's code with its category in front. If none is found, the
        // ball is assigned to the first room below.
        var room = WagerGateWayInfo.GetStageItemInfo(rooms, $"{VDConstants.BALLS_CATEORY}-{id}");
        // Without a matching timer this is null, and both times become 0.
        var sale = timers.Find(timer => timer.code == ball.Defaulted("saleduration", ""));
        var chances = ball.Numbers<int>("ballplacement", ball.Required("ballplacement"));
        List<BallCountPurchase> purchases = [.. ball.Rows("purchaseCostBallAvailable").Select(BallCountPurchase.Read)];
        // Row order matters here: the last row of "balldata" supplies the whole property list, and
        // the last purchase supplies maxOfferValue, even if an earlier one has a higher offer.
        return new()
        {
            BallID = id,
            type = type,
            ballTypeEnum = Codes.GetCardBallType(type),
            ballNameForAnalytics = ball.Required("label"),
            Name = ball.Required("ballName"),
            Description = ball.Required("description"),
            roomUnlock = $"{VDConstants.RIMVALESEASON_CATAGORY}-{room?.ID ?? VDConstants.FIRST_ROOM}",
            propertyList = ball.Rows("balldata").Select(ReadProperties).ToList().LastOrDefault([]),
            onePointerChance = chances[0],
            twoPointerChance = chances is [_, var two, ..] ? two : 0.33f,
            threePointerChance = chances is [_, _, var three, ..] ? three : 0.33f,
            PurchaseCostBallAvailable = purchases,
            maxOfferValue = purchases.LastOrDefault()?.offerPrecentage ?? 0,
            isitemonsale = ball.Defaulted("isitemonsale", false),
            iseventball = ball.Defaulted("iseventball", false),
            startTime = sale?.starttime ?? 0,
            endTime = sale?.endtime ?? 0,
        };
    }

    /// <summary>
    /// Columns that only identify the row are skipped, as are values written exactly as "" or "0",
    /// so such a stat has no entry at all. The three known stats also get an icon and a bar value,
    /// while other columns keep just their key and text.
    /// </summary>
    static List<Properties> ReadProperties(ConfigEntry row) =>
    [
        .. row.Members()
            .Where(member => member is { Key: not ("entity_id" or "language" or "id"), Value: not ("" or "0") })
            .Select(member => member.Key switch
            {
                "3_Point_Zone_Spawn" => Stat(row, member, STATSICONS.THREE_POINT_RANGE, 0, 1),
                "Spawn_Speed" => Stat(row, member, STATSICONS.BALL_RESPAWN_SPEED, BallRespawnMin, BallRespawnMax),
                "Arch_Draw_Length" => Stat(row, member, STATSICONS.ARC_DRAW_LENGTH, ArcMaxLengthMin, ArcMaxLengthMax),
                _ => new Properties { key = member.Key, value = member.Value },
            }),
    ];

    /// <summary>
    /// Keeps the configured text and adds the bar value calculated from its number. The limits are
    /// passed on in the given order, so min may be greater than max, as for the respawn time, which
    /// goes from 3 to 0.
    /// </summary>
    static Properties Stat(ConfigEntry row, (string Key, string Value) member, STATSICONS icon, float min, float max) => new()
    {
        key = member.Key,
        value = member.Value,
        statsIcons = icon,
        infoValue = StatBar.CalculateMaxValue(min, max, row.Number<float>(member.Key, member.Value)),
    };
}

/// <summary>A number of copies of a ball that are sold together, and their price.</summary>
public sealed record BallCountPurchase
{
    public SG_COST_TYPE costType { get; set; }
    public int cost { get; set; }
    public int Count { get; set; }
    public int sequence { get; set; }
    /// <summary>
    /// The discount in whole percent. GetOfferCost drops the fraction of the discount, not of the
    /// price: 15 percent of 99 is 14.85, so 14 is taken off and 85 remains.
    /// </summary>
    public int offerPrecentage { get; set; }

    /// <summary>Returns the current price. The game and the server both use it.</summary>
    /// <param name="isOnSale">Whether the ball's sale or season runs.</param>
    public int GetOfferCost(bool isOnSale) => isOnSale ? cost - offerPrecentage * cost / 100 : cost;

    internal static BallCountPurchase Read(ConfigEntry row)
    {
        // The cost is written as currency and amount with a comma between them. Without a comma,
        // the type becomes NONE and the cost 0, and parts after the second are ignored.
        var price = row.Required("cost").Split(',');
        return new()
        {
            Count = row.Defaulted("Count", 0),
            sequence = row.Defaulted("sequence", 0),
            offerPrecentage = row.Defaulted("offer", 0),
            costType = price is [var currency, _, ..] ? Codes.GetCostTypeWithCode(currency) : SG_COST_TYPE.NONE,
            cost = price is [_, var amount, ..] ? row.Number<int>("cost", amount) : 0,
        };
    }
}
