/*
 * Shows the card's collected points on a snowball that grows with their factor. RollIn brings in a
 * small ball, and from then on Card.Changed drives Follow, which updates the texts and either
 * grows the ball or melts it and calls RollIn again. `_shownPoints` tells Follow whether the score
 * has really changed, and `_isRolling` keeps the idle sway in UpdateWithDelta from overwriting the
 * rotation of the roll. End bursts the ball.
 */
namespace Rimvale.Match;

/// <summary>
/// The card that collects its owner's points in a snowball. Each basket raises their factor, and a miss loses all of them.
/// </summary>
[CardKind(CARD_TYPE.STREAK_MULTIPLIER)]
public sealed class StreakMultiplierFx : CardFx
{
    const float Smallest = 0.5f;
    const float Largest = 1.25f;

    static readonly TextStyle Points = TextStyles.Heading with { Size = 72 };
    static readonly TextStyle Factor = TextStyles.Heading with { Size = 60, Fill = Palette.Gold };

    SceneObject _ball = null!;
    SceneObject _skier = null!;
    Label _points = null!;
    Label _factor = null!;
    /// <summary>
    /// Where the snowball touches the top of the wall, relative to the mask object that is its
    /// parent.
    /// </summary>
    Vector2 _ground;
    int _shownPoints;
    bool _isRolling;

    public override bool CollectsPoints => true;

    /// <summary>The factor is 0 at first, as after a miss. So the first basket raises it to 1.</summary>
    public override int FirstFactor => 0;

    /// <summary>
    /// Baskets in a row give 1, 2, 3 and so on, and a miss gives 0, from which the next basket
    /// starts at 1 again.
    /// </summary>
    public override int NextFactor(int factor, bool hasScored) => hasScored ? factor + 1 : 0;

    protected override void Build()
    {
        // Show only what is above the wall, as if the snowball rolled behind the wall.
        var sight = Object.Add("AboveWall");
        // The box is 1080 points high and its centre lies 540 above the wall's top, so its lower
        // edge is exactly at that top.
        sight.Position = DesignSheet.At(960, WallTop - 540);
        sight.Depth = 4;
        sight.Add(new Box { Size = new(2 * View.Size.X * DesignSheet.UnitsPerPoint, 1080 * DesignSheet.UnitsPerPoint) });
        sight.Add(new Mask());
        _ball = Draw("effects/snowball", 0, 0).Object;
        _ball.SetParent(sight, keepPlace: false);
        _ground = DesignSheet.At(810, WallTop) - sight.Position;
        _ball.Scale = new(Smallest);
        _skier = _ball.Add("Skier");
        _skier.Depth = 0.1f;
        _skier.Position = new Vector2(34, 104) * DesignSheet.UnitsPerPoint;
        _skier.Rotation = -16;
        _skier.Add(new Sprite { Picture = Shown("effects/snowball-skier") });
        (_points, _factor) = (Write(Points, 18), Write(Factor, -44));

        Label Write(TextStyle style, float y)
        {
            var it = _ball.Add("Text");
            it.Position = new Vector2(0, y) * DesignSheet.UnitsPerPoint;
            it.Depth = -0.1f;
            // Undoes the mirroring of the opponent's court, where the text would read backwards.
            it.Scale = new(Side.Direction, 1);
            return it.Add(new Label { Style = style });
        }
    }

    protected override void Begin(CardContextData? context)
    {
        RollIn();
        Listen(Card.Changed, Follow);
        Play(EffectSounds.Rumble);
    }

    public override void UpdateWithDelta(float gameSeconds)
    {
        if (!_isRolling) _ball.Rotation = 4 * MathF.Sin((float)Clock.Now * 3);
    }

    protected override float End()
    {
        _points.Text = _factor.Text = "";
        // Swells to 1.5, more than any size that Follow gives, before it vanishes.
        _ball.TweenScale(Largest * 1.2f, FromMatchSeconds(0.15f)).Then(() => _ball.IsOn = false);
        // The snow hangs on the card's object, not on the snowball, which is switched off and
        // clipped by the mask.
        var snow = Object.Add("Snow");
        snow.WorldPosition = _ball.WorldPosition;
        snow.Depth = 3.5f;
        snow.Add(new Particles
        {
            Pictures = [Shown("effects/puff")], Bursts = [(0.2f, 16)], Radius = 0.8f, Speed = (2, 6), Drag = 2, Gravity = new(0, -3),
            Life = (0.6f, 1.2f), Size = (0.4f, 0.9f), Sizes = PuffSizes
        });
        Play(EffectSounds.Burst);
        return 1.2f;
    }

    void Follow()
    {
        // A change outside the card's active time must not refill the texts that End has emptied.
        if (!IsFxActive) return;
        var hasPoints = Card.cardScore > 0;
        _points.Text = hasPoints ? $"{Card.cardScore * Game.rules.displayScoreMultiplier}" : "";
        // A factor of 1 changes nothing, so it isn't shown.
        _factor.Text = hasPoints && Card.cardScoreMultiplier > 1 ? $"×{Card.cardScoreMultiplier}" : "";
        // Card.Changed can also come without a new score. The ball must not restart its animation
        // then.
        if (Card.cardScore == _shownPoints) return;
        _shownPoints = Card.cardScore;
        _ball.StopTweens();
        // The roll may have been stopped halfway, before its last step could clear the flag.
        // Without this the ball might not sway again.
        _isRolling = false;
        if (hasPoints)
        {
            // Factor 1 gives 0.64 and factor 3 gives 0.92. From factor 6 on, the size stays at
            // 1.25.
            var size = Math.Min(Largest, Smallest + 0.14f * Card.cardScoreMultiplier);
            _ball.TweenScale(size, FromMatchSeconds(0.4f)).Ease(Easing.OutBack);
            _ball.TweenPosition(PlaceFor(size), FromMatchSeconds(0.4f)).Ease(Easing.OutBack);
            Play(EffectSounds.Rumble, 0.7f);
            return;
        }
        // After a miss the snowball melts, and another one rolls in.
        _ball.TweenScale(0, FromMatchSeconds(0.6f)).Ease(Easing.InQuad).Then(RollIn);
        Play(EffectSounds.Drip, 0.7f);
    }

    /// <summary>Returns a position at which the snowball's number is visible above the wall.</summary>
    Vector2 PlaceFor(float size) => _ground + new Vector2(0, 80 * size * DesignSheet.UnitsPerPoint);

    void RollIn()
    {
        const float Way = 7;
        _isRolling = true;
        // The ball comes here at scale 0 after melting.
        _ball.Scale = new(Smallest);
        (_ball.Position, _ball.Rotation) = (PlaceFor(Smallest) + new Vector2(Way, 0), -360);
        // One full turn, in the same time as the way in, so that the ball seems to roll.
        _ball.TweenRotation(0, FromMatchSeconds(0.9f)).Ease(Easing.OutQuad);
        _ball.TweenPosition(PlaceFor(Smallest), FromMatchSeconds(0.9f)).Ease(Easing.OutQuad).Then(() => _isRolling = false);
    }
}
