/*
 * Shows a vampire beside the score plate and makes it bite when a ball that the card acts on
 * scores. Begin builds its objects under _hud and stores the resting place in _place, from which
 * later moves and offsets are measured. BasketScored only schedules a lunge, and Bite runs when
 * that lunge ends: it marks the other side's plate, throws crumbs and shows the loss. The
 * deduction itself isn't made here; TakenPoints only reports its size. End clears the mark on the
 * plate and destroys _hud with everything under it.
 */
namespace Rimvale.Match;

/// <summary>The card that takes points from the opponent with each basket of its owner. A vampire bites them out of the score.</summary>
[CardKind(CARD_TYPE.VAMPIRE_BUCKETS)]
public sealed class VampireFx : CardFx
{
    const float Unit = DesignSheet.UnitsPerPoint;

    static readonly TextStyle Loss = TextStyles.Heading with { Size = 60, Fill = Palette.Berry, UpperCase = false };

    readonly SceneObject[] _wings = new SceneObject[2];
    SceneObject _hud = null!;
    SceneObject _vampire = null!;
    Vector2 _place;
    float _time;

    public override int TakenPoints => RimvaleGameConstants.vampireScore;

    protected override void Begin(CardContextData? context)
    {
        Post.hoopGroup.PutOn(this, Shown("effects/vampire-rim-back"), Shown("effects/vampire-rim-front"));

        // At the outer end of the score plate that the vampire bites.
        _place = Side.IsOwn ? DesignSheet.At(662, 168) : DesignSheet.At(1258, 168);
        _hud = Game.hudManager.Object.Add("Vampire");
        _hud.Depth = -3.5f;
        _hud.Add(new EdgeAnchor { Edge = 1 });
        _vampire = _hud.Add("Body");
        // Starts 9 units to the left for the own side, or to the right for the other, and then
        // glides to _place.
        _vampire.Position = _place + new Vector2(Side.IsOwn ? -9 : 9, 1);
        _vampire.Scale = new(Side.Direction, 1);
        for (var i = 0; i < _wings.Length; i++)
        {
            var wing = _wings[i] = _vampire.Add("Wing");
            wing.Position = new Vector2(i == 0 ? 12 : -28, 20) * Unit;
            wing.Scale = new(i == 0 ? 1.2f : -1.2f, 1.2f);
            wing.Add(new Sprite { Picture = Host.Art["effects/vampire-wing"] });
        }
        var body = _vampire.Add("Head");
        body.Scale = new(1.2f);
        body.Depth = -0.1f;
        body.Add(new Sprite { Picture = Host.Art["effects/vampire"] });
        _vampire.TweenPosition(_place, FromMatchSeconds(0.8f)).Ease(Easing.OutQuad);
        Play(EffectSounds.Flap);
    }

    public override void UpdateWithDelta(float gameSeconds)
    {
        _time += gameSeconds;
        // One beat takes 2π / 15, about 0.42 game seconds. The second wing is mirrored by its
        // negative scale, so it needs the opposite angle to beat in step.
        var flap = 24 * MathF.Sin(_time * 15);
        (_wings[0].Rotation, _wings[1].Rotation) = (flap, -flap);
    }

    public override void BasketScored(RGBall ball, BallThrowResult result)
    {
        if (!ActsOn(ball)) return;
        // The entrance or an earlier lunge may still be running when the next basket falls, so the
        // new lunge starts from rest.
        _vampire.StopTweens();
        _vampire.Position = _place;
        // The vampire bites when the points reach the score.
        var arrival = FromMatchSeconds(ScoreAnimation.GetEstimatedAnimationTime(result));
        // For points that arrive after 1 match second, the lunge starts at 0.7 and Bite runs at
        // 0.82. Max makes the lunge start at once if they arrive within 0.3.
        _vampire.TweenPosition(_place + new Vector2(Side.IsOwn ? 0.7f : -0.7f, 0.5f), FromMatchSeconds(0.12f)).Ease(Easing.InBack)
            .Delay(MathF.Max(0, arrival - FromMatchSeconds(0.3f))).Then(Bite);
    }

    public override void BasketNotScored(RGBall ball, BallThrowResult result)
    {
        if (!ActsOn(ball)) return;
        _vampire.PunchRotation(10, FromMatchSeconds(0.6f), swings: 3);
        Play(EffectSounds.Hunger);
    }

    protected override float End()
    {
        Post.hoopGroup.TakeOff(this);
        _vampire.StopTweens();
        Side.Other.Plate.ShowBitten(false);
        _hud.Destroy();
        return 0;
    }

    void Bite()
    {
        Play(EffectSounds.Chomp);
        Side.Other.Plate.ShowBitten(true);
        // The crumbs belong to _hud and not to _vampire, so they don't move along when the vampire
        // glides back.
        var crumbs = _hud.Add("Crumbs");
        crumbs.Position = _place + new Vector2(Side.IsOwn ? 0.9f : -0.9f, 0.5f);
        crumbs.Add(new Particles
        {
            Pictures = [Host.Art["effects/score-crumb"]], Bursts = [(0, 7)], Speed = (1, 4), Gravity = new(0, -9), Life = (0.5f, 0.9f),
            Size = (0.5f, 1), Spin = (-200, 200)
        });
        var text = _hud.Add("Loss");
        text.Position = _place + new Vector2(Side.IsOwn ? 1 : -1, -0.9f);
        // Shows the points in the scale of the score display: 2 points with a multiplier of 10
        // would read −20.
        text.Add(new Label { Text = $"−{TakenPoints * Game.rules.displayScoreMultiplier}", Style = Loss });
        text.TweenPosition(text.Position - new Vector2(0, 0.4f), FromMatchSeconds(0.9f)).Then(text.Destroy);
        _vampire.TweenPosition(_place, FromMatchSeconds(0.3f)).Ease(Easing.OutQuad);
        After(FromMatchSeconds(1), crumbs.Destroy);
    }
}
