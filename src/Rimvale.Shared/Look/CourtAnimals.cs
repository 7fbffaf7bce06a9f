namespace Rimvale.Shared;

/// <summary>The animals that look on at the courts, as their pictures call them.</summary>
public static class CourtAnimals
{
    static readonly Dictionary<string, string> Animals = new()
    {
        ["meadow"] = "hen", ["market"] = "cat", ["harbour"] = "gull", ["station"] = "marmot", ["mill"] = "duck", ["quarry"] = "mole",
        ["railway"] = "fox", ["castle"] = "raven", ["observatory"] = "owl", ["summit"] = "ibex",
    };

    /// <summary>The picture of a scenery's animal that has come along to sit somewhere. The cat is everywhere.</summary>
    /// <param name="scenery">Its name, or its folder.</param>
    public static string GuestOf(string scenery) =>
        $"results/guest-{Animals.GetValueOrDefault(scenery[(scenery.LastIndexOf('/') + 1)..], "cat")}";
}
