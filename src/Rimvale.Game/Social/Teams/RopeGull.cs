namespace Rimvale.Game;

/// <summary>Keeps the gull on a peg of the rope. When that is drawn away below the tabs or the search, the gull flies to another one.</summary>
/// <param name="findPerch">Where a peg is; nothing when there is none of this number.</param>
/// <param name="stand">How far from the page's left end a place on the rope is now.</param>
sealed class RopeGull(Func<int, Vector2?> findPerch, Func<float, float> stand) : Component, IUIParent
{
    // Points: the middle between tabs and search, and how far from it the gull has room. More than half the way between two pegs, so that one is always there.
    const float Middle = 1040;
    const float Room = 158;
    const float FlySeconds = 0.7f;

    Gull _gull = null!;
    int _peg = 1;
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
        if (findPerch(_peg) is { } perch && FromMiddle(perch) < Room) _gull.Object.Position = perch;
        else Leave();
    }

    float FromMiddle(Vector2 perch) => Math.Abs(stand(perch.X) - Middle);

    void Leave()
    {
        var (goal, least) = (_peg, float.PositiveInfinity);
        for (var peg = 0; findPerch(peg) is { } perch; peg++)
            if (FromMiddle(perch) < least)
                (goal, least) = (peg, FromMiddle(perch));
        // There may be no better one.
        if (goal == _peg)
        {
            if (findPerch(_peg) is { } same) _gull.Object.Position = same;
            return;
        }
        (_peg, _isFlying) = (goal, true);
        _gull.Fly(() => findPerch(_peg) ?? _gull.Object.Position, FlySeconds, () => _isFlying = false);
    }
}
