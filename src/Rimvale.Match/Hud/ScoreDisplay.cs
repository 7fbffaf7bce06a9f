namespace Rimvale.Match;

/// <summary>The score of one side. It lags behind the true one until the animation has ended that announces a change.</summary>
public sealed class ScoreDisplay : Component
{
    const string Hidden = "00";

    const float CrownScale = 0.64f;

    static readonly Color Red = new(255, 0, 0);
    static readonly Color Green = new(0, 255, 0);

    RunningNumber _number = null!;
    SceneObject _crown = null!;
    Sprite _whiteBg = null!;
    GameManager _gameManager = null!;
    Routine? _blinking;
    int _displayedScore;
    int _wildImageMode;

    public required bool isEnemyDisplay { get; init; }

    public Label scoreLabel { get; private set; } = null!;

    /// <summary>Whether this side wears the leader's crown.</summary>
    public bool IsLeading => _crown.IsOn;

    public void Init(GameManager gameManager)
    {
        _gameManager = gameManager;
        ResetScore();
    }

    public void ResetScore()
    {
        _displayedScore = 0;
        _number.Set(0, atOnce: true);
        ShowLeadArrow(false);
    }

    /// <summary>Shows a score, given in match points.</summary>
    public void ImmediateSetScore(int score)
    {
        if (score == _displayedScore) return;
        _displayedScore = score;
        _number.Set(score * _gameManager.rules.displayScoreMultiplier, atOnce: _wildImageMode > 0);
        if (isEnemyDisplay) _gameManager.gameEventManager.NotifyEnemyDisplayedScoreChanged(score);
        else _gameManager.gameEventManager.NotifyLocalDisplayedScoreChanged(score);
        if (_wildImageMode > 0) scoreLabel.Text = Hidden;
    }

    public void ImmediateSetDeltaScore(int deltaScore) => ImmediateSetScore(_displayedScore + deltaScore);

    public int GetDisplayedScore() => _displayedScore;

    public void ShowLeadArrow(bool shouldShow)
    {
        if (shouldShow == _crown.IsOn) return;
        _crown.IsOn = shouldShow;
        _crown.StopTweens();
        _crown.Scale = Vector2.Zero;
        _crown.TweenScale(CrownScale, 0.3f * RimvaleConstants.timeScaleCorrection).Ease(Easing.OutBack);
    }

    public void MakeBGColorDefault() => _whiteBg.Object.IsOn = false;

    public void MakeBGColorRed() => ShowBackground(Red);

    public void MakeBGColorGreen() => ShowBackground(Green);

    /// <summary>Hides the number. It comes back when as many have let go of it as have hidden it.</summary>
    public void IncrementWildImageMode()
    {
        if (_wildImageMode++ > 0) return;
        _number.Refresh();
        scoreLabel.Text = Hidden;
        _blinking = Run(Blink());
    }

    public void DecrementWildImageMode()
    {
        if (--_wildImageMode > 0) return;
        _wildImageMode = 0;
        _blinking?.Stop();
        scoreLabel.IsOn = true;
        _number.Refresh();
    }

    protected override void OnCreated()
    {
        (var plate, scoreLabel) = ScoreBoard.AddPlate(Object, isEnemyDisplay);
        _number = new(scoreLabel);
        _whiteBg = plate.Object.Add("Background").Add(new Sprite { Picture = plate.Picture!.With(Look.Silhouette(Color.White)) });
        _whiteBg.Object.Order = 0;
        _whiteBg.Object.IsOn = false;
        _crown = DesignSheet.Add(plate.Object, "icons/crown", isEnemyDisplay ? 720 : 1200, 34).Object;
        _crown.Rotation = isEnemyDisplay ? 20 : -20;
        _crown.IsOn = false;
    }

    void ShowBackground(Color color)
    {
        _whiteBg.Color = color.WithAlpha(0.45f);
        _whiteBg.Object.IsOn = true;
    }

    IEnumerator<Wait> Blink()
    {
        while (true)
        {
            scoreLabel.IsOn = false;
            yield return Wait.RealSeconds(0.2f);
            scoreLabel.IsOn = true;
            yield return Wait.RealSeconds(1);
        }
    }
}
