/*
 * Lets a ball count only when its didTouchWood flag is set, and shows that rule on the board and
 * on the balls. Build creates the pictures, Begin brings them in and End takes them away. In
 * between, UpdateWithDelta recolours the balls through Mark and lights up the target when it finds
 * a banked ball. Nothing here sets the flag; the scoring rule, the colours and the hit effect just
 * read it.
 */
namespace Rimvale.Match;

/// <summary>The card that makes the opponent's balls count only if they bounce off the board. A target shows where to hit it.</summary>
[CardKind(CARD_TYPE.ONLY_BANK_SHOT)]
public sealed class OnlyBankShotsFx : CardFx
{
    static readonly Color Unbanked = Color.FromHex("#8CFF74");

    SceneObject _parasol = null!;
    SceneObject _animal = null!;
    Sprite _target = null!;
    Sprite _hit = null!;
    RGBall? _lastBanked;

    public override bool MayPause => true;

    public override string Prompt => "bank_shots_only";

    public override bool MayScore(RGBall ball) => ball.didTouchWood;

    public override void Advise(ref ShotAdvice advice) => advice.MustBankShot = true;

    protected override void Build()
    {
        _target = DrawOn(Post.OnBoard, "effects/bank-target", 398, 390);
        _hit = DrawOn(Post.OnBoard, "effects/bank-target-hit", 398, 390);
        // The smaller depth puts the hit picture in front of the plain target at the same spot.
        // Alpha 0 hides it until a ball banks.
        _hit.Object.Depth = -0.01f;
        _hit.Alpha = 0;
        _parasol = Draw("effects/beach-parasol", 236, 290).Object;
        _parasol.Rotation = 10;
        _parasol.Depth = 0.6f;
        _animal = DrawAnimal(206, 286, 0.7f);
        SitOnArm(_parasol, 130);
        SitOnArm(_animal, 130);
        _animal.Depth = 0.5f;
    }

    protected override void Begin(CardContextData? context)
    {
        _parasol.Scale = new(0.1f, 0.9f);
        _parasol.TweenScale(0.86f, FromMatchSeconds(0.4f)).Ease(Easing.OutBack);
        Arrive(_animal, new(-2, 2));
        _target.Alpha = 0;
        _target.TweenAlpha(1, FromMatchSeconds(0.3f));
        Play(EffectSounds.Pop);
    }

    protected override float End()
    {
        // With white, both branches of Mark give the normal colour, so no tint from this card
        // stays behind on the balls.
        Mark(Color.White);
        _parasol.TweenScale(new Vector2(0.1f, 0.9f), FromMatchSeconds(0.3f)).Ease(Easing.InBack).Then(() => _parasol.IsOn = false);
        _target.TweenAlpha(0, FromMatchSeconds(0.3f));
        Leave(_animal, new(-3, 3));
        return 0.7f;
    }

    public override void UpdateWithDelta(float gameSeconds)
    {
        Mark(Unbanked);
        foreach (var ball in Side.Court.balls)
        {
            // The flag stays set after the bounce, so _lastBanked keeps the ball handled last from
            // starting the effect again on the next update.
            if (!ball.didTouchWood || ball == _lastBanked) continue;
            _lastBanked = ball;
            _hit.Alpha = 1;
            _hit.TweenAlpha(0, FromMatchSeconds(0.5f)).Delay(FromMatchSeconds(0.3f));
            _animal.PunchPosition(new(0, 0.2f), FromMatchSeconds(0.4f), swings: 1);
            Play(EffectSounds.Ding);
        }
    }

    public override void Suppress()
    {
        // Unsuppress doesn't have to bring the tint back, because the next UpdateWithDelta calls
        // Mark again.
        Mark(Color.White);
        _target.Object.IsOn = false;
    }

    public override void Unsuppress() => _target.Object.IsOn = true;

    /// <summary>Colours the player's balls that haven't touched the board yet. All others get their normal colour.</summary>
    void Mark(Color color)
    {
        if (!Side.IsOwn) return;
        foreach (var ball in Game.worldSimulation.balls) ball.regularSpriteRenderer.Color = ball.didTouchWood ? Color.White : color;
    }
}
