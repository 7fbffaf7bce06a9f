namespace Rimvale.Match;

/// <summary>
/// The path of the player's last ball, which stays visible until the next one is thrown or the card ends. If a card diverts balls from the
/// path that the aim shows, the last flight tells the player how much to correct.
/// </summary>
sealed class LastFlight : Component
{
    const float Step = 0.35f;

    /// <summary>The maximum number of points, which is more than ordinary throws need. The rest of a longer path isn't shown.</summary>
    const int Room = 128;

    readonly Line _line = new() { Width = 9 * DesignSheet.UnitsPerPoint, Color = Color.White, Alpha = 0.6f, Points = new(Room) };
    RGBall? _ball;

    public void Follow(RGBall ball)
    {
        _ball = ball;
        _line.Points.Clear();
        _line.Points.Add(ball.Object.WorldPosition);
    }

    protected override void OnCreated()
    {
        Object.Depth = 0.5f;
        Object.Add(_line);
    }

    protected override void OnLateFrame()
    {
        if (_ball is null) return;
        if (_ball.IfAlive() is not { ballPhysicallyResolved: false } || _line.Points.Count == Room)
        {
            _ball = null;
            return;
        }
        var place = _ball.Object.WorldPosition;
        if (Vector2.DistanceSquared(place, _line.Points[^1]) >= Step * Step) _line.Points.Add(place);
    }
}
