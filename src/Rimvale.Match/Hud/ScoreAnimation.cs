namespace Rimvale.Match;

/// <summary>
/// The animation of a ball's points. They rise beside the hoop, where no ball waits, change step by step, and fly to the score, which
/// counts them only when they arrive. All times are match seconds.
/// </summary>
public sealed class ScoreAnimation : Component
{
    const float AppearTime = 0.2f;
    const float StepTime = 0.3f;
    const float PauseAfterStep = 0.15f;
    const float FlightTime = 0.4f;
    const float VanishTime = 0.25f;
    const float CrossTime = 0.5f;
    const float GlowTime = 0.175f;
    const float RisePerSecond = 0.25f;

    // Points don't fly straight to the score. They first rise to a height just below the clock. Lane is this height on the design sheet
    // (RopeLane, along the rope, in a tug of war), and WayToLane the fraction of the flight until the points reach it.
    const float Lane = 178;
    const float RopeLane = 195;
    const float WayToLane = 0.4f;

    // Where the points appear: the height on the design sheet, and the distance from the hoop's middle.
    const float Height = 260;
    const float FromHoop = 70;

    static readonly TextStyle Score = TextStyles.Heading with { Size = 60 };
    static readonly TextStyle Modifier = TextStyles.Heading with { Size = 52 };
    static readonly Color Gain = Color.FromHex("#3DCB6C");
    static readonly Color Loss = Color.FromHex("#EF476F");
    static readonly Color EnemyGlow = new(255, 60, 60);
    static readonly Color LocalGlow = new(90, 230, 255);

    GameManager _gameManager = null!;
    Label _plus = null!;
    Label _scoreModifierText = null!;
    Sprite _glow = null!;
    Sprite _crossAnimation = null!;
    IReadOnlyList<ScoreStep> _scoreSteps = [];
    int _displayedScore;
    ScoreChange _change;
    Card? _collector;
    bool _faked;
    MatchSide _side = null!;
    bool _isFlying;

    /// <summary>The floating score.</summary>
    public Label mainScoreText { get; private set; } = null!;

    /// <summary>How many match seconds the animation of a result takes, with a little to spare.</summary>
    public static float GetEstimatedAnimationTime(BallThrowResult result) => EstimateTime(result.scoreAnimSteps);

    public static ScoreAnimation Create(GameManager gameManager)
    {
        var points = gameManager.hudManager.Object.Add("Points");
        var animation = points.Add<ScoreAnimation>();
        animation._gameManager = gameManager;
        return animation;
    }

    /// <param name="someScoreSteps">The changes to the basket's points, such as bonuses, in the order in which they are shown.</param>
    /// <param name="firstScore">The points of the basket itself.</param>
    /// <param name="side">The side that threw the ball.</param>
    /// <param name="change">The change of the displayed scores when the points arrive. Without a change, the points don't fly to the
    /// score.</param>
    /// <param name="collector">The card that gets the points instead of the score.</param>
    /// <param name="from">The world position where the points were scored, if not at the hoop.</param>
    public void Begin(
        IReadOnlyList<ScoreStep> someScoreSteps, int firstScore, MatchSide side, ScoreChange change,
        Card? collector = null, Vector2? from = null)
    {
        (_scoreSteps, _side, _change, _collector) = (someScoreSteps, side, change, collector);
        // Don't announce a winner before the last points are counted.
        _gameManager.gsm.MustWaitAnimationForGameEndPlayWillBeginWithDuration(EstimateTime(someScoreSteps));
        Show(firstScore, from);
    }

    /// <summary>Shows a score that doesn't count.</summary>
    public void BeginFakedScore(int score, MatchSide side)
    {
        (_faked, _side) = (true, side);
        Show(score);
    }

    protected override void OnCreated()
    {
        var glow = Host.Art["match/ball-glow"].With(Look.Silhouette(Color.White));
        _glow = Object.Add("Glow").Add(new Sprite { Picture = glow, IsAdditive = true, Alpha = 0 });
        mainScoreText = Object.Add("Score").Add(new Label { Style = Score });
        _plus = mainScoreText.Object.Add("Plus").Add(new Label { Style = Score, Text = "+", Align = Align.End });
        _scoreModifierText = Object.Add("Step").Add(new Label { Style = Modifier });
        _scoreModifierText.Object.IsOn = false;
        _crossAnimation = Object.Add("Cross").Add(new Sprite { Picture = Host.Art["icons/cross"], Color = Palette.Berry });
        _crossAnimation.Object.IsOn = false;
    }

    protected override void OnFrame()
    {
        if (!_isFlying) Object.Position += new Vector2(0, RisePerSecond * Clock.Delta / RimvaleConstants.timeScaleCorrection);
    }

    static float EstimateTime(IReadOnlyList<ScoreStep> steps) => 0.95f + 0.45f * steps.Count;

    void Show(int startScore, Vector2? from = null)
    {
        var beside = (_side.IsOwn ? FromHoop : -FromHoop) * DesignSheet.UnitsPerPoint;
        Object.WorldPosition = from is { } there
            ? there + new Vector2(0.1f, 1)
            : new(_side.Hoop.GetHoopMiddlePosition().X + beside, DesignSheet.At(0, Height).Y);
        Object.Scale = new(_faked ? 0.7f : 1);
        Object.Add(new Tint { Alpha = _side.IsOwn ? 1 : 0.7f });
        _glow.Object.Scale = new(0.7f);
        _glow.Color = (_side.IsOwn ? LocalGlow : EnemyGlow).WithAlpha(0);
        _glow.TweenAlpha(0.5f, FromMatchSeconds(GlowTime)).Then(() => _glow.TweenAlpha(0.2f, FromMatchSeconds(0.5f)).BackAndForth());
        ShowScore(startScore);
        // A lesson may stop the match just now. The points then stay visible, so they must have their full size.
        var growth = mainScoreText.Object.TweenScale(mainScoreText.Object.Scale, AppearTime).Ease(Easing.OutBack).InRealTime();
        mainScoreText.Object.Scale *= 0.3f;
        Run(Play(growth));
    }

    IEnumerator<Wait> Play(Tween growth)
    {
        yield return Wait.Seconds(FromMatchSeconds(AppearTime));
        // In a fast replay, the points would otherwise still grow to their first size while the steps already change it.
        growth.Finish();
        foreach (var step in _scoreSteps)
        {
            var score = ShowStep(step);
            yield return Wait.Seconds(FromMatchSeconds(StepTime / 2));
            PlaySound(step);
            yield return Wait.Seconds(FromMatchSeconds(StepTime / 2));
            var haptics = _gameManager.audioManager.hapticsConfig;
            _gameManager.audioManager.PlayHaptic(step.isMult ? haptics.pointMultiplier : haptics.pointModifier);
            _scoreModifierText.Object.IsOn = false;
            ShowScore(score);
            mainScoreText.Object.PunchScale(new(0.3f), FromMatchSeconds(PauseAfterStep), swings: 1);
            yield return Wait.Seconds(FromMatchSeconds(PauseAfterStep));
        }
        if (_faked)
        {
            _crossAnimation.Object.IsOn = true;
            _crossAnimation.Object.Scale = new(0.4f);
            _crossAnimation.Object.TweenScale(1.1f, FromMatchSeconds(0.2f)).Ease(Easing.OutBack);
            yield return Wait.Seconds(FromMatchSeconds(CrossTime));
            Object.Destroy();
        }
        else if (_collector.IfAlive() is { } card) Fly(card.Object.WorldPosition);
        else if (_change != default)
        {
            // In a high window, the clock is above the design sheet.
            var lane = (_gameManager.rules.useTugOfWar ? RopeLane : Lane) - Host.View.Margin.Y;
            Fly(_gameManager.hudManager.ScoreTarget(_side), DesignSheet.At(0, lane).Y);
        }
        else Object.TweenScale(0, FromMatchSeconds(VanishTime)).Then(Object.Destroy);
    }

    /// <summary>Shows a step that changes the score, and returns the new score.</summary>
    int ShowStep(ScoreStep step)
    {
        var shown = step.amount * (step.isMult ? 1 : _gameManager.rules.displayScoreMultiplier);
        _scoreModifierText.Text = step.amount < 0 ? $"{shown}" : step.isMult ? $"x{shown}" : $"+{shown}";
        _scoreModifierText.Style = Modifier with { Fill = step.amount < 0 ? Loss : Gain };
        var it = _scoreModifierText.Object;
        it.IsOn = true;
        // The change to the score comes from the side, because the words for the shot are above the score.
        it.Position = new(2, 0);
        it.Scale = Vector2.One;
        it.TweenPosition(new(1, 0), FromMatchSeconds(StepTime)).Ease(Easing.InQuad);
        it.TweenScale(0.2f, FromMatchSeconds(StepTime)).Ease(Easing.InQuad);
        return step is { isMult: true, amount: >= 0 } ? _displayedScore * step.amount : _displayedScore + step.amount;
    }

    void PlaySound(ScoreStep step)
    {
        var resources = _gameManager.resourceManager;
        if (step.amount < 0) _gameManager.audioManager.PlayOneShotSFX(resources.scoreModifierPointLose);
        else if (step.isMult || step.amount > 0) _gameManager.audioManager.PlayOneShotSFX(resources.scoreModifierPointGain);
    }

    void ShowScore(int score)
    {
        _displayedScore = score;
        var multiplier = _gameManager.rules.displayScoreMultiplier;
        mainScoreText.Text = score < 0 ? $"−{-score * multiplier}" : multiplier >= 2 ? $"+{score * multiplier}" : $"{score}";
        mainScoreText.Style = score < 0 ? Score with { Fill = Loss } : Score;
        mainScoreText.Object.Scale = new(Math.Clamp(1 + 0.15f * Math.Abs(score), 0.6f, 2.5f));
        // Plain numbers get a separate plus sign.
        _plus.Object.IsOn = multiplier < 2 && score > 0;
        _plus.Object.Position = new(-mainScoreText.Measure().X / 2, 0);
    }

    /// <param name="to">The world position to which the points fly.</param>
    /// <param name="lane">The height at which they fly on the way, or null if they fly straight there.</param>
    void Fly(Vector2 to, float? lane = null)
    {
        _isFlying = true;
        _glow.Object.StopTweens();
        _glow.TweenAlpha(0, FromMatchSeconds(FlightTime / 2));
        var from = Object.WorldPosition;
        var way = to - from;
        var startScale = Object.Scale.X;
        Object.TweenNumber(0, 1, FromMatchSeconds(FlightTime), r =>
        {
            Object.WorldPosition = new(from.X + way.X * r, FindHeight(r));
            Object.Scale = new(float.Lerp(startScale, _gameManager.rules.useTugOfWar ? 0.4f : 0.6f, r));
            Object.Rotation = r < 0.2f ? 10 * r / 0.2f : 10 * (r - 0.2f) / 0.8f;
        }).Ease(Easing.InOutQuad).Then(Arrive);

        float FindHeight(float r)
        {
            if (lane is not { } height) return from.Y + way.Y * r * r * r;
            if (r < WayToLane) return float.Lerp(from.Y, height, MathF.Sin(r / WayToLane * MathF.PI / 2));
            // The points rise late, so that they pass below the clock.
            return float.Lerp(height, to.Y, MathF.Pow((r - WayToLane) / (1 - WayToLane), 4));
        }
    }

    void Arrive()
    {
        if (_side.IsOwn && _displayedScore > 0)
        {
            var sounds = _gameManager.resourceManager.ScoreCounted;
            _gameManager.audioManager.PlayOneShotSFX(sounds[Math.Min(_displayedScore, sounds.Count) - 1], 0.6f);
        }
        _gameManager.hudManager.ApplyEndOfScoreAnimations(_change);
        _collector.IfAlive()?.Object.Get<CardLook>().ShowCollected();
        Object.Destroy();
    }
}
