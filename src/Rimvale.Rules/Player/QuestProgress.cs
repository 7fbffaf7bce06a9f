namespace Rimvale.Rules;

/// <summary>How far the player is with a quest.</summary>
public record QuestProgress
{
    public string quest_id { get; set; } = "";
    public long progress { get; set; }
    public long goal { get; set; }
    public long end_time { get; set; }
    public bool claim_status { get; set; }
    public string reward_id { get; set; } = "";
    public string court_id { get; set; } = "";
}
