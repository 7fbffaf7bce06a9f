/*
 * Enlarges the hoop through a scale mod that is tied to Card, and decorates it with rim pictures
 * and a handbag. Build prepares the objects, Begin applies the mod and reveals them shortly after,
 * and End takes the mod back and animates them away. Events only push _swing; OnLateFrame advances
 * it and keeps the hook at the rim's front.
 */
namespace Rimvale.Match;

/// <summary>The card that makes its owner's hoop larger, like a table that is pulled out for guests. A handbag hangs on it.</summary>
[CardKind(CARD_TYPE.BASKET_LARGE)]
public sealed class XXLHoopFx : CardFx
{
    /// <summary>
    /// Swings about once in 0.8 seconds, and loses two thirds of its width each second.
    /// </summary>
    readonly Swing _swing = new(stiffness: 60, damping: 2.2f);
    SceneObject _pieces = null!;
    SceneObject _hook = null!;
    SceneObject _handbag = null!;

    protected override void Build()
    {
        _pieces = DrawAroundRim("effects/giant-rim-back", "effects/giant-rim-front");
        _hook = Object.Add("Hook");
        _handbag = _hook.Add("Handbag");
        _handbag.Add(new Sprite { Picture = Shown("effects/handbag") });
        _hook.Depth = 0.02f;
        _hook.IsOn = false;
    }

    protected override void Begin(CardContextData? context)
    {
        // With a normal scale of 1, a Value of 1.3 makes the hoop 1.3 times as wide but only 1.15
        // times as high.
        Post.ApplyWorldMod(new RGHoopScaleMod(Value, Card));
        Play(HoopSounds.Creak);
        After(FromMatchSeconds(0.2f), () =>
        {
            // If the card has ended during the delay, End has already run, and nothing would
            // remove the pieces again.
            if (!IsFxActive) return;
            Post.hoopGroup.AddRimEffect(_pieces);
            _pieces.IsOn = true;
            foreach (var piece in _pieces.Children)
            {
                var place = piece.Position;
                piece.Position += new Vector2(0, 0.9f);
                piece.TweenPosition(place, FromMatchSeconds(0.35f)).Ease(Easing.OutBounce);
            }
            _hook.IsOn = true;
            _handbag.Scale = new(0.3f);
            _handbag.TweenScale(1, FromMatchSeconds(0.3f)).Ease(Easing.OutBack);
            _swing.Push(260);
            After(FromMatchSeconds(0.13f), () => Play(HoopSounds.Clack));
        });
    }

    protected override float End()
    {
        Post.RemoveModForCard(Card);
        Post.hoopGroup.RemoveRimEffect(_pieces);
        foreach (var piece in _pieces.Children)
        {
            piece.TweenPosition(piece.Position + new Vector2(0, 0.7f), FromMatchSeconds(0.2f)).Ease(Easing.OutQuad);
            piece.Get<Sprite>().TweenAlpha(0, FromMatchSeconds(0.2f));
        }
        // The bag falls relative to the hook, which still follows the rim. The 0.8 returned below
        // outlasts this longest tween.
        _handbag.TweenPosition(new(0.6f, -7), FromMatchSeconds(0.7f)).Ease(Easing.InQuad);
        _swing.Push(-500);
        Play(HoopSounds.Creak, 0.7f);
        After(FromMatchSeconds(0.5f), () => Play(HoopSounds.Clack));
        return 0.8f;
    }

    public override void BasketScored(RGBall ball, BallThrowResult result)
    {
        if (!ActsOn(ball)) return;
        _handbag.PunchPosition(new(0, 0.45f), FromMatchSeconds(0.5f), swings: 1);
        _swing.Push(220);
        Play(HoopSounds.Clasp);
    }

    protected override void OnLateFrame()
    {
        _hook.WorldPosition = Post.GetHoopGroupEdgePointPosition() - new Vector2(0, 0.09f);
        _hook.Rotation = 5 + _swing.Advance(Clock.Delta);
    }
}
