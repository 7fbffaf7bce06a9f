/*
 * Answers each question about the hoop's place with the zero vector, wherever the post stands, and
 * switching its mode has no effect.
 */
using System.Numerics;
using Rimvale.Engine;

namespace Rimvale.Game;

/// <summary>A hoop with its backboard.</summary>
public sealed class BasketPost : Component
{
    public Vector2 GetHoopMiddlePosition() => default;

    public Vector2 GetHoopGroupPosition() => default;

    public Vector2 GetHoopGroupEdgePointPosition() => default;

    public Vector2 GetCenterMiddleSquarePosition() => default;

    public void SwitchToRubberMode()
    {
    }

    public void SwitchToRegularMode()
    {
    }
}
