namespace Rimvale.Game;

/// <summary>The reward boxes that the player holds.</summary>
public sealed record BoxSessionData
{
    /// <summary>The boxes won in matches, in up to four slots.</summary>
    public List<BoxesSessionInfo> regular { get; set; } = [];

    /// <summary>The free boxes, which become ready one after the other.</summary>
    public List<BoxesSessionInfo> special { get; set; } = [];
}
