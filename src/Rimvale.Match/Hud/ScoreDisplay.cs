namespace Rimvale.Match;

/// <summary>The displayed score of one side. New points are added when their animation has ended.</summary>
public sealed class ScoreDisplay : Component
{
    const float CrownScale = 0.64f;

    SceneObject _crown = null!;
    GameManager _gameManager = null!;
    int _displayedScore;
    bool _isLeading;

    public required MatchSide Side { get; init; }

    public ScorePlate Plate { get; private set; } = null!;

    /// <summary>Whether this side's crown is visible, because it is leading.</summary>
    public bool IsLeading => _crown.IsOn;

    public void Init(GameManager gameManager)
    {
        _gameManager = gameManager;
        ResetScore();
    }

    public void ResetScore()
    {
        _displayedScore = 0;
        Plate.Set(0, atOnce: true);
        ShowLeadArrow(false);
    }

    /// <summary>Shows a score. The number on the screen is the score times the configured multiplier.</summary>
    public void ImmediateSetScore(int score)
    {
        if (score == _displayedScore) return;
        _displayedScore = score;
        Plate.Set(score * _gameManager.rules.displayScoreMultiplier);
        if (Side.IsOwn) _gameManager.gameEventManager.NotifyLocalDisplayedScoreChanged(score);
        else _gameManager.gameEventManager.NotifyEnemyDisplayedScoreChanged(score);
    }

    public void ImmediateSetDeltaScore(int deltaScore) => ImmediateSetScore(_displayedScore + deltaScore);

    public int GetDisplayedScore() => _displayedScore;

    public void ShowLeadArrow(bool shouldShow)
    {
        _isLeading = shouldShow;
        UpdateCrown();
    }

    protected override void OnCreated()
    {
        Side.Plate = Plate = Object.Add("Plate").Add(new ScorePlate { IsOwn = Side.IsOwn });
        _crown = DesignSheet.Add(Object, "icons/crown", Side.IsOwn ? 1200 : 720, 34).Object;
        _crown.Rotation = -20 * Side.Direction;
        _crown.IsOn = false;
    }

    protected override void OnFrame() => UpdateCrown();

    /// <summary>Shows the crown on the leader's plate, but not while a card hides the score: it would reveal who is leading.</summary>
    void UpdateCrown()
    {
        var shouldShow = _isLeading && !Plate.IsHidden;
        if (shouldShow == _crown.IsOn) return;
        _crown.IsOn = shouldShow;
        _crown.StopTweens();
        _crown.Scale = Vector2.Zero;
        _crown.TweenScale(CrownScale, 0.3f * RimvaleConstants.timeScaleCorrection).Ease(Easing.OutBack);
    }
}
