namespace Rimvale.Match;

/// <summary>
/// The words that comment on the player's shots: on streaks, clean shots and every kind of miss. They appear one at a time beside the hoop,
/// above all waiting balls, and disappear when the match is decided. All times are match seconds.
/// </summary>
public sealed class ShotWords : Component
{
    /// <summary>
    /// The depth of the words: behind everything that the player plays with, but in front of the opponent's side and of the attic that a
    /// card adds.
    /// </summary>
    const float BehindPlay = 3.8f;

    const float ReadingTime = 0.8f;
    const float FadeTime = 0.25f;

    static readonly TextStyle Word = TextStyles.Heading with { Size = 60, Fill = Color.FromHex("#E6ECF5") };
    static readonly TextStyle PraiseStyle = TextStyles.Heading with { Size = 60, Fill = Palette.Gold };
    static readonly TextStyle Consolation = TextStyles.Heading with { Size = 34, Fill = Palette.Gold };

    /// <summary>The maximum width of the words, which is the space between the backboard and the scores.</summary>
    internal static readonly Vector2 Room = new Vector2(360, 0) * DesignSheet.UnitsPerPoint;

    GameManager _gameManager = null!;
    Sayings _airball = null!;
    Sayings _rim = null!;
    Sayings _glass = null!;
    Label _word = null!;
    Label _consolation = null!;
    Tint _tint = null!;
    StreakSplash _streak = null!;

    /// <summary>The last text about a shot, except for streaks.</summary>
    public string Text => _word.Text;

    /// <summary>The number of texts that are visible now.</summary>
    public int Shown => (_tint.Object.IsOn ? 1 : 0) + (_streak.Object.IsOn ? 1 : 0);

    /// <summary>The text about the streak that the last miss ended, or empty.</summary>
    public string LastStreak => _consolation.Text;

    public void Init(GameManager gameManager)
    {
        _gameManager = gameManager;
        _streak.Init(gameManager);
        Listen(gameManager.ShotTeller.ShotFinished, Hear);
    }

    protected override void OnCreated()
    {
        Object.Depth = BehindPlay;
        // Don't use the match's random number generator for the words: that would change how the match goes.
        var random = new Random();
        _airball = new(LocalizationManager.Of(Host).GetAll("match_airball"), random);
        _rim = new(LocalizationManager.Of(Host).GetAll("match_rim"), random);
        _glass = new(LocalizationManager.Of(Host).GetAll("match_glass"), random);

        var shot = Object.Add("Shot");
        _tint = shot.Add<Tint>();
        _word = shot.Add("Word").Add(new Label { Style = Word, Box = Room, SmallestSize = 30 });
        _consolation = shot.Add("Streak").Add(new Label { Style = Consolation, Box = Room, SmallestSize = 20 });
        _consolation.Object.Position = new Vector2(0, -58) * DesignSheet.UnitsPerPoint;
        shot.IsOn = false;
        _streak = Object.Add("Streak").Add<StreakSplash>();
    }

    protected override void OnFrame()
    {
        if (_gameManager.gsm.DidGameEnd()) Clear();
    }

    /// <summary>Returns where the words for the player's shots appear: lower in events with a row of lanterns, to stay below it.</summary>
    internal static Vector2 PlaceIn(GameManager match) => DesignSheet.At(546, match.hudManager.SoloHud is LanternHud ? 240 : 164);

    /// <summary>Removes all words, to make space for other texts.</summary>
    public void Clear()
    {
        _tint.Object.StopTweens();
        _tint.Object.IsOn = false;
        _streak.Hide();
    }

    void Hear(ShotStory shot)
    {
        // The opponent's portrait already reacts to their shots, and the throwing lesson has its own texts.
        if (shot.IsOpponents || _gameManager.effectsManager.cleanShotEffectDisabled || _gameManager.gsm.DidGameEnd()) return;
        if (shot is { StreakStep: 0, Kind: ShotKind.Basket }) return;
        Clear();
        if (shot.StreakStep > 0) _streak.Play(shot.Streak, shot.StreakStep);
        else ShowWord(shot);
    }

    /// <summary>Shows praise that doesn't depend on the kind of shot.</summary>
    public void Praise(string text)
    {
        Clear();
        Show(text, "", ShotKind.Clean);
    }

    void ShowWord(ShotStory shot) => Show(
        shot.Kind switch
        {
            ShotKind.Clean => LocalizationManager.Of(Host).GetText("match_clean"),
            ShotKind.RimOut => _rim.Next(),
            ShotKind.OffTheGlass => _glass.Next(),
            _ => _airball.Next(),
        },
        shot.EndedStreak >= ShotStory.ProudStreak
            ? LocalizationManager.Of(Host).GetTextWithOneParameter("match_streak_over", $"{shot.EndedStreak}")
            : "",
        shot.Kind);

    void Show(string text, string consolation, ShotKind kind)
    {
        (_word.Style, _word.Text) = (kind == ShotKind.Clean ? PraiseStyle : Word, text);
        _consolation.Text = consolation;
        var it = _tint.Object;
        it.IsOn = true;
        it.WorldPosition = PlaceIn(_gameManager);
        _tint.Alpha = 1;
        Move(_word.Object, kind);
        it.Sequence()
            .Pause(FromMatchSeconds(consolation is "" ? ReadingTime : 2 * ReadingTime))
            .Add(_tint.TweenAlpha(0, FromMatchSeconds(FadeTime)))
            .Then(() => it.IsOn = false);
    }

    /// <summary>Moves the word in a way that suits the kind of shot.</summary>
    static void Move(SceneObject word, ShotKind kind)
    {
        word.StopTweens();
        (word.Position, word.Rotation, word.Scale) = (Vector2.Zero, 5, Vector2.One);
        switch (kind)
        {
            case ShotKind.RimOut:
                word.Scale = new(0.3f);
                word.TweenScale(1, FromMatchSeconds(0.25f)).Ease(Easing.OutBack);
                word.PunchRotation(9, FromMatchSeconds(0.7f), swings: 3);
                break;
            case ShotKind.Clean:
                word.Scale = new(0.2f);
                word.TweenScale(1, FromMatchSeconds(0.3f)).Ease(Easing.OutBack);
                break;
            case ShotKind.OffTheGlass:
                word.Position = new Vector2(-90, 0) * DesignSheet.UnitsPerPoint;
                word.Scale = new(0.4f, 1.15f);
                word.TweenPosition(Vector2.Zero, FromMatchSeconds(0.35f)).Ease(Easing.OutBack);
                word.TweenScale(1, FromMatchSeconds(0.3f)).Ease(Easing.OutBack);
                break;
            default:
                // The word rises only up to the usual position of the words. The opponent's shouts are above that.
                word.Position = new Vector2(0, -22) * DesignSheet.UnitsPerPoint;
                word.Scale = new(0.6f);
                word.TweenScale(1, FromMatchSeconds(0.3f)).Ease(Easing.OutQuad);
                word.TweenPosition(new Vector2(20, 0) * DesignSheet.UnitsPerPoint, FromMatchSeconds(1.1f)).Ease(Easing.OutQuad);
                word.TweenRotation(-4, FromMatchSeconds(1.1f)).Ease(Easing.InOutQuad);
                break;
        }
    }
}
