using Rimvale.Engine;

namespace Rimvale.Game;

/// <summary>The one place where the match hears of touches.</summary>
public sealed class RGTouchInput : Component
{
    public void CancelCurrentTouches()
    {
    }
}
