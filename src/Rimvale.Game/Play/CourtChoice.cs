namespace Rimvale.Game;

/// <summary>What somebody chooses a court for, if not for a match that begins at once.</summary>
/// <param name="courts">How many of the first courts there are to choose from.</param>
/// <param name="verb">What the button says.</param>
/// <param name="choose">Takes the court, or answers that there is no connection.</param>
public sealed class CourtChoice(Func<int> courts, string verb, Func<WagerGateWayInfo, bool> choose)
{
    public int Courts => courts();

    public string Verb => verb;

    public bool Choose(WagerGateWayInfo court) => choose(court);
}
