namespace Rimvale.Game;

/// <summary>The steps of the win streak.</summary>
public sealed class WinStreakManager(List<WinStreaksList> steps)
{
    public List<WinStreaksList> Steps { get; } = steps;
}
