namespace Rimvale.Match;

/// <summary>The HUD of a challenge: the points, the hits in a row with their bonus, and the remaining balls.</summary>
public sealed class SinglePlayerEventsHUD : SoloHud
{
    const float Unit = DesignSheet.UnitsPerPoint;

    // Match seconds.
    const float ArriveSeconds = 0.3f;
    const float LongestFlight = 4;
    const float BetweenHats = 20;
    const float HatSeconds = 5;

    const float LastSeconds = 3;

    static readonly TextStyle Score = TextStyles.Heading with { Size = 96, TabularDigits = true };
    static readonly TextStyle Streak = TextStyles.Heading with { Size = 60 };
    static readonly TextStyle Bonus = TextStyles.Heading with { Size = 42 };
    static readonly TextStyle Note = TextStyles.TextOnDark with { Size = 26, Weight = FontWeight.SemiBold };
    static readonly TextStyle BallSeconds = TextStyles.TextOnDark with { Size = 28, Weight = FontWeight.Bold };

    RunningNumber _score = null!;
    Label _streakText = null!;
    Label _streakBonusText = null!;
    Sprite _flame = null!;
    SceneObject _ballTime = null!;
    Sprite _ballRing = null!;
    Label _ballSeconds = null!;
    Action? _seen;
    double _nextHat;
    int _shownSecond;

    public SinglePlayerShotsLeftBar shotsLeftBar { get; private set; } = null!;

    public Label scoreLabel { get; private set; } = null!;

    public override Vector2 ScoreTarget => scoreLabel.Object.WorldPosition;

    public override float Arrive()
    {
        ComeIn(ArriveSeconds);
        return ArriveSeconds + shotsLeftBar.RollIn(ArriveSeconds);
    }

    public override void ExpectBall(int number, Vector2 spot)
    {
        shotsLeftBar.Hand(spot);
        _ballTime.WorldPosition = spot + new Vector2(52, 56) * Unit;
    }

    public override void ShowBallTime(float left, float all)
    {
        _ballTime.IsOn = left >= 0;
        if (left < 0) return;
        _ballRing.Fill = Math.Clamp(left / all, 0, 1);
        var second = (int)MathF.Ceiling(left);
        if (second == _shownSecond) return;
        _shownSecond = second;
        _ballSeconds.SetText($"{second}");
        _ballRing.Color = second <= LastSeconds ? Palette.Berry : Color.White;
    }

    public override void ShowHit(SpecialEventGameDriver driver, int points, StreakPointModifier gain, int counted, Action seen)
    {
        shotsLeftBar.UpdateCurrentShot(driver.numBallsResolved, driver.numMissesLeft, prevShotWasSuccess: true);
        _seen = seen;
        // The next ball must come even if the points never arrive at the score.
        After(FromMatchSeconds(LongestFlight), Go);
        IReadOnlyList<ScoreStep> steps = gain.isValid && counted != points ? [new(gain.amount, gain.isMult)] : [];
        ScoreAnimation.Create(Match).Begin(steps, points, Match.Own, ScoreChange.Of(Match.Own, counted));
        var (streak, next) = (driver.currentStreak, driver.GetModifierForCurrentStreakNumber());
        var pulse = _flame.Object.Parent!;
        pulse.Sequence()
            .Pause(FromMatchSeconds(0.2f))
            .Add(pulse.TweenScale(1.2f, FromMatchSeconds(0.3f)).Ease(Easing.OutQuad))
            .Call(() => ShowStreak(streak, next))
            .Add(pulse.TweenScale(1, FromMatchSeconds(0.2f)));

        void Go()
        {
            if (_seen == seen) Release();
        }
    }

    public override void ShowMiss(SpecialEventGameDriver driver)
    {
        shotsLeftBar.UpdateCurrentShot(driver.numBallsResolved, driver.numMissesLeft, prevShotWasSuccess: false);
        if (_streakText.Text != "0") Smoke();
        ShowStreak(0, driver.GetModifierForCurrentStreakNumber());
    }

    public override void Count(int points)
    {
        _score.Set(_score.Value + points);
        Release();
    }

    public override void Leave(Action goOn) =>
        base.Leave(() => Object.Add("End").Add<SinglePlayerEventEndAnimation>().Play(_score.Value, goOn));

    /// <summary>Shows the number of hits in a row.</summary>
    public void SetStreakNumber(int streak) => _streakText.SetText($"{streak}");

    /// <summary>Shows the bonus for the next hit.</summary>
    public void SetStreakBonus(int amount, bool isMultiplier)
    {
        var isNone = amount <= (isMultiplier ? 1 : 0);
        _streakBonusText.Text = isMultiplier ? $"×{amount}" : $"+{amount}";
        _streakBonusText.Style = Bonus with { Fill = isNone ? Palette.Mist : Palette.Gold };
    }

    protected override void Build(SpecialEventGameDriver driver)
    {
        DesignSheet.Add(Upper, "match/score-plate-own", 960, 81);
        scoreLabel = ScoreBoard.AddLabel(Upper, "Score", 960, 78, Score);
        _score = new(scoreLabel);
        _score.Set(0, atOnce: true);
        if (Order.GetGameDuration() > 0) AddClock(760);

        AddStreak();
        ShowStreak(0, driver.GetModifierForCurrentStreakNumber());
        shotsLeftBar = Lower.Add("Shots").Add(new SinglePlayerShotsLeftBar { Ball = Order.GetLocalBallId() });
        shotsLeftBar.InitForNumberOfStrikes(driver.numMissesLeft);

        _ballTime = Object.Add("BallTime");
        _ballTime.Scale = new(1.1f);
        _ballTime.Add(new Sprite { Picture = Host.Art["match/card-timer"] });
        _ballRing = _ballTime.Add("Ring")
            .Add(new Sprite { Picture = Host.Art["match/card-timer-full"], FillDirection = FillDirection.Clockwise });
        _ballSeconds = _ballTime.Add("Seconds").Add(new Label { Style = BallSeconds });
        _ballTime.IsOn = false;
        _nextHat = Clock.Now + FromMatchSeconds(BetweenHats / 2);
    }

    protected override void OnFrame()
    {
        if (Match is null || Clock.Now < _nextHat) return;
        _nextHat = Clock.Now + FromMatchSeconds(BetweenHats);
        if (Match.Own.State.effects.Exists(static effect => effect.Wind != 0)) FlyHat();
    }

    void Release()
    {
        var seen = _seen;
        _seen = null;
        seen?.Invoke();
    }

    void AddStreak()
    {
        var chip = DesignSheet.Add(Lower, "kit/chip", 216, 1016);
        chip.Size = new Vector2(288, 64) * Unit;
        var fire = Lower.Add("Streak");
        fire.WorldPosition = DesignSheet.At(88, 994);
        _flame = DesignSheet.Add(fire, "icons/flame", 88, 994);
        _flame.Object.Scale = new(1.56f);
        _streakText = ScoreBoard.AddLabel(fire, "Number", 86, 1012, Streak);
        _streakBonusText = ScoreBoard.AddLabel(Lower, "Bonus", 190, 1017, Bonus);
        ScoreBoard.AddWords(Lower, LocalizationManager.Of(Host).GetText("challenge_next_hit"), 284, 1017, 116, Note);
    }

    void ShowStreak(int streak, StreakPointModifier next)
    {
        SetStreakNumber(streak);
        SetStreakBonus(next.isValid ? next.amount : 0, next is { isValid: true, isMult: true });
        _flame.Picture = Host.Art[streak > 0 ? "icons/flame" : "icons/flame-off"];
    }

    void Smoke()
    {
        var smoke = Lower.Add("Smoke").Add(new Sprite { Picture = Host.Art["effects/puff"] });
        smoke.Object.Position = DesignSheet.At(88, 980);
        smoke.Object.Scale = new(0.5f);
        smoke.Object.TweenPosition(smoke.Object.Position + new Vector2(0, 1), FromMatchSeconds(0.6f)).Ease(Easing.OutQuad);
        smoke.TweenAlpha(0, FromMatchSeconds(0.6f)).Then(smoke.Object.Destroy);
    }

    /// <summary>Lets the wind blow a hat across the court.</summary>
    void FlyHat()
    {
        var hat = DesignSheet.Add(Object, "effects/hat", 960, 420);
        var it = hat.Object;
        hat.SortingOrder = -HUDManager.SortingOrder;
        var way = new Vector2(Match.cameraController.DistanceToEdge + 1.4f, 0);
        var (from, to) = (DesignSheet.At(960, 420) - way, DesignSheet.At(960, 300) + way);
        it.TweenNumber(0, 1, FromMatchSeconds(HatSeconds), part =>
        {
            it.WorldPosition = Vector2.Lerp(from, to, part) + new Vector2(0, 0.8f * MathF.Sin(part * 9));
            it.Rotation = 20 * MathF.Sin(part * 14);
        }).Then(it.Destroy);
    }
}
