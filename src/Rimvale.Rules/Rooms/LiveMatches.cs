namespace Rimvale.Rules;

/// <summary>Whether players meet each other. Until a match can be played live, all opponents are simulated.</summary>
public static class LiveMatches
{
    public static bool AreOn => false;
}
