namespace Rimvale.Match;

public enum TugOfWarMode { Regular, AboutToWin, AboutToLose }

/// <summary>
/// The tug-of-war bar. It shows the lead on a rope, and ends play when one side has pulled the rope over. It counts the lead in match
/// points. The marker shows this number; the plates show 50 points for each match point. The player pulls from the right.
/// </summary>
public sealed class TugOfWarBar : Component
{
    const int BarPointsPerPoint = 50;
    const float Jump = 0.4f;

    /// <summary>The maximum wait for a remote opponent's game to report that the opponent has lost, in match seconds.</summary>
    const float LongestWait = 5;

    int _startingScore = 1000;
    int _winningScore = 2000;
    int _winPoints = 20;
    int _actualScoreDifferential;
    int _lastScoreDifferential;
    float _timeToGameEnd;
    float _currentBlueRatio = 0.5f;
    Vector2 _restPosition;
    Tween? _currentBarProgressSequence;
    GameManager? _gameManager;

    ScorePlate _winScore = null!;
    ScorePlate _loseScore = null!;
    SceneObject _bar = null!;
    RectangleProgressBar _blueProgressBar = null!;
    RectangleProgressBar _yellowProgressBar = null!;
    SceneObject _centerLine = null!;
    Sprite _marker = null!;
    Picture _playerLeads = null!;
    Picture _opponentLeads = null!;
    Label _lead = null!;
    Sprite _finalGlow = null!;
    Particles _winBurst = null!;

    public TugOfWarMode currentMode { get; private set; }

    public ScoreBoardTimer timer { get; private set; } = null!;

    /// <summary>Shows both sides' points on the plates of this bar, not on those of the scoreboard.</summary>
    public void UsePlates(MatchSide own) => (own.Plate, own.Other.Plate) = (_winScore, _loseScore);

    /// <summary>
    /// The player's share of the rope once the bar has stopped moving. It is above 1 or below 0 if a lead is larger than the win requires.
    /// </summary>
    public float targetRatio { get; private set; } = 0.5f;

    /// <summary>The world position to which points fly.</summary>
    public Vector2 CenterLinePosition => _centerLine.WorldPosition;

    public void Init(GamePlayTutorialDriver? tutorialDriver, GameManager gameManager)
    {
        _gameManager = gameManager;
        timer.Init(gameManager);
        _restPosition = _bar.Position;
        if (tutorialDriver?.GetWinningBarScore() is { } score) SetWinningAndInitialScores(score, score / 2);
        else SetupBar();
    }

    public void SetWinningAndInitialScores(int aWinningScore, int anInitialScores)
    {
        (_startingScore, _winningScore) = (anInitialScores, aWinningScore);
        _winPoints = (aWinningScore - anInitialScores) / BarPointsPerPoint;
        SetupBar();
    }

    /// <summary>Stores a new lead. The bar moves later, when the animation of the points has ended.</summary>
    public void SetPointDifferential(float scoreBarReachTimeInSeconds, int newScoreDifferential)
    {
        if (newScoreDifferential == _actualScoreDifferential || _gameManager!.gsm.DidGameEnd()) return;
        _actualScoreDifferential = newScoreDifferential;
        _gameManager.gsm.MustWaitAnimationForGameEndPlayWillBeginWithDuration(scoreBarReachTimeInSeconds + 0.4f);
    }

    public void ApplyDeltaScoreDifferentialVisual(int deltaScoreDifferential)
    {
        _lastScoreDifferential += deltaScoreDifferential;
        var points = BarPoints(_lastScoreDifferential);
        _winScore.Set(points);
        _loseScore.Set(_winningScore - points);
        targetRatio = (_lastScoreDifferential + _winPoints) / (2f * _winPoints);
        Pull(deltaScoreDifferential);

        _currentBarProgressSequence?.Stop();
        _yellowProgressBar.UpdateInterval(_currentBlueRatio, targetRatio);
        _currentBarProgressSequence = _bar.TweenNumber(_currentBlueRatio, targetRatio, FromMatchSeconds(0.2f), ShowRatio)
            .Ease(Easing.InOutQuad).Delay(FromMatchSeconds(0.1f));
        UpdateTugOfWarMode();
    }

    public void UpdateTimeLeft(int timeLeft) => timer.SetTime(timeLeft);

    public void ShowPart(float part) => timer.ShowPart(part);

    public void SwitchToInfinityMode() => timer.SwitchToInfinityMode();

    /// <summary>Whether one side's lead is large enough to end the match.</summary>
    public bool IsPulledOver => Math.Abs(_actualScoreDifferential) >= _winPoints;

    /// <summary>Ends the match because the opponent has lost the tug of war.</summary>
    public void ForceOpponentLostTugOfWar() => TugOfWarOver(isWin: true);

    /// <summary>Ends play, because the rope is pulled over.</summary>
    public void End(bool isWin)
    {
        TugOfWarOver(isWin);
        (isWin ? _gameManager!.Opponent : _gameManager!.Own).Sender?.PlayerDidLoseWithTugOfWar();
    }

    /// <summary>The local player's points on the bar.</summary>
    public int GetCurrentScore() => BarPoints(_actualScoreDifferential);

    /// <summary>The local player's share of the rope, from 0 to 1.</summary>
    public float PlayersPart => (float)GetCurrentScore() / _winningScore;

    public int GetCurrentRedScore() => _winningScore - GetCurrentScore();

    protected override void OnCreated()
    {
        _loseScore = Object.Add("Opponent").Add(new ScorePlate { IsOwn = false });
        _winScore = Object.Add("Own").Add(new ScorePlate { IsOwn = true });
        var evenScores = Object.Add<SameSizeLabels>();
        evenScores.Add(_loseScore.scoreLabel);
        evenScores.Add(_winScore.scoreLabel);
        timer = Object.Add("Clock").Add<ScoreBoardTimer>();

        _bar = DesignSheet.Add(Object.Add("Rope"), "match/tug-frame", 960, 194).Object;
        DesignSheet.Add(_bar, "match/tug-opponent", 960, 194);
        // Mirror the strips, because the player pulls from the right.
        var strips = _bar.Add("Strips");
        strips.Scale = new(-1, 1);
        _blueProgressBar = strips.Add("Own").Add(new RectangleProgressBar { progressSprite = Host.Art["match/tug-own"] });
        _yellowProgressBar = strips.Add("Change").Add(
            new RectangleProgressBar { progressSprite = Host.Art["match/tug-own"].With(Look.Silhouette(Color.FromHex("#FFF8EC"))) });
        DesignSheet.Add(_bar, "match/tug-middle", 960, 194);
        _finalGlow = _bar.Add("Glow").Add(
            new Sprite { Picture = Host.Art["match/tug-frame"].With(Look.Silhouette(Color.White)), IsAdditive = true, Alpha = 0 });
        (_playerLeads, _opponentLeads) = (Host.Art["match/tug-marker-own"], Host.Art["match/tug-marker-opponent"]);
        _marker = DesignSheet.Add(_bar, "match/tug-marker-own", 960, 194);
        _centerLine = _marker.Object;
        _lead = ScoreBoard.AddLabel(_centerLine, "Lead", 960, 194, new() { Size = 28, Weight = FontWeight.Bold, Fill = ScoreBoard.Ink });
        _winBurst = _bar.Add("Burst").Add(new Particles
        {
            PlaysAtOnce = false,
            Pictures = [Host.Art["match/spark"]],
            Bursts = [(0, 60)],
            EmitterSize = new(5, 0.2f),
            Speed = (2, 6),
            Gravity = new(0, -6),
            Life = (0.7f, 1.4f),
            Spin = (-180, 180),
        });
    }

    protected override void OnFrame()
    {
        // A tutorial script can delay the end.
        if (_gameManager is not { gsm.tutorialAllowGameEnd: true } match || currentMode == TugOfWarMode.Regular || match.gsm.IsGameEnding())
            return;
        _timeToGameEnd -= Clock.Delta / RimvaleConstants.timeScaleCorrection;
        if (_timeToGameEnd > 0) return;
        var isWin = currentMode == TugOfWarMode.AboutToWin;
        var loser = isWin ? match.Opponent : match.Own;
        // A remote opponent's game reports when the opponent has lost. Don't wait forever for the report: that game may be tampered with.
        if ((loser.Player.ReportsOwnResults && _timeToGameEnd > -LongestWait)
            || !match.Opponent.Player.TryConfirmResult(match.Opponent.State.score, match.Own.State.score))
            return;
        End(isWin);
    }

    int BarPoints(int differential) => Math.Clamp(_startingScore + BarPointsPerPoint * differential, 0, _winningScore);

    void SetupBar()
    {
        _winScore.Set(_startingScore, atOnce: true);
        _loseScore.Set(_startingScore, atOnce: true);
        currentMode = TugOfWarMode.Regular;
        targetRatio = 0.5f;
        ShowRatio(0.5f);
    }

    void ShowRatio(float ratio)
    {
        _currentBlueRatio = ratio;
        _blueProgressBar.UpdateProgressAmount(ratio);
        _yellowProgressBar.UpdateInterval(ratio, targetRatio);
        _centerLine.Position = new(-_blueProgressBar.GetDelimiterX(out var angle), 0);
        _centerLine.Rotation = -angle;
        _marker.Picture = _lastScoreDifferential < 0 ? _opponentLeads : _playerLeads;
        _lead.SetText($"{Math.Abs(_lastScoreDifferential):+0;-0;0}");
    }

    /// <summary>Lets the bar jump in the direction in which the marker moves (left if the player gains), spring back and tremble.</summary>
    void Pull(int change)
    {
        var toward = change >= 0 ? -1 : 1;
        _bar.StopTweens();
        _bar.Position = _restPosition + new Vector2(Jump * toward, 0);
        // In real time, or a lesson that pauses the match would leave the bar displaced.
        _bar.TweenPosition(_restPosition, 0.8f).Ease(Easing.OutElastic).InRealTime();
        var strength = Math.Min(1, Math.Abs(change / 250f));
        _bar.Parent!.StopTweens();
        _bar.Parent!.Position = Vector2.Zero;
        _bar.Parent!.ShakePosition(new(15 * strength), 1.4f).InRealTime();
        _centerLine.PunchScale(new(0.3f), FromMatchSeconds(0.4f), swings: 2);
    }

    void UpdateTugOfWarMode()
    {
        var mode = _actualScoreDifferential >= _winPoints ? TugOfWarMode.AboutToWin
            : _actualScoreDifferential <= -_winPoints ? TugOfWarMode.AboutToLose
            : TugOfWarMode.Regular;
        if (mode != currentMode) _timeToGameEnd = 0;
        currentMode = mode;
    }

    void TugOfWarOver(bool isWin)
    {
        _gameManager!.gsm.GameOverWithTugOfWar(isWin, 0.75f);
        if (isWin) _winBurst.Play();
        else _centerLine.IsOn = false;
        _finalGlow.TweenAlpha(0.8f, 0.5f).Ease(Easing.InOutQuad).InRealTime()
            .Then(() => _finalGlow.TweenAlpha(0, 0.5f).InRealTime());
        _bar.TweenScale(1.075f, 4.5f).InRealTime();
    }
}
