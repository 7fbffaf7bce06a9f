namespace Rimvale.Game;

/// <summary>A curve between two places, bent towards two others.</summary>
public readonly record struct Route(Vector2 From, Vector2 Towards, Vector2 Approach, Vector2 To)
{
    /// <summary>A place on the way, from 0 at its begin to 1 at its end.</summary>
    public Vector2 At(float part)
    {
        var left = 1 - part;
        return left * left * left * From + 3 * left * left * part * Towards + 3 * left * part * part * Approach + part * part * part * To;
    }
}

/// <summary>Takes its object once along a route through the world, such as a coin to where coins are counted.</summary>
public sealed class PathFollower(Route route, Action arrived) : Component
{
    /// <summary>How much of the way is done in a second.</summary>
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
