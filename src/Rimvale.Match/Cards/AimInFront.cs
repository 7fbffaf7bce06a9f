namespace Rimvale.Match;

/// <summary>
/// A component that draws the player's aim and balls in front of the objects that cards hang over the court, as long as it exists. Balls
/// near the hoop are excepted, or they would seem to fall in front of the rim.
/// </summary>
sealed class AimInFront : Component
{
    const float AtHoop = 1.4f;

    readonly List<SortingGroup> _groups = [];

    public required GameManager Game { get; init; }

    protected override void OnCreated()
    {
        foreach (var it in new[] { Game.lineDotter.Object, Game.powerBar.Object })
            _groups.Add(it.Add(new SortingGroup { SortingOrder = 1 }));
        OnFrame();
    }

    protected override void OnFrame()
    {
        var hoop = Game.worldSimulation.basketPost.GetHoopMiddlePosition();
        foreach (var ball in Game.worldSimulation.balls)
            SetOrder(ball.Object, ball.isThrown && Vector2.Distance(ball.Object.WorldPosition, hoop) < AtHoop ? 0 : 1);
    }

    protected override void OnDestroyed()
    {
        foreach (var group in _groups) group.IfAlive()?.Destroy();
        foreach (var ball in Game.worldSimulation.balls) SetOrder(ball.Object, 0);
    }

    /// <summary>
    /// Sets the order of each sprite individually. A sorting group would change how a ball's parts and the parts of the aim overlap.
    /// </summary>
    static void SetOrder(SceneObject it, int order)
    {
        foreach (var component in it.Components)
            if (component is Visual visual)
                visual.SortingOrder = order;
        foreach (var child in it.Children) SetOrder(child, order);
    }
}
