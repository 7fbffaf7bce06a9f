/*
 * Builds a house of cards piece by piece while the card collects points. Two sources drive it:
 * BasketScored and BasketNotScored raise and topple the pieces, while Card.Changed calls Follow,
 * which writes only the number. `_standing` links them to the table: it counts the raised pieces,
 * and so is also the index in `_house` and Parts of the next one. Build creates all pieces in the
 * order of Parts at scale zero, so a basket only has to grow them.
 */
namespace Rimvale.Match;

/// <summary>The card that collects the opponent's points in a house of cards. A miss loses them all.</summary>
[CardKind(CARD_TYPE.STREAK_ONLY)]
public sealed class StreakOnlyFx : CardFx
{
    static readonly TextStyle Points = TextStyles.Heading with { Size = 70, Fill = Palette.Berry };

    // The pieces of the house, from the ground up. Top is the height of the house when this piece is the last one. Every basket adds two
    // pieces.
    static readonly (string Picture, Vector2 Place, float Turn, float Top)[] Parts =
    [
        ("house-tent", new(792, 0), 0, 105), ("house-deck", new(792, -94), 0, 115), ("house-tent", new(710, 0), 0, 115),
        ("house-deck", new(710, -94), 0, 115),
        ("house-tent", new(874, 0), 0, 115), ("house-deck", new(874, -94), 0, 115), ("house-tent", new(790, -104), -4, 210),
        ("house-card", new(806, -236), 6, 282),
    ];

    /// <summary>How far the number floats above the highest card, in points.</summary>
    const float NumberHeight = 42;

    readonly List<SceneObject> _house = [];
    SceneObject _animal = null!;
    Label _label = null!;
    float _ground;
    /// <summary>
    /// Stays between 0 and the number of Parts. Pieces below this index are up.
    /// </summary>
    int _standing;

    public override bool CollectsPoints => true;

    public override bool CasterSettles => false;

    protected override void Build()
    {
        // A little below the wall's top edge, as Y grows downwards on the design sheet.
        _ground = WallTop + 12;
        for (var i = 0; i < Parts.Length; i++)
        {
            var it = Draw($"effects/{Parts[i].Picture}", 0, 0).Object;
            (it.Position, it.Rotation, it.Depth, it.Scale) = (PlaceOf(i), Parts[i].Turn, 3, Vector2.Zero);
            _house.Add(it);
        }
        _animal = DrawAnimal(1022, WallTop + 2, 0.94f);
        _animal.Depth = 3;
        // Multiplies instead of assigning, so that the animal is mirrored but keeps its size.
        _animal.Scale *= new Vector2(-1, 1);
        var number = Object.Add("Number");
        number.Position = DesignSheet.At(790, _ground - 200);
        number.Rotation = 6;
        number.Depth = 2.9f;
        // Keeps the number readable on the opponent's court, which is mirrored.
        number.Scale = new(Side.Direction, 1);
        _label = number.Add(new Label { Style = Points });
    }

    protected override void Begin(CardContextData? context)
    {
        PopUp(_animal);
        Listen(Card.Changed, Follow);
        Play(EffectSounds.Flip);
    }

    public override void BasketScored(RGBall ball, BallThrowResult result)
    {
        if (!ActsOn(ball)) return;
        // Four baskets complete the house of eight pieces. Later ones add nothing, and the number
        // stays at its height.
        for (var added = 0; added < 2 && _standing < _house.Count; added++)
        {
            // The piece may still be falling since the last miss.
            var part = _house[_standing];
            part.StopTweens();
            (part.Position, part.Rotation, part.Scale) = (PlaceOf(_standing), Parts[_standing].Turn, Vector2.Zero);
            part.TweenScale(1, FromMatchSeconds(0.25f)).Ease(Easing.OutBack).Delay(FromMatchSeconds(0.1f * added));
            _standing++;
        }
        // At least one piece stands here, so the index is valid. After the first basket the last
        // piece is number 1 with a Top of 115, which puts the number 157 points above the ground.
        // The full house puts it at 324.
        _label.Object.TweenPosition(DesignSheet.At(790, _ground - Parts[_standing - 1].Top - NumberHeight), FromMatchSeconds(0.25f))
            .Ease(Easing.OutBack);
        Play(EffectSounds.Flip);
    }

    public override void BasketNotScored(RGBall ball, BallThrowResult result)
    {
        // With no house there is nothing to knock down, so a second miss in a row stays silent.
        if (!ActsOn(ball) || _standing == 0) return;
        // The animal knocks everything down with its tail.
        _animal.PunchRotation(12, FromMatchSeconds(0.4f), swings: 1);
        for (var i = 0; i < _standing; i++)
        {
            // Declared inside the loop, so that each callback below shrinks its own piece.
            var part = _house[i];
            // Even pieces tip one way and odd ones the other, so that the house falls apart
            // instead of leaning over.
            part.TweenRotation(Parts[i].Turn + 80 * (i % 2 == 0 ? 1 : -1), FromMatchSeconds(0.35f)).Ease(Easing.InQuad);
            part.TweenPosition(part.Position with { Y = DesignSheet.At(0, _ground - 8).Y }, FromMatchSeconds(0.45f)).Ease(Easing.OutBounce)
                .Then(() => part.TweenScale(0, FromMatchSeconds(0.15f)));
        }
        // The next basket starts again from the ground, even while the old pieces are still
        // falling.
        _standing = 0;
        Play(EffectSounds.Collapse);
    }

    protected override float End()
    {
        _label.Text = "";
        // Pieces that aren't up have scale zero already, so this doesn't show on them.
        foreach (var part in _house) part.TweenScale(0, FromMatchSeconds(0.3f)).Ease(Easing.InBack);
        DuckDown(_animal);
        return 0.5f;
    }

    /// <summary>
    /// The Y in Parts counts from the ground, with negative values above it: a deck at -94 lies 94
    /// points up.
    /// </summary>
    Vector2 PlaceOf(int part) => DesignSheet.At(Parts[part].Place.X, Parts[part].Place.Y + _ground);

    void Follow()
    {
        // After End the number stays empty, even if the card's score still changes.
        if (IsFxActive) _label.Text = Card.cardScore > 0 ? $"{Card.cardScore * Game.rules.displayScoreMultiplier}" : "";
    }
}
