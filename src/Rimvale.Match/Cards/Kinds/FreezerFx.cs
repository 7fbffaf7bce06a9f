/*
 * Freezes a hand of cards in Begin and thaws it in End, with a snowman beside the rack that shows
 * how much time is left. UpdateWithDelta works out the melting from the card's remaining time, and
 * each basket that the card acts on cracks the ice. The scenery hangs on the hand's object, not on
 * the effect's own, so End has to destroy it.
 */
namespace Rimvale.Match;

/// <summary>The card that freezes the cards in the opponent's hand. They can't be played until the ice has melted.</summary>
[CardKind(CARD_TYPE.FREEZER)]
public sealed class FreezerFx : CardFx
{
    SceneObject _hud = null!;
    SceneObject _snowman = null!;
    Sprite _puddle = null!;
    /// <summary>
    /// The time left when the card began, against which the melting is measured.
    /// </summary>
    float _whole;

    public override bool HoldsBackCards => true;

    protected override void Begin(CardContextData? context)
    {
        var hand = Side.Hand;
        // The cast drops decimals: 2.9 becomes 2.
        hand.Freeze((int)Value);
        _whole = Card.GetTimeLeft();
        Play(EffectSounds.Frost);

        // Snow and a snowman at the rack of the frozen hand.
        _hud = hand.Object.Add("Winter");
        _hud.Depth = -1.6f;
        var snow = Add("effects/rack-snow", Side.IsOwn ? new(1688, 1022) : new(148, 1032));
        if (!Side.IsOwn) snow.Size = new Vector2(266, 41) * DesignSheet.UnitsPerPoint;
        snow.Object.Scale = new(0, 1);
        snow.Object.TweenScale(Vector2.One, FromMatchSeconds(0.5f)).Ease(Easing.OutQuad);
        var (place, size) = Side.IsOwn ? (new Vector2(1428, 1020), 1) : (new Vector2(330, 1050), 0.7f);
        _puddle = Add("effects/snowman-puddle", place);
        _puddle.Object.Scale = new(size);
        _puddle.Alpha = 0;
        var foot = _hud.Add("Foot");
        foot.Position = DesignSheet.At(place.X, place.Y);
        // The foot carries the size for the side, so the snowman's own scale can run from 0 to 1
        // on both.
        foot.Scale = new(size);
        _snowman = foot.Add("Snowman");
        _snowman.Add(new Sprite { Picture = Host.Art["effects/snowman"] });
        _snowman.Scale = Vector2.Zero;
        _snowman.TweenScale(Vector2.One, FromMatchSeconds(0.4f)).Ease(Easing.OutBack);
    }

    public override void UpdateWithDelta(float gameSeconds)
    {
        // Without a running time there is nothing to divide by, and the snowman stays whole.
        if (_whole <= 0) return;
        // The snowman melts as the card's time runs out.
        var melted = 1 - Math.Clamp(Card.GetTimeLeft() / _whole, 0, 1);
        // Up to a tenth the scale is left to the growth started in Begin. Half melted, the snowman
        // is 1.125 times as wide and 0.725 times as high.
        if (melted > 0.1f) _snowman.Scale = new(1 + 0.25f * melted, 1 - 0.55f * melted);
        // The puddle appears in the last quarter, while the snowman fades by the same amount: at
        // 0.875 both are half visible.
        _puddle.Alpha = Math.Clamp((melted - 0.75f) * 4, 0, 1);
        _snowman.Get<Sprite>().Alpha = 1 - _puddle.Alpha;
    }

    public override void BasketScored(RGBall ball, BallThrowResult result)
    {
        if (!ActsOn(ball)) return;
        Side.Hand.CrackIce();
        _snowman.PunchRotation(12, FromMatchSeconds(0.4f), swings: 2);
        Play(EffectSounds.IceCrack);
    }

    protected override float End()
    {
        Side.Hand.Thaw();
        Play(EffectSounds.Shatter);
        _hud.Destroy();
        return 0;
    }

    Sprite Add(string picture, Vector2 place)
    {
        var it = _hud.Add(picture);
        it.Position = DesignSheet.At(place.X, place.Y);
        return it.Add(new Sprite { Picture = Host.Art[picture] });
    }
}
