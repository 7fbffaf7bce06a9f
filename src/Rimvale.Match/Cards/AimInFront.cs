namespace Rimvale.Match;

/// <summary>
/// Shows the player's aim and balls before what cards hang over the court, as long as the component lives. Near the hoop balls go behind that
/// again, or they would fall before the rim.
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

    /// <summary>A ball's parts keep their places among the parts of the aim, so they can't be a group.</summary>
    static void SetOrder(SceneObject it, int order)
    {
        foreach (var component in it.Components)
            if (component is Visual visual)
                visual.SortingOrder = order;
        foreach (var child in it.Children) SetOrder(child, order);
    }
}
