/*
 * Shows the factor of the card on a sign with running lights and repeats each of the owner's
 * baskets with a golden ball. The factor is only displayed here; no points are counted.
 * UpdateWithDelta drives the bulbs from _time and _dimmed, a basket makes the sign jump and starts
 * DropAgain, and a miss switches the bulbs off for a while and darkens the sign.
 */
namespace Rimvale.Match;

/// <summary>The card that multiplies the points of its owner's baskets. A sign on the hoop's arm shows the factor.</summary>
[CardKind(CARD_TYPE.MULTIPLIER)]
public sealed class MultiplierFx : CardFx
{
    static readonly TextStyle Number = TextStyles.Heading with { Size = 52 };
    static readonly Color Dim = Color.FromHex("#8F82B8");

    // The bulbs around the sign, relative to its foot, in points.
    static readonly Vector2[] Bulbs =
    [
        new(-40, 114.5f), new(-20, 114.5f), new(0, 114.5f), new(20, 114.5f), new(40, 114.5f), new(54.5f, 95),
        new(54.5f, 75), new(54.5f, 55),
        new(40, 35.5f), new(20, 35.5f), new(0, 35.5f), new(-20, 35.5f), new(-40, 35.5f), new(-54.5f, 55), new(-54.5f, 75), new(-54.5f, 95),
    ];

    /// <summary>
    /// In the order of Bulbs, which goes once around the sign, so neighbours in the array are
    /// neighbours on the sign.
    /// </summary>
    readonly Sprite[] _bulbs = new Sprite[Bulbs.Length];
    Sprite _sign = null!;
    SceneObject _golden = null!;
    float _time;
    /// <summary>
    /// The game seconds for which the bulbs stay off. It goes on falling below 0, which means that
    /// they are lit.
    /// </summary>
    float _dimmed;

    protected override void Build()
    {
        _sign = Draw("effects/double-sign", 204, 278);
        SitOnArm(_sign.Object, 122);
        var light = Host.Art["match/spark"].With(Look.Silhouette(Color.White));
        for (var i = 0; i < Bulbs.Length; i++)
        {
            var bulb = _sign.Object.Add("Bulb");
            bulb.Position = Bulbs[i] * DesignSheet.UnitsPerPoint;
            bulb.Scale = new(0.55f);
            bulb.Depth = -0.01f;
            // The bulbs get their brightness from UpdateWithDelta, which sets the alpha of each
            // one anew.
            _bulbs[i] = bulb.Add(new Sprite { Picture = light, IsAdditive = true });
        }
        var number = _sign.Object.Add("Number");
        number.Position = new Vector2(-2, 75) * DesignSheet.UnitsPerPoint;
        // Don't mirror the number on the opponent's court.
        number.Scale = new(Side.Direction, 1);
        number.Depth = -0.02f;
        number.Add(new Label { Text = $"×{Card.cardData.scoreMultiplier}", Style = Number });

        // Draw the golden ball between the back of the rim and its front.
        _golden = Object.Add("Golden");
        _golden.Depth = -1.2f;
        _golden.Add(new Sprite { Picture = Shown("balls/golden") });
        _golden.Add("Light").Add(new Sprite { Picture = Shown("balls/light") });
        _golden.IsOn = false;
    }

    protected override void Begin(CardContextData? context)
    {
        _sign.Object.Scale = new(1, 0);
        _sign.Object.TweenScale(Vector2.One, FromMatchSeconds(0.35f)).Ease(Easing.OutBack);
        Play(EffectSounds.SignUp);
    }

    protected override float End()
    {
        _sign.Object.TweenScale(new Vector2(1, 0), FromMatchSeconds(0.25f)).Ease(Easing.InBack);
        Play(EffectSounds.SignOff);
        return 0.8f;
    }

    public override void UpdateWithDelta(float gameSeconds)
    {
        _time += gameSeconds;
        _dimmed -= gameSeconds;
        // One bulb in four is bright, and the pattern moves on 9 times per game second. At step 0
        // these are bulbs 0, 4, 8 and 12, and at step 1 bulbs 3, 7, 11 and 15, so the light runs
        // against the order of the array. The number of bulbs must be a multiple of 4, or the
        // pattern breaks where the circle closes.
        for (var i = 0; i < _bulbs.Length; i++)
            _bulbs[i].Alpha = _dimmed > 0 ? 0 : (i + (int)(_time * 9)) % 4 == 0 ? 0.95f : 0.15f;
    }

    public override void BasketScored(RGBall ball, BallThrowResult result)
    {
        if (!ActsOn(ball)) return;
        _sign.Object.PunchScale(new(0.2f), FromMatchSeconds(0.4f), swings: 2);
        After(FromMatchSeconds(0.25f), DropAgain);
    }

    public override void BasketNotScored(RGBall ball, BallThrowResult result)
    {
        if (!ActsOn(ball)) return;
        _dimmed = FromMatchSeconds(1);
        _sign.Color = Dim;
        // The sign is dark for 0.8 match seconds and needs 0.4 more to recover, so the bulbs come
        // back at 1, while it is still brightening.
        _sign.TweenColor(Color.White, FromMatchSeconds(0.4f)).Delay(FromMatchSeconds(0.8f));
    }

    /// <summary>Drops a golden ball through the hoop, as if the basket was repeated.</summary>
    void DropAgain()
    {
        // Read once, so the whole fall keeps to this place even if the hoop moves meanwhile.
        var hoop = Post.GetHoopMiddlePosition();
        // A basket can come while the last golden ball is still falling. The fall then starts
        // again from the top, without two tweens moving the ball.
        _golden.StopTweens();
        _golden.IsOn = true;
        _golden.WorldPosition = hoop + new Vector2(0, 1.1f);
        _golden.TweenNumber(0, 1, FromMatchSeconds(0.45f), part =>
        {
            // Squaring part makes the ball speed up as it falls: it starts 1.1 above the hoop, is
            // 0.375 above it at half the time and ends 1.8 below.
            _golden.WorldPosition = hoop + new Vector2(0, 1.1f - 2.9f * part * part);
            // The ball stays opaque for three quarters of the fall and then fades: at 0.9 its
            // alpha is 0.4.
            _golden.Get<Sprite>().Alpha = Math.Min(1, 4 * (1 - part));
        }).Then(() => _golden.IsOn = false);
        Play(EffectSounds.Again);
    }
}
