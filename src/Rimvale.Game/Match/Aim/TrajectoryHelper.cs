using System.Numerics;
using Rimvale.Engine;

namespace Rimvale.Game;

/// <summary>Turns drags into throws, and shows where they would go.</summary>
public sealed class TrajectoryHelper : Component
{
    public void Init(GameManager gameManager)
    {
    }

    public void UpdateWithDelta(float gameSeconds)
    {
    }

    public void HideTrajectory(bool ballThrown)
    {
    }

    /// <summary>How far a drag goes that throws with this velocity, in the world and on the screen.</summary>
    public Vector2 GetDragAmountForVelocity(Vector2 velocity, out Vector2 screenDrag) => screenDrag = default;

    public void SwitchToGreenTrajectoryColor(bool isGreen)
    {
    }
}
