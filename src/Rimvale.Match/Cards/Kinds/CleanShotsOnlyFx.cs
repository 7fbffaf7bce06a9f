namespace Rimvale.Match;

/// <summary>
/// The card that makes the opponent's balls count only if they touch nothing but the net. A white glove watches over a white hoop.
/// </summary>
[CardKind(CARD_TYPE.CLEAN_SHOTS_ONLY)]
public sealed class CleanShotsOnlyFx : CardFx
{
    readonly List<SceneObject> _smudges = [];
    SceneObject _glove = null!;
    RGBall? _lastDirty;

    public override bool GoesWithBall => true;

    public override bool MayScore(RGBall ball) => !ball.didTouchPost;

    protected override void Build()
    {
        // Beside the board, where the opponent's speech bubble doesn't cover the finger.
        _glove = Draw("effects/white-glove", 222, 304).Object;
        SitOnArm(_glove, 176);
        _glove.Depth = 0.6f;
        _glove.Scale = new(0.95f);
    }

    protected override void Begin(CardContextData? context)
    {
        Post.hoopGroup.PutOn(this, Shown("effects/white-rim-back"), Shown("effects/white-rim-front"));
        Arrive(_glove, new(0, -2.5f));
        // The glove polishes the hoop.
        _glove.PunchRotation(14, FromMatchSeconds(0.9f), swings: 4);
        Play(EffectSounds.Polish);
    }

    public override void UpdateWithDelta(float gameSeconds)
    {
        foreach (var ball in Side.Court.balls)
        {
            if (ball == _lastDirty || !ball.didTouchRim || ball.ballPhysicallyResolved) continue;
            _lastDirty = ball;
            var smudge = DrawOn(Post.hoopGroup.hoopsVisual, "effects/smudge", 434 - 70 * (_smudges.Count % 2), 412);
            smudge.Object.Depth = BasketPost.FrontDepth - 0.1f;
            _smudges.Add(smudge.Object);
            _glove.StopTweens();
            _glove.Rotation = 0;
            _glove.PunchRotation(18, FromMatchSeconds(0.9f), swings: 3);
            Play(EffectSounds.TutTut);
        }
    }

    public override void BasketScored(RGBall ball, BallThrowResult result)
    {
        if (ActsOn(ball)) Play(EffectSounds.Ping);
    }

    protected override float End()
    {
        Post.hoopGroup.TakeOff(this);
        foreach (var smudge in _smudges) smudge.Destroy();
        Leave(_glove, new(0, -2.5f));
        return 0.5f;
    }
}
