namespace Rimvale.Game;

/// <summary>What the player did on a court. There is a record for each court that they have reached.</summary>
public sealed record StageSessionInfo
{
    public string room_id { get; set; } = "";
    public long trophies_won { get; set; }
    public long trophies_lost { get; set; }
    public long games_won { get; set; }
    public long games_lost { get; set; }
}
