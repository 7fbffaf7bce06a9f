namespace Rimvale.Game;

/// <summary>The choice of a court for another purpose than a match that starts at once, such as a challenge to a friend.</summary>
/// <param name="courts">Returns how many courts are offered at most, counted from the first one.</param>
/// <param name="verb">The key of the button's text.</param>
/// <param name="choose">Called with the chosen court. Returns false if there is no connection.</param>
public sealed class CourtChoice(Func<int> courts, string verb, Func<WagerGateWayInfo, bool> choose)
{
    public int Courts => courts();

    public string Verb => verb;

    public bool Choose(WagerGateWayInfo court) => choose(court);
}
