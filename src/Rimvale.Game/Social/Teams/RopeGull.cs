namespace Rimvale.Game;

/// <summary>
/// The component that keeps the gull on a peg of the rope. When scrolling moves that peg under the tabs or the search field, the gull flies
/// to another one.
/// </summary>
/// <param name="findPerch">Returns the position of the peg with this number, or null if there is none.</param>
/// <param name="stand">Returns how far a position on the rope currently is from the page's left edge.</param>
sealed class RopeGull(Func<int, Vector2?> findPerch, Func<float, float> stand) : Component, IUIParent
{
    // In points. If the gull's peg is further than Room from Middle, the gull flies to the peg nearest to Middle. Middle is between the
    // tabs and the search field. Room is more than half the distance between the pegs of a pennant, so a peg is usually close enough.
    const float Middle = 1040;
    const float Room = 158;

    const float FlySeconds = 0.7f;

    Gull _gull = null!;
    // Begin with the perch that exists before there are any teams. Otherwise the gull would fly there when the menu opens. Players would
    // hear it, although the page is hidden.
    int _peg;
    bool _isFlying;

    /// <summary>The gull. <see cref="CreateTeam"/> hides it while that panel shows a gull of its own.</summary>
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
        // If no other peg is closer to the middle, the gull stays where it is.
        if (goal == _peg)
        {
            if (findPerch(_peg) is { } same) _gull.Object.Position = same;
            return;
        }
        (_peg, _isFlying) = (goal, true);
        _gull.Fly(() => findPerch(_peg) ?? _gull.Object.Position, FlySeconds, () => _isFlying = false);
    }
}
