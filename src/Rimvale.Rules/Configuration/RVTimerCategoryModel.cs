namespace Rimvale.Rules;

/// <summary>A named period that others refer to by its qualified code, in epoch seconds.</summary>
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
