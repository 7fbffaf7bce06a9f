namespace Rimvale.Match;

/// <summary>The card that makes all further balls of its owner wait on the same spot, where an anchor lies.</summary>
[CardKind(CARD_TYPE.SAME_SPOT)]
public sealed class AnchorFx : CardFx
{
    const float Unit = DesignSheet.UnitsPerPoint;

    /// <summary>The height of the anchor's ring above the floor, in points.</summary>
    const float RingHeight = 134;

    SceneObject _anchor = null!;
    SceneObject _crack = null!;
    SceneObject _crab = null!;
    Line _rope = null!;
    Line _ropeEdge = null!;
    Vector2 _spot;

    public override CardContextData CreateContextData()
    {
        var context = CardContextData.NewCardContextData();
        context.pos = Card.Side.Balls.Latest?.areaPos ?? default;
        return context;
    }

    protected override void Build()
    {
        var rope = Object.Add("Rope");
        rope.Depth = 0.3f;
        _ropeEdge = rope.Add(new Line { Width = 16 * Unit, Color = Side.ApplyLook(Palette.Ink), Points = [default, default] });
        var core = rope.Add("Core");
        core.Depth = -0.01f;
        _rope = core.Add(new Line { Width = 7 * Unit, Color = Side.ApplyLook(Color.FromHex("#E8C48A")), Points = [default, default] });
        _anchor = Draw("effects/anchor", 0, 0).Object;
        _crack = Draw("effects/anchor-crack", 0, 0).Object;
        _crack.Depth = 0.1f;
        _crack.IsOn = false;
        _crab = Draw("effects/crab", 0, 0).Object;
        _crab.Depth = -0.1f;
        _crab.Scale = Vector2.Zero;
    }

    protected override void Begin(CardContextData? context)
    {
        Side.Balls.KeepsSpot = true;
        Drop(OnCourt(context!.pos));
    }

    void Drop(Vector2 spot)
    {
        _spot = spot;
        _anchor.StopTweens();
        _crab.StopTweens();
        _crab.Scale = Vector2.Zero;
        _crack.IsOn = false;
        var floor = CourtPack.GroundY;
        _crack.Position = new(_spot.X, floor - 6 * Unit);
        _crab.Position = new(_spot.X + 74 * Unit, floor + 54 * Unit);
        _anchor.Position = _spot;
        _anchor.TweenPosition(new(_spot.X, floor + RingHeight * Unit), FromMatchSeconds(0.35f)).Ease(Easing.InQuad).Then(() =>
        {
            _crack.IsOn = true;
            _crab.TweenScale(0.9f, FromMatchSeconds(0.3f)).Ease(Easing.OutBack);
            Play(EffectSounds.Thud);
        });
    }

    public override void UpdateWithDelta(float gameSeconds)
    {
        // Other cards can move the spot, because they need the space or want the balls in another zone.
        if (FindNextSpot() is { } spot && Vector2.Distance(spot, _spot) > RGBall.Radius) Drop(spot);
        (_rope.Points[0], _rope.Points[1]) = (_ropeEdge.Points[0], _ropeEdge.Points[1]) = (_spot, _anchor.Position);
    }

    public override void BallThrown(RGBall ball)
    {
        if (!ActsOn(ball)) return;
        _anchor.PunchRotation(7, FromMatchSeconds(0.5f), swings: 2);
        _crab.PunchRotation(16, FromMatchSeconds(0.5f), swings: 2);
    }

    public override void BasketScored(RGBall ball, BallThrowResult result)
    {
        if (ActsOn(ball)) _crab.PunchPosition(new(0, 0.35f), FromMatchSeconds(0.5f), swings: 2);
    }

    public override void BasketNotScored(RGBall ball, BallThrowResult result)
    {
        if (ActsOn(ball)) _crab.PunchScale(new(-0.5f), FromMatchSeconds(0.8f), swings: 1);
    }

    protected override float End()
    {
        Side.Balls.KeepsSpot = false;
        _crack.IsOn = _rope.Object.IsOn = false;
        _ropeEdge.IsOn = false;
        _crab.TweenScale(0, FromMatchSeconds(0.2f));
        Leave(_anchor, new(0, 9));
        Play(EffectSounds.Chain);
        return 0.6f;
    }

    /// <summary>Returns where the next ball will wait, or waits already. A remote player's spot is known once the ball is there.</summary>
    Vector2? FindNextSpot() =>
        Side.Balls.Scheduled is { } next && next.IsStillScheduled() ? OnCourt(next.areaPos)
        : WaitingBall is { } ball ? OnCourt(ball.Object.WorldPosition)
        : null;
}
