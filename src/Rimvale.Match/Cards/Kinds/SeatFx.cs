namespace Rimvale.Match;

/// <summary>A card that makes all balls of a side appear in one zone, on a seat that rises from the floor.</summary>
public abstract class SeatFx : CardFx
{
    const float Unit = DesignSheet.UnitsPerPoint;

    readonly List<(Sprite Leg, SceneObject Foot, float Top)> _legs = [];
    ScheduledBall? _awaited;
    Vector2? _goal;

    public sealed override int? BallZone => (int)Value is >= 1 and <= 3 and var zone ? zone : null;

    /// <summary>The seat and its legs. Its position is the ball's spot.</summary>
    protected SceneObject Seat { get; private set; } = null!;

    /// <summary>The sound of the rising seat.</summary>
    protected abstract ClipVariations RiseSound { get; }

    /// <summary>Adds a leg that always reaches from the seat to the floor.</summary>
    protected void AddLeg(string leg, string foot, float x, float top)
    {
        var shaft = AddPart(Seat, leg, x, top, depth: 0.05f).Get<Sprite>();
        shaft.Pivot = new(0.5f, 1);
        _legs.Add((shaft, AddPart(Seat, foot, x, top), -top * Unit));
    }

    protected override void Build()
    {
        Seat = Object.Add("Seat");
        // Behind the ball, and in front of the crowd.
        Seat.Depth = 2;
        Seat.IsOn = false;
    }

    protected override void Begin(CardContextData? context)
    {
        if (WaitingBall is { } ball) BallGenerated(ball);
    }

    /// <summary>
    /// Moves the seat quickly below a ball that has appeared in the card's zone, unless the seat is already there or on its way.
    /// </summary>
    public override void BallGenerated(RGBall ball)
    {
        if (!ActsOn(ball) || ball.baseScore != BallZone
            || (_goal is { } goal && Vector2.Distance(goal, OnCourt(ball.Object.WorldPosition)) < 0.1f))
            return;
        RiseTo(OnCourt(ball.Object.WorldPosition), FromMatchSeconds(0.4f));
    }

    public override void UpdateWithDelta(float gameSeconds)
    {
        if (Side.Balls.Scheduled is not { } next || next == _awaited || !next.IsStillScheduled() || next.pointArea != BallZone) return;
        _awaited = next;
        RiseTo(OnCourt(next.areaPos), MathF.Max(0.2f, FromMatchSeconds(next.secondsToMake)));
    }

    protected override float End()
    {
        Seat.StopTweens();
        // First the legs fold, then the seat itself.
        Seat.Sequence()
            .Add(Seat.TweenPosition(Folded(Seat.Position.X), FromMatchSeconds(0.3f)).Ease(Easing.InQuad))
            .Call(() => Play(EffectSounds.Knock))
            .Add(Seat.TweenScale(new Vector2(1, 0), FromMatchSeconds(0.15f)).Ease(Easing.InQuad));
        return 0.6f;
    }

    protected override void OnLateFrame()
    {
        foreach (var (leg, foot, top) in _legs)
        {
            var length = MathF.Max(0.1f, Seat.Position.Y + top - CourtPack.GroundY);
            leg.Size = new(leg.NaturalSize.X, length);
            foot.Position = foot.Position with { Y = top - length };
        }
    }

    /// <summary>Makes the seat rise to a ball's spot. If it is already up, it moves there.</summary>
    void RiseTo(Vector2 place, float seconds)
    {
        Seat.StopTweens();
        _goal = place;
        if (!Seat.IsOn)
        {
            Seat.IsOn = true;
            Seat.Position = Folded(place.X);
        }
        Seat.TweenPosition(place, seconds).Ease(Easing.OutBack);
        Play(RiseSound, 0.8f);
    }

    static Vector2 Folded(float x) => new(x, CourtPack.GroundY + 1.2f);
}
