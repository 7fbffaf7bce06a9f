namespace Rimvale.Match;

/// <summary>The card that shows the opponent less of the ball's path while aiming. Steam from an owl's soup hides the rest.</summary>
[CardKind(CARD_TYPE.SLOW_AIM)]
public sealed class SlowAimFx : CardFx
{
    static readonly Vector2 Soup = DesignSheet.At(1104, 730);

    SceneObject _owl = null!;
    Particles _steam = null!;
    Particles _fog = null!;
    float _untilSlurp = 1.5f;

    public override float AimLength => Value;

    protected override void Build()
    {
        _owl = Draw("effects/foggy-owl", 1100, 834).Object;
        // On the fence, behind the hoop and the balls.
        _owl.Depth = 4;
        _steam = AddSteam("Steam", Soup, 3.9f, rate: 5, size: (0.3f, 0.8f), life: 2.6f);
        _fog = AddSteam("Fog", Vector2.Zero, -0.9f, rate: 0, size: (0.9f, 1.6f), life: 1.1f);
    }

    protected override void Begin(CardContextData? context)
    {
        Arrive(_owl, new(0, -1.6f));
        Play(EffectSounds.Soup);
    }

    protected override float End()
    {
        Play(EffectSounds.Ping);
        _steam.Stop();
        _fog.Stop();
        _fog.Clear();
        After(FromMatchSeconds(0.5f), () => Leave(_owl, new(0, -1.8f)));
        return 1.2f;
    }

    public override void UpdateWithDelta(float gameSeconds)
    {
        // The fog is at the end of the visible path.
        var isAiming = Side.IsOwn && Game.trajectoryHelper.isTrajectoryActive && Game.lineDotter.numVisibleDots > 1;
        _fog.Rate = isAiming ? 13 : 0;
        if (isAiming) _fog.Object.Position = Game.lineDotter.LastDot + new Vector2(-0.25f, 0.2f);
        _untilSlurp -= gameSeconds;
        if (_untilSlurp > 0) return;
        _untilSlurp = 4.5f;
        _owl.PunchRotation(-5, FromMatchSeconds(0.6f), swings: 1);
        Play(EffectSounds.Soup, 0.7f);
    }

    public override void BasketScored(RGBall ball, BallThrowResult result)
    {
        if (!ActsOn(ball)) return;
        // The crowd's cheer blows the steam away for a while.
        _steam.Clear();
        _fog.Clear();
        _owl.PunchPosition(new(0, 0.25f), FromMatchSeconds(0.4f), swings: 1);
        Play(EffectSounds.Blow);
    }

    Particles AddSteam(string name, Vector2 place, float depth, float rate, RandomRange size, float life)
    {
        var it = Object.Add(name);
        (it.Position, it.Depth) = (place, depth);
        return it.Add(new Particles
        {
            Pictures = [Shown("effects/puff")], Loops = true, Rate = rate, EmitterSize = new(0.4f, 0.15f), Direction = (80, 100),
            Speed = (0.5f, 1.1f), Life = life, Size = size,
            Sizes = PuffSizes, Spin = (-20, 20),
        });
    }
}
