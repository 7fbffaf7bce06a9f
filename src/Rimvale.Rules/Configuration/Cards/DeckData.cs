namespace Rimvale.Rules;

/// <summary>A deck: six card slots, each opened by reaching a room.</summary>
public sealed record DeckData
{
    static readonly string[] Slots = ["Slot1", "Slot2", "Slot3", "Slot4", "Slot5", "Slot6"];

    public string code { get; set; } = "";
    public List<SlotsDataInfo> slotsData { get; set; } = [];

    internal static List<DeckData> ReadTable(ConfigEntry entity, List<WagerGateWayInfo> rooms) =>
    [
        .. entity.Rows("deskTable").Where(row => row.Defaulted("enable", false)).Select(row => new DeckData
        {
            code = row.Defaulted("Desk", ""),
            slotsData = [.. Slots.Select(slot => SlotsDataInfo.Read(row, slot, rooms))],
        }),
    ];
}

public sealed record SlotsDataInfo
{
    public string slot { get; set; } = "";
    public string roomID { get; set; } = "";
    public string? roomName { get; set; }

    /// <summary>The card that the player put in.</summary>
    public string? cardId { get; set; }

    internal static SlotsDataInfo Read(ConfigEntry row, string slot, List<WagerGateWayInfo> rooms)
    {
        var room = row.Defaulted(slot, "");
        return new() { slot = slot, roomID = room, roomName = rooms.Find(candidate => candidate.QualifiedCode == room)?.courtName };
    }
}
