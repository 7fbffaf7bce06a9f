namespace Rimvale.Rules;

/// <summary>A room: a court that players choose for a match, with its fee, its trophies and what it unlocks.</summary>
public sealed record WagerGateWayInfo
{
    public string ID { get; set; } = "";
    public string roomCatagoriCode { get; set; } = "";
    public string Name { get; set; } = "";
    public string courtNameForAnalytics { get; set; } = "";

    /// <summary>The position among the rooms that are enabled in the configuration, from 0.</summary>
    public int Index { get; set; }

    public List<Cost> Cost { get; set; } = [];
    public List<Reward> rewards { get; set; } = [];
    public string rewarBoxes { get; set; } = "";
    public string cardUnlocks { get; set; } = "";
    public string boxCycleID { get; set; } = "";
    public int gametimer { get; set; }
    public string courtID { get; set; } = "";

    /// <summary>The index of the room's reward table in each type of box, from 0.</summary>
    public int roomIndex { get; set; }

    public int maxTrophies { get; set; }

    // The ranges of coins and gems that one of the room's boxes can contain.
    public int coinsStartRange { get; set; }
    public int coinsEndRange { get; set; }
    public int gemsStargeRange { get; set; }
    public int gemsEndRange { get; set; }

    /// <summary>The code by which cards, balls and decks refer to the room.</summary>
    public string QualifiedCode => $"{roomCatagoriCode}-{ID}";

    public string NameForAnalytics => courtNameForAnalytics is "" ? Name : courtNameForAnalytics;

    /// <summary>Returns the first room that unlocks a card or ball, which is given by its qualified code.</summary>
    public static WagerGateWayInfo? GetStageItemInfo(IEnumerable<WagerGateWayInfo> rooms, string code) =>
        rooms.FirstOrDefault(room => room.cardUnlocks.Split(',').Contains(code));

    /// <summary>Returns the court that the player unlocks next, or null if they lack the trophies for it or have all courts.</summary>
    /// <param name="courts">All courts, in the order in which players unlock them.</param>
    /// <param name="rooms">The player's records: one for each court that they have unlocked.</param>
    public static WagerGateWayInfo? FindOpening(List<WagerGateWayInfo> courts, List<StageSessionInfo> rooms, long trophies) =>
        courts.ElementAtOrDefault(Math.Max(rooms.Count, 1)) is { } next
        && trophies >= next.Cost[0].UnlockTrophies
        && !rooms.Exists(room => room.room_id == next.ID)
            ? next
            : null;

    internal static WagerGateWayInfo Read(ConfigEntry room, int index, List<RewardBoxType> boxTypes)
    {
        var info = new WagerGateWayInfo
        {
            roomCatagoriCode = room.Required("categoryCode"),
            ID = room.Required("code"),
            Name = room.Required("roomName"),
            courtNameForAnalytics = room.Required("label"),
            Index = index,
            Cost = [new() { UnlockTrophies = room.Required<int>("unlocksTrophies"), Coins = room.Required<int>("entryCost") }],
            rewards =
            [
                new()
                {
                    WinTrophys = room.Required<long>("winTrophies"),
                    loseTrophys = room.Required<long>("looseTrophies"),
                    MaxTrophys = room.Required<long>("maxTrophies"),
                    Coins = room.Required<long>("winAmount"),
                },
            ],
            rewarBoxes = room.Required("boxes"),
            cardUnlocks = room.Required("cardUnlocks"),
            boxCycleID = room.Required("boxCycle"),
            gametimer = room.Required<int>("gametimer"),
            courtID = room.Optional("courtId", ""),
            roomIndex = room.Has("roomIndex") ? room.Lenient("roomIndex", 0) - 1 : 0,
            maxTrophies = room.Defaulted("maxTrophies", 0),
        };
        info.FindRewardRanges(room, boxTypes);
        return info;
    }

    /// <summary>Calculates the ranges of coins and gems that one of the room's boxes can contain.</summary>
    void FindRewardRanges(ConfigEntry room, List<RewardBoxType> boxTypes)
    {
        var boxes = rewarBoxes.Split(',').Select(Summary).OfType<Vd_RewardBoxInfo>().ToList();
        if (boxes is [])
            return;
        coinsStartRange = boxes.Min(box => Amount(box.coinsStartRange));
        coinsEndRange = boxes.Max(box => Amount(box.coinsEndRange));
        gemsStargeRange = boxes.Min(box => Amount(box.gemsStargeRange));
        gemsEndRange = boxes.Max(box => Amount(box.gemsEndRange));

        Vd_RewardBoxInfo? Summary(string box)
        {
            var code = room.ItemPart("boxes", box);
            return room.Converted("boxes", () => Vd_RewardBoxInfo.GetCourtRewardBoxInfoFromVD(boxTypes, code, roomIndex));
        }

        int Amount(string? text) => text is null ? 0 : room.Number<int>("boxes", text);
    }
}

/// <summary>The fee for a match in a room, and the trophies that unlock the room.</summary>
public sealed record Cost
{
    public int Coins { get; set; }
    public int UnlockTrophies { get; set; }
}

/// <summary>The coins and trophies that a match brings or costs.</summary>
public sealed record Reward
{
    public long Coins { get; set; }
    public long WinTrophys { get; set; }
    public long loseTrophys { get; set; }
    public long MaxTrophys { get; set; }
}
