namespace Rimvale.Rules;

/// <summary>A hint that is shown while the player waits for an opponent, either in one room or in all of them.</summary>
public sealed record HintsModel
{
    public string unLockRoom { get; set; } = "";
    public float hintTimer { get; set; }
    public string hintText { get; set; } = "";

    internal static HintsModel Read(ConfigEntry row) => new()
    {
        unLockRoom = row.Required("UnlockRoom"),
        hintTimer = row.Required<float>("Timer"),
        hintText = row.Required("HintText"),
    };
}

/// <summary>A survey, and when to offer it.</summary>
public sealed record SurveyDetails
{
    public int day { get; set; }
    public int minMatchesToBePlayed { get; set; }
    public string link { get; set; } = "";

    /// <summary>Returns the surveys of an entity, or null if it has no list of them.</summary>
    internal static List<SurveyDetails>? ReadTable(ConfigEntry entity) =>
        entity.HasList("surveytriggerinfo") ? [.. entity.Rows("surveytriggerinfo").Select(Read)] : null;

    static SurveyDetails Read(ConfigEntry row) => new()
    {
        day = row.Defaulted("Days", 0),
        link = row.Defaulted("SurveyLink", ""),
        minMatchesToBePlayed = row.Defaulted("Games", 0),
    };
}
