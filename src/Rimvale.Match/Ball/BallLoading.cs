namespace Rimvale.Match;

/// <summary>The ring that fills where the local side's next ball will appear.</summary>
public sealed class BallLoading : Component
{
    const float OpenTime = 0.3f;
    const float RestTime = 0.2f;
    const float CloseTime = 0.1f;

    Picture _usual = null!;
    Picture _slow = null!;
    Tween? _scaling;
    Routine? _completion;
    float _loadingSeconds = 5;
    float _secondsPassed;

    public required SceneObject ringHolder { get; init; }

    /// <summary>The part of the ring that is full.</summary>
    public required Sprite CircularProgress { get; init; }

    public bool loading { get; private set; }

    /// <param name="matchSeconds">The time until the ring is full.</param>
    /// <param name="isSlow">Whether a card adds seconds to the wait. The ring then has another colour.</param>
    /// <param name="position">The spot of the ball.</param>
    public void StartLoading(float matchSeconds, bool isSlow, Vector2 position)
    {
        _completion?.Stop();
        _scaling?.Stop();
        Object.IsOn = ringHolder.IsOn = true;
        Object.WorldPosition = position;
        (_loadingSeconds, _secondsPassed, loading) = (matchSeconds, 0, true);
        CircularProgress.Fill = 0;
        CircularProgress.Picture = isSlow ? _slow : _usual;
        ringHolder.Scale = Vector2.Zero;
        _scaling = ringHolder.TweenScale(1, OpenTime * RimvaleConstants.timeScaleCorrection).Ease(Easing.OutBack);
    }

    /// <summary>Hides the ring at once, because a card shows something else in its place.</summary>
    public void Hide()
    {
        loading = false;
        _scaling?.Stop();
        Object.IsOn = false;
    }

    public static BallLoading Build(SceneObject side)
    {
        var it = side.Add("BallLoading");
        it.Depth = -0.1f;
        var ring = it.Add("Ring");
        // Draw the ring fainter than the ball that will appear in it.
        ring.Add(new Sprite { Picture = it.Host.Art["match/loading-ring"], Alpha = 0.5f });
        var progress = ring.Add("Progress");
        var loading = it.Add(new BallLoading
        {
            ringHolder = ring,
            CircularProgress = progress.Add(new Sprite
            {
                Picture = it.Host.Art["match/loading-ring-full"], FillDirection = FillDirection.Clockwise
            }),
        });
        it.IsOn = false;
        return loading;
    }

    protected override void OnCreated() =>
        (_usual, _slow) = (Host.Art["match/loading-ring-full"], Host.Art["match/loading-ring-late-full"]);

    protected override void OnFrame()
    {
        if (!loading) return;
        _secondsPassed = MathF.Min(_secondsPassed + Clock.Delta / RimvaleConstants.timeScaleCorrection, _loadingSeconds);
        CircularProgress.Fill = _secondsPassed / _loadingSeconds;
        if (_secondsPassed < _loadingSeconds) return;
        loading = false;
        _completion = After(RestTime * RimvaleConstants.timeScaleCorrection, Close);
    }

    void Close() =>
        _scaling = ringHolder.TweenScale(0.4f, CloseTime * RimvaleConstants.timeScaleCorrection).Then(() => Object.IsOn = false);
}
