namespace Rimvale.Game;

/// <summary>A cubic Bézier curve: its start, its two control points and its end.</summary>
public readonly record struct Route(Vector2 From, Vector2 Towards, Vector2 Approach, Vector2 To)
{
    /// <summary>Returns a point of the curve.</summary>
    /// <param name="part">From 0 at the start to 1 at the end.</param>
    public Vector2 At(float part)
    {
        var left = 1 - part;
        return left * left * left * From + 3 * left * left * part * Towards + 3 * left * part * part * Approach + part * part * part * To;
    }
}

/// <summary>The movement of an object along a route in world coordinates, such as that of a coin to its counter.</summary>
public sealed class PathFollower(Route route, Action arrived) : Component
{
    /// <summary>The fraction of the route that is covered in a second.</summary>
    public float speedModifier { get; init; } = 1.5f;

    float _part;

    protected override void OnFrame()
    {
        _part = Math.Min(1, _part + Clock.Delta * speedModifier);
        Object.WorldPosition = route.At(_part);
        if (_part < 1) return;
        Object.IsOn = false;
        arrived();
    }
}
