namespace Rimvale.Shared;

/// <summary>The animals that watch the matches, one for each court.</summary>
public static class CourtAnimals
{
    static readonly Dictionary<string, string> Animals = new()
    {
        ["meadow"] = "hen", ["market"] = "cat", ["harbour"] = "gull", ["station"] = "marmot", ["mill"] = "duck", ["quarry"] = "mole",
        ["railway"] = "fox", ["castle"] = "raven", ["observatory"] = "owl", ["summit"] = "ibex",
    };

    /// <summary>
    /// Returns the name of a picture that shows only the animal of a scenery, so that it can be placed anywhere. The cat stands in
    /// for sceneries without an animal of their own.
    /// </summary>
    /// <param name="scenery">The scenery's name or folder.</param>
    public static string GuestOf(string scenery) =>
        $"results/guest-{Animals.GetValueOrDefault(scenery[(scenery.LastIndexOf('/') + 1)..], "cat")}";
}
