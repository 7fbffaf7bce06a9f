namespace Rimvale.Game;

/// <summary>A deck that the player saved: the cards of its slots, joined by ",".</summary>
public sealed record SessionDeckInfo
{
    public string deck { get; set; } = "";
    public int deck_id { get; set; }
}
