namespace Rimvale.Match;

/// <summary>
/// The card that replaces the opponent's hoop with a toy hoop. It stands on a tower of building blocks, which wobbles but never falls.
/// </summary>
[CardKind(CARD_TYPE.KIDS_HOOP)]
public sealed class KidsHoopFx : CardFx
{
    /// <summary>
    /// When the blocks tilt, the stand above them tilts back by this fraction of their angle, so that it stays on top of them.
    /// </summary>
    const float Balance = 240 / 270f;

    readonly Swing _wobble = new(stiffness: 150, damping: 3.2f);
    SceneObject _toy = null!;
    SceneObject _blocks = null!;
    SceneObject _stand = null!;
    KidsHoop _kidsHoop = null!;
    Particles _dust = null!;
    Particles _stars = null!;

    protected override void Build()
    {
        _toy = AddTo(Post.BeforeBoard, "Toy");
        var blocks = DrawOn(_toy, "effects/kids-blocks", 318, 902);
        // The blocks tilt around their foot.
        blocks.Pivot = new(104 / 204f, 13 / 261f);
        _blocks = blocks.Object;
        var stand = DrawOn(_toy, "effects/kids-stand", 398, 390);
        _stand = stand.Object;
        _kidsHoop = _toy.Add(new KidsHoop { Picture = stand });
        _kidsHoop.Board.ContactBegan += Wobble;
        _toy.IsOn = false;
        Listen(Post.RimHit, Wobble);

        _dust = AddCloud("effects/puff", count: 26, size: (0.7f, 1.5f), speed: (0.4f, 2), life: (0.4f, 0.9f));
        _stars = AddCloud("match/spark", count: 16, size: (0.5f, 1.3f), speed: (1, 4), life: (0.6f, 1.2f));
    }

    protected override void Begin(CardContextData? context)
    {
        Poof();
        _toy.IsOn = true;
        Post.ReplaceBasketPostWithKidsHoop(_kidsHoop);
        Post.ApplyWorldMod(new RGHoopScaleMod(Value, Card));
        _wobble.Push(45);
        After(FromMatchSeconds(0.2f), () => Play(HoopSounds.ToySqueak));
    }

    protected override float End()
    {
        Poof();
        _toy.IsOn = false;
        Post.ReturnToDefaultBasketPost();
        Post.RemoveModForCard(Card);
        return 0.9f;
    }

    public override void BasketScored(RGBall ball, BallThrowResult result)
    {
        if (!ActsOn(ball)) return;
        _wobble.Push(-28);
        Play(HoopSounds.ToySqueak, 0.8f);
    }

    protected override void OnLateFrame()
    {
        var angle = _wobble.Advance(Clock.Delta);
        (_blocks.Rotation, _stand.Rotation) = (angle, -Balance * angle);
    }

    void Wobble(Contact contact)
    {
        if (!IsFxActive || contact.Other.IsTrigger) return;
        _wobble.Push(contact.Speed * (contact.Point.X > contact.Other.Object.WorldPosition.X ? -5 : 5));
        Play(HoopSounds.ToySqueak, 0.5f);
    }

    void Poof()
    {
        _dust.Play();
        _stars.Play();
        Play(HoopSounds.Poof);
    }

    /// <summary>Adds particles along the whole post.</summary>
    Particles AddCloud(string picture, int count, RandomRange size, RandomRange speed, RandomRange life)
    {
        var it = Object.Add("Cloud");
        it.Position = DesignSheet.At(320, 590);
        it.Depth = BasketPost.FrontDepth - 0.3f;
        return it.Add(new Particles
        {
            PlaysAtOnce = false, Pictures = [Shown(picture)], Bursts = [(0, count)], EmitterSize = new(1.3f, 6.6f), Speed = speed,
            Drag = 2, Life = life, Size = size,
            Sizes = PuffSizes, Rotation = (0, 360), Spin = (-90, 90),
        });
    }
}
