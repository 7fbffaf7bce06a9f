namespace Rimvale.Shared;

/// <summary>The animals that look on at the courts, as their pictures call them.</summary>
public static class CourtAnimals
{
    static readonly Dictionary<string, string> Animals = new()
    {
        ["meadow"] = "hen", ["market"] = "cat", ["harbour"] = "gull", ["station"] = "marmot", ["mill"] = "duck", ["quarry"] = "mole",
        ["railway"] = "fox", ["castle"] = "raven", ["observatory"] = "owl", ["summit"] = "ibex",
    };

    /// <summary>The animal of a scenery. The cat is everywhere.</summary>
    public static string Of(string scenery) => Animals.GetValueOrDefault(scenery, "cat");
}
