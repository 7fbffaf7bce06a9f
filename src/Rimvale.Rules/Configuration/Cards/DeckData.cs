namespace Rimvale.Rules;

/// <summary>A deck: six card slots. Some are open from the start, others open when the player reaches a certain room.</summary>
public sealed record DeckData
{
    static readonly string[] Slots = ["Slot1", "Slot2", "Slot3", "Slot4", "Slot5", "Slot6"];

    public string code { get; set; } = "";
    public List<SlotsDataInfo> slotsData { get; set; } = [];

    internal static List<DeckData> ReadTable(ConfigEntry entity) =>
    [
        .. entity.Rows("deskTable").Where(row => row.Defaulted("enable", false)).Select(row => new DeckData
        {
            code = row.Defaulted("Desk", ""),
            slotsData = [.. Slots.Select(slot => SlotsDataInfo.Read(row, slot))],
        }),
    ];
}

public sealed record SlotsDataInfo
{
    public string slot { get; set; } = "";
    public string roomID { get; set; } = "";

    /// <summary>The id of the card that the player has put into the slot.</summary>
    public string? cardId { get; set; }

    internal static SlotsDataInfo Read(ConfigEntry row, string slot) => new() { slot = slot, roomID = row.Defaulted(slot, "") };
}
