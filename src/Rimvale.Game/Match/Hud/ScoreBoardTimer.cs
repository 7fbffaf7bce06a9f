using Rimvale.Engine;

namespace Rimvale.Game;

/// <summary>The clock of the scoreboard.</summary>
public sealed class ScoreBoardTimer : Component
{
    public void PlayKillTheClockAnimation()
    {
    }
}
