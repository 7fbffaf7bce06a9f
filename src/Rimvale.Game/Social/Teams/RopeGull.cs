namespace Rimvale.Game;

/// <summary>Keeps the gull on a peg of the rope. When that leaves the sight, the gull flies to another one.</summary>
/// <param name="findPerch">Where a peg is; nothing when there is none of this number.</param>
/// <param name="isSeen">Whether a place on the rope is in sight, and so far from the edges.</param>
sealed class RopeGull(Func<int, Vector2?> findPerch, Func<float, float, bool> isSeen) : Component, IPlace
{
    /// <summary>The peg that is seldom in anybody's way, where there are any.</summary>
    public const int Favourite = 1;

    // Beside the edges are the rail and the end of the window.
    const float Margin = 240;
    const float FlySeconds = 0.7f;

    Gull _gull = null!;
    int _peg = Favourite;
    bool _isFlying;

    /// <summary>The bird itself, for who borrows it.</summary>
    public SceneObject Bird => _gull.Object;

    protected override void OnCreated()
    {
        _gull = this.Part("Bird").Object.Add(new Gull());
        _gull.Object.Scale = new(0.86f);
    }

    protected override void OnSwitchedOn() => _isFlying = false;

    protected override void OnLateFrame()
    {
        if (_isFlying) return;
        if (findPerch(_peg) is { } perch && isSeen(perch.X, Margin)) _gull.Object.Position = perch;
        else Leave();
    }

    void Leave()
    {
        var (goal, seen) = (Favourite, 0);
        for (var peg = 0; seen <= Favourite && findPerch(peg) is { } perch; peg++)
            if (isSeen(perch.X, Margin)) (goal, seen) = (peg, seen + 1);
        (_peg, _isFlying) = (goal, true);
        _gull.Fly(() => findPerch(_peg) ?? _gull.Object.Position, FlySeconds, () => _isFlying = false);
    }
}
