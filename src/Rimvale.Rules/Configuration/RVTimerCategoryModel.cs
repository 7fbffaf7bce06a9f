namespace Rimvale.Rules;

/// <summary>A named period, in seconds since 1970. Other entities refer to it by its qualified code.</summary>
public sealed record RVTimerCategoryModel
{
    public string code { get; set; } = "";
    public long starttime { get; set; }
    public long endtime { get; set; }

    internal static RVTimerCategoryModel Read(ConfigEntry timer) => new()
    {
        code = $"{VDConstants.TIMER}-{timer.Defaulted("code", "")}",
        starttime = timer.Defaulted("starttime", 0L),
        endtime = timer.Defaulted("endtime", 0L),
    };
}
