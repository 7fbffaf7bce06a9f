namespace Rimvale.Match;

/// <summary>
/// The words for the player's shots: one for every way to miss, beside the hoop, and a great one in the sky for a streak. They stand behind
/// the hoop, the ball and the aim. All times are match seconds.
/// </summary>
public sealed class ShotWords : Component
{
    /// <summary>Behind all that is played with, and before the opponent's ghosts.</summary>
    const float BehindPlay = 4;

    const float ReadingTime = 0.8f;
    const float FadeTime = 0.25f;

    static readonly TextStyle Word = TextStyles.Heading with { Size = 60, Fill = Color.FromHex("#E6ECF5") };
    static readonly TextStyle Consolation = TextStyles.Heading with { Size = 34, Fill = Palette.Gold };

    GameManager _gameManager = null!;
    Vector2 _place;
    Sayings _airball = null!;
    Sayings _rim = null!;
    Sayings _glass = null!;
    Label _word = null!;
    Label _consolation = null!;
    Tint _tint = null!;
    StreakSplash _streak = null!;

    /// <summary>What is said about the last miss.</summary>
    public string Text => _word.Text;

    /// <summary>What is said about the streak that it broke, if it was one.</summary>
    public string LastStreak => _consolation.Text;

    public void Init(GameManager gameManager)
    {
        _gameManager = gameManager;
        _streak.Init(gameManager);
        // Above the places of near balls, but below the rope, and beside points that a card's rule has struck out.
        _place = gameManager.rules.useTugOfWar ? new(108, 116) : new(84, 140);
        Listen(gameManager.shotTeller.Told, Hear);
    }

    protected override void OnCreated()
    {
        Object.Depth = BehindPlay;
        // Words must not touch the match's dice, or a match would play differently with them.
        var dice = new Random();
        _airball = new(LocalizationManager.Of(Host).GetAll("match_airball"), dice);
        _rim = new(LocalizationManager.Of(Host).GetAll("match_rim"), dice);
        _glass = new(LocalizationManager.Of(Host).GetAll("match_glass"), dice);

        var miss = Object.Add("Miss");
        _tint = miss.Add<Tint>();
        _word = miss.Add("Word").Add(new Label { Style = Word, Align = Align.Start });
        _consolation = miss.Add("Streak").Add(new Label { Style = Consolation, Align = Align.Start });
        _consolation.Object.Position = new Vector2(8, -58) * DesignSheet.UnitsPerPoint;
        miss.IsOn = false;
        _streak = Object.Add("Streak").Add<StreakSplash>();
    }

    static float GameSeconds(float matchSeconds) => matchSeconds * RimvaleConstants.timeScaleCorrection;

    void Hear(ShotStory shot)
    {
        // The opponent's own face says enough, and lessons have words of their own.
        if (shot.IsOpponents || _gameManager.effectsManager.cleanShotEffectDisabled) return;
        if (shot.StreakStep > 0) _streak.Play(shot.Streak, shot.StreakStep);
        if (!shot.IsBasket) ShowMiss(shot);
    }

    void ShowMiss(ShotStory shot)
    {
        _word.Text = (shot.Kind switch { ShotKind.RimOut => _rim, ShotKind.OffTheGlass => _glass, _ => _airball }).Next();
        _consolation.Text =
            shot.EndedStreak >= ShotStory.ProudStreak ? LocalizationManager.Of(Host).GetTextWithOneParameter("match_streak_over", $"{shot.EndedStreak}") : "";

        var it = _tint.Object;
        it.StopTweens();
        it.IsOn = true;
        it.WorldPosition = _gameManager.worldSimulation.basketPost.GetHoopMiddlePosition() + _place * DesignSheet.UnitsPerPoint;
        _tint.Alpha = 1;
        Move(_word.Object, shot.Kind);
        it.Sequence()
            .Pause(GameSeconds(_consolation.Text is "" ? ReadingTime : 2 * ReadingTime))
            .Add(_tint.TweenAlpha(0, GameSeconds(FadeTime)))
            .Then(() => it.IsOn = false);
    }

    /// <summary>Lets the word do what the ball did.</summary>
    static void Move(SceneObject word, ShotKind kind)
    {
        word.StopTweens();
        (word.Position, word.Rotation, word.Scale) = (Vector2.Zero, 5, Vector2.One);
        switch (kind)
        {
            case ShotKind.RimOut:
                word.Scale = new(0.3f);
                word.TweenScale(1, GameSeconds(0.25f)).Ease(Easing.OutBack);
                word.PunchRotation(9, GameSeconds(0.7f), swings: 3);
                break;
            case ShotKind.OffTheGlass:
                word.Position = new Vector2(-90, 0) * DesignSheet.UnitsPerPoint;
                word.Scale = new(0.4f, 1.15f);
                word.TweenPosition(Vector2.Zero, GameSeconds(0.35f)).Ease(Easing.OutBack);
                word.TweenScale(1, GameSeconds(0.3f)).Ease(Easing.OutBack);
                break;
            default:
                word.Scale = new(0.6f);
                word.TweenScale(1, GameSeconds(0.3f)).Ease(Easing.OutQuad);
                word.TweenPosition(new Vector2(46, 22) * DesignSheet.UnitsPerPoint, GameSeconds(1.1f)).Ease(Easing.OutQuad);
                word.TweenRotation(-4, GameSeconds(1.1f)).Ease(Easing.InOutQuad);
                break;
        }
    }
}
