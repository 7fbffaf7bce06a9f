namespace Rimvale.Engine;

/// <summary>
/// The units that the interface is measured in: the view is 2365 of them wide, and (0, 0) is its middle. Art and
/// styles count in points, of which the same view has 1920; this is the one place that knows both.
/// </summary>
public static class ScreenUnits
{
    public const float PerPoint = 2365f / 1920;

    public static Vector2 Size => View.Size * PerPoint;

    public static Vector2 FromView(Vector2 point) => (point - View.Size / 2) * PerPoint;
}
