using Rimvale.Engine;

namespace Rimvale.Game;

/// <summary>
/// The countdown before a round. It runs out by itself, and then waits until its owner lets the closing text fade: the other side may
/// not be ready yet.
/// </summary>
public sealed class GameStartTimer : Component
{
    public void StartTimer(Action? firstStageFinished, Action? finalStageFinished)
    {
    }

    public void AllowTimerToFade()
    {
    }
}
