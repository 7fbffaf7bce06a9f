namespace Rimvale.Rules;

/// <summary>The player's currencies.</summary>
public sealed record HUDInfo
{
    /// <summary>The gems.</summary>
    public long cash { get; set; }

    public long coins { get; set; }
    public long level_number { get; set; }
    public long trophies { get; set; }

    /// <summary>Returns the player's balance: the gems for CASH, or else the coins.</summary>
    public long Of(SG_COST_TYPE currency) => currency == SG_COST_TYPE.CASH ? cash : coins;

    /// <summary>Adds an amount of gems for CASH, or else of coins. It can be negative.</summary>
    public void Add(SG_COST_TYPE currency, long amount)
    {
        if (currency == SG_COST_TYPE.CASH) cash += amount;
        else coins += amount;
    }

    /// <summary>Adds the amounts, or subtracts them. No balance falls below 0.</summary>
    public void Change(long coins, long cash, long trophies, bool isDeduction)
    {
        this.coins = Change(this.coins, coins);
        this.cash = Change(this.cash, cash);
        this.trophies = Change(this.trophies, trophies);

        long Change(long balance, long amount) => isDeduction ? Math.Max(0, balance - amount) : balance + amount;
    }
}

/// <summary>A card that a player owns.</summary>
public sealed record CardsSessionInfo
{
    public string card_id { get; set; } = "";

    /// <summary>The copies that upgrades have not used up.</summary>
    public int cards_count { get; set; }

    public int level { get; set; } = 1;
    public int used_count { get; set; }
}

/// <summary>A ball that a player owns.</summary>
public sealed record BallsSessionInfo
{
    public string ball_id { get; set; } = "";
    public int level { get; set; }
    public int balls_count { get; set; }
}

/// <summary>A deck that the player saved: the cards of its slots, joined by ",".</summary>
public sealed record SessionDeckInfo
{
    public string deck { get; set; } = "";
    public int deck_id { get; set; }
}

[SessionPart("getCardsInfo")]
public sealed record CardsInfo(List<CardsSessionInfo> cards);

[SessionPart("getBallsInfo")]
public sealed record BallsInfo(List<BallsSessionInfo> balls);

[SessionPart("getDecksInfo")]
public sealed record DecksInfo(List<SessionDeckInfo> deck);

/// <summary>
/// The boxes in the slots, at most four. If no slot was free for the last match's box, the list also contains that box until the player
/// opens it or leaves it behind.
/// </summary>
[SessionPart("getRewardBoxInfo")]
public sealed record SlotBoxesInfo(List<BoxesSessionInfo> regularBoxes);

/// <summary>The free boxes, which fill one after the other.</summary>
[SessionPart("specialBoxesInfo")]
public sealed record FreeBoxesInfo(List<BoxesSessionInfo> specialBoxes);
