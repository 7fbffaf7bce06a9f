using Rimvale.Rules.Cards;

namespace Rimvale.Rules;

public enum Cardbehaviour { None, Attack, Booster, Modify, Risk }

public enum CardUpgradeState { Ready, CopiesShort, CoinsShort, HighestLevel }

/// <summary>A collectible card.</summary>
public sealed record CardModel
{
    public string CardID { get; set; } = "";

    public CARD_TYPE type { get; set; }

    public string cardNameForAnalytics { get; set; } = "";
    public string CardName { get; set; } = "";
    public string Description { get; set; } = "";

    /// <summary>The rarity code, such as "oc5-o5".</summary>
    public string cardCattagoryType { get; set; } = "";

    public string roomUnlock { get; set; } = "";
    public float minCeilingCardValue { get; set; }
    public float maxSpawnY { get; set; }

    /// <summary>The position among the cards that are enabled in the configuration, from 0.</summary>
    public int index { get; set; }

    public float cardBreakerSeconds { get; set; }
    public Cardbehaviour cardbehaviour { get; set; }

    /// <summary>The card's levels, from level 1 on, with their prices and values.</summary>
    public List<CardUpgradeModel> cardUpgradeModels { get; set; } = [];

    public string? percentaccuracychange { get; set; }
    public List<string>? cardCancelIds { get; set; }
    public CARD_BALL_TYPE cardTypeEnum { get; set; }

    /// <summary>The displayed points that unlock the card, if the match's cards unlock by scoring. -1 if none are configured.</summary>
    public int unlockPoints { get; set; }

    /// <summary>Returns the price and the values of the next level, or null at the highest level.</summary>
    public CardUpgradeModel? GetNextUpgrade(int level) => cardUpgradeModels.ElementAtOrDefault(level);

    /// <summary>
    /// Returns whether a player can pay for the next upgrade, or else what is missing. The game and the server both use this.
    /// </summary>
    public CardUpgradeState CheckUpgrade(int level, int copies, long coins) => GetNextUpgrade(level) switch
    {
        null => CardUpgradeState.HighestLevel,
        var next when coins < next.coinsCost => CardUpgradeState.CoinsShort,
        var next when copies < next.cardCount => CardUpgradeState.CopiesShort,
        _ => CardUpgradeState.Ready,
    };

    internal static CardModel Read(ConfigEntry card, int index, List<WagerGateWayInfo> rooms)
    {
        var id = card.Required("code");
        var rarity = card.Required("cardType");
        var room = WagerGateWayInfo.GetStageItemInfo(rooms, $"{VDConstants.CARDS_CATEGORY}-{id}");
        var levels = card.Rows("leveldata").ToList();
        List<string> cancels =
        [
            .. card.Optional("cardCancel", "").Split(',').Select(Codes.GetSecondPartOfCodeSeperatedByDash).Where(code => code != ""),
        ];
        return new()
        {
            CardID = id,
            index = index,
            unlockPoints = card.Defaulted("unlockpoints", -1),
            type = (CARD_TYPE)(card.IsNull("cardfunctionality") ? 0 : card.Required<short>("cardfunctionality")),
            cardNameForAnalytics = card.Required("label"),
            CardName = card.Required("cardName"),
            Description = card.Required("description"),
            roomUnlock = $"{VDConstants.RIMVALESEASON_CATAGORY}-{room?.ID ?? VDConstants.FIRST_ROOM}",
            cardCattagoryType = rarity,
            cardTypeEnum = Codes.GetCardBallType(rarity),
            cardBreakerSeconds = card.Defaulted("cardtimebreaker", 2f),
            cardbehaviour = (Cardbehaviour)card.Required<int>("cardbehaviour"),
            cardUpgradeModels = levels.Count < 2 ? [] : [.. levels.Select(CardUpgradeModel.Read)],
            percentaccuracychange = card.Optional("percentaccuracychange"),
            cardCancelIds = cancels is [] ? null : cancels,
            minCeilingCardValue = card.Defaulted("minCeilingCardValue", 0f),
            maxSpawnY = card.Defaulted("maxSpawnY", 0f),
        };
    }
}

/// <summary>A level of a card.</summary>
public sealed record CardUpgradeModel
{
    /// <summary>The copies that the upgrade to this level uses up.</summary>
    public int cardCount { get; set; }

    public int coinsCost { get; set; }
    public List<Properties> propertyData { get; set; } = [];

    internal static CardUpgradeModel Read(ConfigEntry level) => new()
    {
        coinsCost = level.Lenient("upgradecost", 0),
        cardCount = level.Lenient("cards", 0),
        propertyData = ReadProperties(level),
    };

    /// <summary>Returns the values in the order of the file, except that the duration comes first and the first cooldown second.</summary>
    static List<Properties> ReadProperties(ConfigEntry level)
    {
        List<Properties> properties = [];
        foreach (var (key, value) in level.Members())
        {
            if (key is "entity_id" or "language" or "id" or "upgradecost" or "cards")
                continue;
            var place = key switch
            {
                "duration" => 0,
                "1stUseCooldown" => Math.Min(1, properties.Count),
                _ => properties.Count,
            };
            properties.Insert(place, new()
            {
                key = key,
                value = value == "" ? "0" : value,
                infoValue = key == "effectivenesspercentage" ? level.Defaulted("effectivenesstext", "") : "0",
                statsIcons = key switch
                {
                    "duration" => STATSICONS.DURATION,
                    "1stUseCooldown" => STATSICONS.LOAD_TIME,
                    "CasterBallSpnSpeedMod" => STATSICONS.BALL_RESPAWN_SPEED,
                    "CasterScoreMod" => STATSICONS.SCORE_MODIFIER,
                    "CasterScoreMulti" => STATSICONS.SCORE_MULTIPLIER,
                    "OppPointSub" => STATSICONS.POINT_SUBSTRACT,
                    "CasterBankShotMod" => STATSICONS.BANK_SHOT_MODIFIER,
                    "CasterStreakMod" => STATSICONS.STREAK_MODIFIER,
                    "OppPointDrain" => STATSICONS.POINT_DRAIN,
                    "CasterCleanShotMod" => STATSICONS.SWISH_MODIFIER,
                    "effectivenesspercentage" => STATSICONS.EFFECTIVENESS,
                    _ => STATSICONS.NONE,
                },
            });
        }
        return properties;
    }
}
