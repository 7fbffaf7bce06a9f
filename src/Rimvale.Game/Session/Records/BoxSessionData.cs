namespace Rimvale.Game;

/// <summary>The reward boxes that the player holds.</summary>
public sealed record BoxSessionData
{
    /// <summary>The boxes won in matches, in up to four slots.</summary>
    public List<BoxesSessionInfo> regular { get; set; } = [];

    /// <summary>The free boxes that get ready one after the other.</summary>
    public List<BoxesSessionInfo> special { get; set; } = [];
}

/// <summary>One box, with what is in it.</summary>
public sealed record BoxesSessionInfo
{
    /// <summary>The court that gave the box.</summary>
    public string entity_id { get; set; } = "";

    /// <summary>When its countdown began, in seconds of the server's time; empty while the box is locked.</summary>
    public string start_time { get; set; } = "";

    public string slot_number { get; set; } = "";
    public int coins { get; set; }
    public int gems { get; set; }

    /// <summary>The cards, each a code and a count joined by "-", joined by ",".</summary>
    public string cards { get; set; } = "";

    public string balls { get; set; } = "";
    public string box_type { get; set; } = "";

    /// <summary>The length of the countdown in seconds.</summary>
    public string unlock_duration { get; set; } = "";
}
