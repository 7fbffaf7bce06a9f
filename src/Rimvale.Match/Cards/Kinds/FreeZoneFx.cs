namespace Rimvale.Match;

/// <summary>The card that makes its owner's baskets count as if they were thrown from the far zone. Stars cover the floor.</summary>
[CardKind(CARD_TYPE.FREE_ZONE)]
public sealed class FreeZoneFx : CardFx
{
    readonly List<Sprite> _floor = [];
    SceneObject _star = null!;

    public override int BasketZone(int zone) => 3;

    protected override void Build()
    {
        // Draw the starlight in front of the floor and the floor's usual numbers, but behind everything that stands on the floor.
        foreach (var picture in (string[])["starlight-floor", "starlight-1", "starlight-2", "starlight-3"])
        {
            var isNumber = picture != "starlight-floor";
            var sprite = Draw($"effects/{picture}{(isNumber && Game.rules.useTugOfWar ? "-tug" : "")}", 0, 0);
            sprite.Object.Depth = isNumber ? 8.9f : 9;
            sprite.Alpha = 0;
            // The floor shows how much the player's baskets count, so a card of the opponent doesn't change it. Where the court has no
            // numbers, for example below the control strip of a replay, the starlight has none either.
            sprite.Object.IsOn = Side.IsOwn && (!isNumber || Game.courtPack.PointAreas.Numbers.IsOn);
            _floor.Add(sprite);
        }
        _star = Draw("effects/fallen-star", 960, 860).Object;
        _star.Rotation = -10;
        _star.Depth = 3;
    }

    protected override void Begin(CardContextData? context)
    {
        for (var i = 0; i < _floor.Count; i++) _floor[i].TweenAlpha(1, FromMatchSeconds(0.35f)).Delay(FromMatchSeconds(0.15f * i));
        Arrive(_star, new(5, 9));
        Play(EffectSounds.Chimes);
    }

    public override void BallThrown(RGBall ball)
    {
        if (!ActsOn(ball)) return;
        var tail = ball.Tint.Object.Add("Gold");
        tail.Depth = 0.25f;
        tail.Add(new Trail
        {
            Seconds = 0.45f, Width = 2 * RGBall.Radius, EndWidth = 0,
            Colors = new(ball.Side.ApplyLook(Palette.Gold), ball.Side.ApplyLook(Palette.Gold).WithAlpha(0))
        });
    }

    public override void BasketScored(RGBall ball, BallThrowResult result)
    {
        if (ActsOn(ball)) _star.PunchScale(new(0.5f), FromMatchSeconds(0.5f), swings: 2);
    }

    public override void BasketNotScored(RGBall ball, BallThrowResult result)
    {
        if (ActsOn(ball)) _star.PunchScale(new(0, -0.6f), FromMatchSeconds(0.4f), swings: 1);
    }

    protected override float End()
    {
        foreach (var part in _floor) part.TweenAlpha(0, FromMatchSeconds(0.4f));
        _star.TweenScale(0, FromMatchSeconds(0.4f)).Ease(Easing.InBack);
        return 0.5f;
    }
}
