namespace Rimvale.Match;

/// <summary>
/// The card that turns the opponent's rim into a swim ring with a duck's face. The ring flings a ball away at its first touch.
/// </summary>
[CardKind(CARD_TYPE.RUBBER_RING)]
public sealed class BouncyRimFx : CardFx
{
    readonly Swing _squash = new(stiffness: 260, damping: 6);
    Picture _front = null!;
    SceneObject _face = null!;
    SceneObject _quack = null!;
    SceneObject _ring = null!;
    float _quacksFor;

    public override bool MayPause => true;

    public override float? RimBounce => Value > 0 ? Value : 1;

    public override void Suppress()
    {
        Post.SwitchToRegularMode();
        Post.hoopGroup.TakeOff(this);
        _face.IsOn = _quack.IsOn = false;
        Post.hoopGroup.hoopsVisual.Scale = Vector2.One;
    }

    public override void Unsuppress()
    {
        Post.SwitchToRubberMode();
        Post.hoopGroup.PutOn(this, Shown("effects/swim-ring-back"), _front);
        // Stretch the ring for a moment, as if it was just inflated.
        _squash.Push(-4);
        Play(HoopSounds.Inflate);
    }

    protected override void Build()
    {
        _front = Shown("effects/swim-ring-front");
        _face = Add("effects/swim-ring-duck");
        _quack = Add("effects/swim-ring-quack");
        Listen(Post.RimHit, Fling);

        // The ring that flies off when the card ends.
        _ring = Object.Add("Ring");
        _ring.Depth = BasketPost.FrontDepth - 0.2f;
        foreach (var part in new[] { "effects/swim-ring-back", "effects/swim-ring-front", "effects/swim-ring-quack" })
            _ring.Add(part).Add(new Sprite { Picture = Shown(part) });
        _ring.IsOn = false;

        SceneObject Add(string picture)
        {
            var it = DrawOn(Post.hoopGroup.hoopsVisual, picture, 398, 390).Object;
            it.Depth = BasketPost.FrontDepth - 0.01f;
            it.IsOn = false;
            return it;
        }
    }

    protected override void Begin(CardContextData? context) => Unsuppress();

    protected override float End()
    {
        Suppress();
        Play(HoopSounds.Deflate);
        _ring.IsOn = true;
        var from = OnCourt(Post.GetHoopMiddlePosition());
        _ring.TweenNumber(0, 1, FromMatchSeconds(1.1f), part =>
        {
            // The escaping air drives the ring about.
            _ring.Position = from + new Vector2(5 * part + 1.1f * MathF.Sin(9 * part), 3.4f * part + 0.9f * MathF.Sin(14 * part));
            _ring.Rotation = 520 * part * part;
            _ring.Scale = new(1 - 0.85f * part);
        });
        return 1.1f;
    }

    protected override void OnLateFrame()
    {
        if (!IsFxActive || !Post.isRubberMode) return;
        var squash = _squash.Advance(Clock.Delta);
        Post.hoopGroup.hoopsVisual.Scale = new(1 + squash, 1 - 1.3f * squash);
        _quacksFor -= Clock.Delta;
        // The rim of another card may cover the swim ring.
        var isSeen = Post.hoopGroup.foreSpriteRenderer.Picture == _front;
        _quack.IsOn = isSeen && _quacksFor > 0;
        _face.IsOn = isSeen && _quacksFor <= 0;
    }

    void Fling(Contact contact)
    {
        if (!IsFxActive || !Post.isRubberMode) return;
        _quacksFor = FromMatchSeconds(0.5f);
        _squash.Push(0.5f * MathF.Min(contact.Speed, 8));
        Flash("effects/burst", contact.Point, 0.5f);
        Play(HoopSounds.Quack);
    }
}
