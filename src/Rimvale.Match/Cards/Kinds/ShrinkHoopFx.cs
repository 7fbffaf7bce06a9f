/*
 * Scales the hoop through a world mod while the card is active, and dresses the rim with a tape
 * whose loose end dangles. Begin applies the mod and registers the tape as a rim effect, and End
 * must undo both. The loose end's angle comes from a slow sine plus a spring, which Begin and each
 * rim hit push and OnLateFrame advances.
 */
namespace Rimvale.Match;

/// <summary>The card that makes the opponent's hoop smaller. A measuring tape wraps around it and tightens.</summary>
[CardKind(CARD_TYPE.DR_DIET)]
public sealed class ShrinkHoopFx : CardFx
{
    readonly Swing _swing = new(stiffness: 130, damping: 4);
    SceneObject _tape = null!;
    SceneObject _looseEnd = null!;
    Particles _breath = null!;
    float _time;

    protected override void Build()
    {
        _tape = DrawAroundRim("effects/diet-tape-back", "effects/diet-tape-front");
        _looseEnd = DrawOn(_tape, "effects/diet-tape-end", 462, 410).Object;
        _looseEnd.Depth = BasketPost.FrontDepth - 0.01f;
        var breath = Object.Add("Breath");
        breath.Depth = -1.8f;
        _breath = breath.Add(new Particles
        {
            PlaysAtOnce = false, Pictures = [Shown("effects/puff")], Bursts = [(0, 7)], Radius = 0.2f, Direction = (20, 160),
            Speed = (1, 2.6f), Drag = 2.5f, Life = (0.5f, 0.9f),
            Size = (0.3f, 0.6f), Sizes = PuffSizes, Rotation = (0, 360),
        });
        // The listener is set up once in Build, so Twitch checks for itself whether the card is
        // active.
        Listen(Post.RimHit, Twitch);
    }

    protected override void Begin(CardContextData? context)
    {
        Post.ApplyWorldMod(new RGHoopScaleMod(Value, Card));
        Post.hoopGroup.AddRimEffect(_tape);
        _tape.IsOn = true;
        PutTapeOn(from: 0, to: 1);
        _looseEnd.Scale = Vector2.Zero;
        // The delay of 0.2 lets the loose end appear just before the tape closes at 0.22.
        _looseEnd.TweenScale(1, FromMatchSeconds(0.25f)).Delay(FromMatchSeconds(0.2f)).Ease(Easing.OutBack);
        _swing.Push(500);
        Play(HoopSounds.Zip);
    }

    protected override float End()
    {
        // The mod was created with this card, and the card is the key for removing it.
        Post.RemoveModForCard(Card);
        Post.hoopGroup.RemoveRimEffect(_tape);
        _looseEnd.StopTweens();
        _looseEnd.TweenScale(0, FromMatchSeconds(0.12f));
        PutTapeOn(from: 1, to: 0);
        _breath.Object.WorldPosition = Post.GetHoopMiddlePosition();
        _breath.Play();
        Play(HoopSounds.Relief);
        return 0.8f;
    }

    protected override void OnLateFrame()
    {
        _time += Clock.Delta;
        _looseEnd.Rotation = 5 * MathF.Sin(2.1f * _time) + _swing.Advance(Clock.Delta);
    }

    void PutTapeOn(float from, float to)
    {
        // Relies on the back picture being the first child and the front picture the second. They
        // fill in opposite directions, so the tape seems to run around the rim.
        var (back, front) = (_tape.Children[0].Get<Sprite>(), _tape.Children[1].Get<Sprite>());
        (back.FillDirection, front.FillDirection) = (FillDirection.Left, FillDirection.Right);
        back.TweenFill(from, to, FromMatchSeconds(0.22f));
        front.TweenFill(from, to, FromMatchSeconds(0.22f));
    }

    void Twitch(Contact contact)
    {
        if (!IsFxActive) return;
        // The cap at speed 7 limits a push to 630, while a hit at speed 3 gives 270.
        _swing.Push(90 * MathF.Min(contact.Speed, 7));
        Flash("effects/burst", contact.Point, 0.42f);
    }
}
