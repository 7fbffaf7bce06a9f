namespace Rimvale.Match;

/// <summary>The card that hooks a second hoop onto the opponent's one. A ball that falls through it costs points.</summary>
[CardKind(CARD_TYPE.TWO_BASKETS)]
public sealed class TwoBasketsFx : CardFx
{
    /// <summary>The width of the second hoop's opening, in world units.</summary>
    const float Width = 1.493f;

    static readonly TextStyle Number = TextStyles.Heading with { Size = 60, Fill = Palette.Berry };

    readonly List<RGBall> _taken = [];
    readonly Swing _tremble = new(stiffness: 300, damping: 7);
    SceneObject _secondRim = null!;
    SceneObject _tail = null!;
    SceneObject _hologram = null!;
    SceneObject _secondRimText = null!;
    float _time;

    int SecondBasketScoreSubtract => (int)MathF.Abs(Value);

    /// <summary>Keeps balls away from the second hoop, because a ball that waits inside it couldn't be thrown.</summary>
    public override void AddExclusionZones(List<ExclusionZone> zones)
    {
        var edge = Game.worldSimulation.basketPost.GetInvariantHoopEdgePosition();
        zones.Add(new(edge - new Vector2(0.5f, 1.6f), edge + new Vector2(Width + 2 * RGBall.Radius, 1.4f)));
    }

    protected override void Build()
    {
        _secondRim = Object.Add("SecondRim");
        _hologram = AddPart(_secondRim, "effects/wrong-hoop-light", 65, 0, depth: 0.05f);
        _tail = AddPart(_secondRim, "effects/wrong-hoop-tail", 73, 104);
        AddPart(_secondRim, "effects/wrong-hoop-back", 1, 0, depth: -0.01f);
        AddPart(_secondRim, "effects/wrong-hoop-front", 1, 0, depth: BasketPost.FrontDepth - 0.01f);
        var edge = _secondRim.Add("RightEdge");
        edge.Position = new(Width, 0);
        edge.Add(new CircleCollider { Radius = 0.05f, Tag = BasketPost.RimTag }).ContactBegan += contact =>
        {
            if (!contact.Other.IsTrigger) _tremble.Push(30 * MathF.Min(contact.Speed, 8));
        };

        _secondRimText = _secondRim.Add("Text");
        _secondRimText.Depth = -0.5f;
        _secondRimText.Add(new Label { Text = $"−{SecondBasketScoreSubtract * Game.rules.displayScoreMultiplier}", Style = Number });
        _secondRim.IsOn = false;
        Listen(Game.physicsManager.Stepped, CheckBalls);
    }

    protected override void Begin(CardContextData? context)
    {
        _secondRim.IsOn = true;
        _secondRim.Scale = new(0.05f, 1);
        _secondRim.TweenScale(Vector2.One, FromMatchSeconds(0.5f)).Ease(Easing.OutBounce);
        PopUpText(0.4f);
        Play(HoopSounds.Giggle);
    }

    protected override float End()
    {
        _secondRimText.IsOn = _hologram.IsOn = false;
        _secondRim.TweenScale(new Vector2(0.05f, 1), FromMatchSeconds(0.25f)).Ease(Easing.InQuad).Then(() => _secondRim.IsOn = false);
        Play(HoopSounds.Clack);
        return 0.4f;
    }

    protected override void OnLateFrame()
    {
        _time += Clock.Delta;
        _secondRim.WorldPosition = Post.GetHoopGroupEdgePointPosition();
        _secondRim.Rotation = _tremble.Advance(Clock.Delta);
        _tail.Rotation = 14 * MathF.Sin(5 * _time);
        _secondRimText.Position = new Vector2(71, 52 + 7 * MathF.Sin(2.4f * _time)) * DesignSheet.UnitsPerPoint;
        _hologram.Get<Sprite>().Alpha = 0.8f + 0.2f * MathF.Sin(2.4f * _time);
    }

    /// <summary>Returns whether a ball fell through the second hoop between two points, both relative to that hoop.</summary>
    public static bool DidBallGoThrough(Vector2 previous, Vector2 current) =>
        current.X is > 0 and < Width && previous.Y >= 0 && current.Y <= 0;

    void CheckBalls()
    {
        if (!IsFxActive) return;
        foreach (var ball in Side.Court.balls)
        {
            if (!ball.isThrown || _taken.Contains(ball)) continue;
            var place = ball.Object.WorldPosition;
            if (!DidBallGoThrough(_secondRim.ToLocal(place - ball.rigidBody.Velocity * PhysicsManager.StepTime), _secondRim.ToLocal(place)))
                continue;
            _taken.Add(ball);
            Take(ball);
            // Take may have changed the list of balls, so end the loop here.
            return;
        }
    }

    void Take(RGBall ball)
    {
        Play(HoopSounds.Gulp);
        _tremble.Push(120);
        // The number flies to the score, and a new one pops up.
        PopUpText(0.5f);
        ball.SendIntermediaryBallEvent(-SecondBasketScoreSubtract, 0);
    }

    void PopUpText(float after)
    {
        _secondRimText.StopTweens();
        _secondRimText.Scale = Vector2.Zero;
        // Don't mirror the number on the opponent's court.
        _secondRimText.TweenScale(new Vector2(Side.Direction, 1), FromMatchSeconds(0.25f))
            .Delay(FromMatchSeconds(after)).Ease(Easing.OutBack);
    }
}
