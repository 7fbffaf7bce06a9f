/*
 * Announces the player's streak with a large text, rays and sparks, then fades out and switches
 * its object off. OnCreated builds the parts once and leaves them hidden; Init has to supply the
 * match before Play, which takes the position from it. Play restarts the whole show for a stage,
 * and Hide cuts it short.
 */
namespace Rimvale.Match;

/// <summary>The large text that announces a streak, bigger with every stage. It fades while the player aims.</summary>
sealed class StreakSplash : Component
{
    // In match seconds.
    const float ReadingTime = 1.1f;
    const float FadeTime = 0.35f;

    /// <summary>
    /// The lowest opacity of the veil, so the text stays faintly visible behind the aim.
    /// </summary>
    const float WhileAiming = 0.4f;

    /// <summary>The font size of the number and the style of the words around it, for each stage of a streak.</summary>
    static readonly (int Number, TextStyle Words)[] Styles =
    [
        (84, TextStyles.Heading with { Size = 56, OutlineWidth = 8, ShadowDrop = 5, Fill = Palette.Gold }),
        (100, TextStyles.Heading with { Size = 60, OutlineWidth = 9, ShadowDrop = 6, Fill = Color.FromHex("#FFAC38") }),
        (116, TextStyles.Heading with { Size = 64, OutlineWidth = 10, ShadowDrop = 7, Fill = Palette.Orange }),
    ];

    GameManager _gameManager = null!;
    Tint _tint = null!;
    /// <summary>
    /// Dims everything below the root while the player aims. It is separate from _tint, whose alpha
    /// belongs to the fade-out, so neither overwrites the other.
    /// </summary>
    Tint _veil = null!;
    Label _word = null!;
    Sprite _rays = null!;
    Particles _sparks = null!;

    public void Init(GameManager gameManager) => _gameManager = gameManager;

    public void Hide()
    {
        Object.StopTweens();
        Object.IsOn = false;
    }

    /// <param name="streak">The number of baskets in a row.</param>
    /// <param name="step">The stage of the streak, from 1 to 3.</param>
    public void Play(int streak, int step)
    {
        // A sequence left from an earlier streak would otherwise fade the new text and switch it
        // off too early.
        Object.StopTweens();
        Object.IsOn = true;
        _tint.Alpha = 1;
        Object.WorldPosition = ShotWords.PlaceIn(_gameManager);
        // Stages count from 1, so a step of 0 would be out of range; ShotWords only calls this for
        // steps above 0.
        var (number, words) = Styles[step - 1];
        _word.Style = words;
        _word.Text = LocalizationManager.Of(Host).GetTextWithOneParameter("match_streak", $"<size={number}>{streak}</size>");
        _word.Object.StopTweens();
        _word.Object.Scale = new(0.2f);
        _word.Object.TweenScale(1, FromMatchSeconds(0.35f)).Ease(Easing.OutBack);

        _rays.Object.IsOn = step > 1;
        _rays.Object.StopTweens();
        _rays.Object.Scale = new(0.3f);
        _rays.Object.TweenScale(step > 2 ? 1.6f : 1.2f, FromMatchSeconds(0.5f)).Ease(Easing.OutQuad);
        _sparks.EmitterSize = new Vector2(3.2f, 0.4f) * (1 + 0.3f * step);
        _sparks.Burst(step switch { 1 => 10, 2 => 24, _ => 60 });
        // Higher stages stay longer: the pause is 1.3 match seconds at stage 1 and 1.7 at stage 3,
        // before the fade.
        Object.Sequence()
            .Pause(FromMatchSeconds(ReadingTime + 0.2f * step))
            .Add(_tint.TweenAlpha(0, FromMatchSeconds(FadeTime)))
            .Then(() => Object.IsOn = false);
    }

    protected override void OnCreated()
    {
        _tint = Object.Add<Tint>();
        var all = Object.Add("All");
        _veil = all.Add<Tint>();
        _rays = all.Add("Rays").Add(new Sprite { Picture = Host.Art["match/streak-rays"], IsAdditive = true });
        _rays.Object.Depth = 0.2f;
        _sparks = all.Add("Sparks").Add(new Particles
        {
            PlaysAtOnce = false,
            Pictures = [Host.Art["match/spark"]],
            Direction = (20, 160),
            Speed = (1.5f, 6),
            Gravity = new(0, -3),
            Drag = 1.2f,
            Life = (0.8f, 1.8f),
            Size = (0.7f, 1.8f),
            Sizes = new Curve((0, 0.3f), (0.15f, 1), (1, 0)),
        });
        _sparks.Object.Depth = 0.1f;
        _word = all.Add("Word").Add(new Label { IsRich = true, Box = ShotWords.Room, SmallestSize = 30 });
        Object.IsOn = false;
    }

    protected override void OnFrame()
    {
        _rays.Object.Rotation += 12 * Clock.Delta;
        var isAiming = _gameManager.inputHelper.GetIsDragging();
        // The veil changes by 4 per second, so going from 1 down to 0.4 takes 0.15 seconds; the
        // clamp stops it at both ends.
        _veil.Alpha = Math.Clamp(_veil.Alpha + (isAiming ? -4 : 4) * Clock.Delta, WhileAiming, 1);
    }
}
