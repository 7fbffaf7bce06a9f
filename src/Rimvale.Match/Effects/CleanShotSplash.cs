namespace Rimvale.Match;

/// <summary>Celebrates a ball that touched nothing but the net: light over the hoop, sparks, and the word for it.</summary>
sealed class CleanShotSplash : Component
{
    static readonly TextStyle Word = TextStyles.Heading;
    static readonly TextStyle SmallWord = TextStyles.Heading with { Size = 44 };

    Label _word = null!;
    Sprite _lines = null!;
    Particles _sparks = null!;
    Tint _tint = null!;

    public required MatchSide Side { get; init; }

    /// <summary>Whether points count in hundreds, and so need room.</summary>
    public required bool HasLongPoints { get; init; }

    public void Play(Vector2 place)
    {
        Object.StopTweens();
        Object.WorldPosition = place;
        Object.IsOn = true;
        _tint.Alpha = Side.IsOwn ? 1 : 0.45f;
        _sparks.Play();

        _word.Object.StopTweens();
        _word.Object.Scale = new(0.2f);
        _word.Object.TweenScale(1, GameSeconds(0.3f)).Ease(Easing.OutBack);
        _lines.Object.StopTweens();
        _lines.Object.Scale = new(1, 0.2f);
        _lines.Object.TweenScale(Vector2.One, GameSeconds(0.2f)).Ease(Easing.OutQuad);
        Object.Sequence()
            .Pause(GameSeconds(0.6f))
            .Add(_tint.TweenAlpha(0, GameSeconds(0.25f)))
            .Then(() => Object.IsOn = false);
    }

    public void Hide()
    {
        Object.StopTweens();
        Object.IsOn = false;
    }

    protected override void OnCreated()
    {
        Object.Add(new SortingGroup { SortingOrder = HUDManager.SortingOrder });
        _tint = Object.Add<Tint>();
        _lines = Object.Add("Lines").Add(new Sprite { Picture = Host.Art["match/speed-lines"] });
        _word = Object.Add("Word").Add(new Label
        {
            Text = LocalizationManager.Of(Host).GetText("match_clean"), Style = HasLongPoints ? SmallWord : Word, Align = Side.IsOwn ? Align.Start : Align.End,
        });
        // Beside the points that rise over the hoop. Short ones have their plus on the left of them.
        _word.Object.Position = (HasLongPoints ? new Vector2(150 * Side.Direction, 118) : new(Side.IsOwn ? 66 : -118, 96)) * DesignSheet.UnitsPerPoint;
        _word.Object.Rotation = 6 * Side.Direction;
        _sparks = Object.Add("Sparks").Add(new Particles
        {
            PlaysAtOnce = false,
            Pictures = [Host.Art["match/spark"]],
            Bursts = [(0, 14)],
            Radius = 0.5f,
            Direction = (30, 150),
            Speed = (2, 5),
            Drag = 2,
            Life = (0.6f, 1.2f),
            Size = (0.7f, 1.5f),
            Sizes = new Curve((0, 0.3f), (0.2f, 1), (1, 0)),
        });
        Object.IsOn = false;
    }

    static float GameSeconds(float matchSeconds) => matchSeconds * RimvaleConstants.timeScaleCorrection;
}
