using System.Globalization;

namespace Rimvale.Match;

/// <summary>
/// The countdown before a round. At its end, it shows a closing text until <see cref="AllowTimerToFade"/> is called, because the other side
/// may not be ready yet. That call can also come before the end.
/// </summary>
public sealed class GameStartTimer : Component
{
    const int Beats = Sounds.CountdownBeats;

    /// <summary>The duration of a beat in match seconds. The countdown must keep in step with its sound.</summary>
    const float SecondsPerBeat = Sounds.SecondsPerCountdownBeat;

    const string Countdown = "Countdown";
    const float FadeTime = 0.5f;

    static readonly TextStyle Style = TextStyles.Heading with { Size = 220, OutlineWidth = 14, ShadowDrop = 10 };

    GameManager _gameManager = null!;
    Timelines _timelines = null!;
    Label _number = null!;
    Label _closingText = null!;
    Sprite _ring = null!;
    Action? _firstStageFinished;
    Action? _finalStageFinished;
    bool _isFading;

    public bool canFadeAnimation { get; private set; }
    public bool countDownAnimationFinished { get; private set; }

    public void Init(GameManager gameManager) => _gameManager = gameManager;

    /// <param name="firstStageFinished">Called when the countdown has run out.</param>
    /// <param name="finalStageFinished">Called when its closing text has faded.</param>
    public void StartTimer(Action? firstStageFinished, Action? finalStageFinished)
    {
        (_firstStageFinished, _finalStageFinished) = (firstStageFinished, finalStageFinished);
        Object.IsOn = true;
        _number.Object.IsOn = true;
        _closingText.Object.IsOn = false;
        _closingText.Alpha = 1;
        if (_gameManager.resourceManager.gameStartTimer is { } sound) _gameManager.audioManager.PlayOneShotSFX(sound, 1);
        _timelines.Play(Countdown).Then(CountDownAnimationFinished);
    }

    public void AllowTimerToFade()
    {
        canFadeAnimation = true;
        ConsiderFadingAnimation();
    }

    /// <summary>Cancels the countdown because no round will begin. Its callbacks aren't called any more.</summary>
    public void CallOff()
    {
        _timelines.Stop();
        _closingText.Object.StopTweens();
        Reset();
    }

    protected override void OnCreated()
    {
        Object.Add(new Canvas { Order = 1 });
        _ring = Object.Add("Ring").Add(new Sprite { Picture = Host.Art["match/hand-ring"] });
        _number = AddText("Number", "", Style);
        _closingText = AddText("Go", LocalizationManager.Of(Host).GetText("match_go"),
            Style with { Size = 260, Fill = Color.FromHex("#FFC93C") });
        _timelines = Object.Add<Timelines>().Add(Countdown, MakeCountdown());
        Object.IsOn = false;
    }

    Label AddText(string name, string text, TextStyle style) => Object.Add(name).Add(new Label { Text = text, Style = style });

    Timeline MakeCountdown()
    {
        const float Beat = SecondsPerBeat * RimvaleConstants.timeScaleCorrection;
        const float Instant = 1e-3f;
        var timeline = new Timeline(Beats * Beat);
        var sizes = new List<(float, System.Numerics.Vector2)>();
        var alphas = new List<(float, float)>();
        for (var beat = 0; beat < Beats; beat++)
        {
            var (start, end) = (beat * Beat, (beat + 1) * Beat);
            var text = (Beats - beat).ToString(CultureInfo.InvariantCulture);
            timeline.Call(start, () => PlayBeat(text));
            // Each number shrinks into place, rests, and fades out before the next one.
            sizes.AddRange([(start, new(1.9f)), (start + Beat * 0.25f, new(1)), (end - Instant, new(0.85f))]);
            alphas.AddRange([(start, 0), (start + Beat * 0.15f, 1), (end - Beat * 0.2f, 1), (end - Instant, 0)]);
        }
        return timeline.Scale(_number.Object, [.. sizes]).Alpha(_number, [.. alphas]);
    }

    void PlayBeat(string number)
    {
        _number.Text = number;
        SpreadRing(7);
        _gameManager.audioManager.PlayHaptic(_gameManager.audioManager.hapticsConfig.matchStartCountdown);
    }

    /// <summary>Shows a ring that spreads from the middle with each beat.</summary>
    void SpreadRing(float size)
    {
        const float Time = SecondsPerBeat * RimvaleConstants.timeScaleCorrection;
        _ring.Object.StopTweens();
        _ring.Object.Scale = new(1.5f);
        _ring.Alpha = 0.8f;
        _ring.Object.TweenScale(size, Time).Ease(Easing.OutCubic);
        _ring.TweenAlpha(0, Time);
    }

    void CountDownAnimationFinished()
    {
        SpreadRing(14);
        _number.Object.IsOn = false;
        _closingText.Object.IsOn = true;
        _closingText.Object.Scale = new(0.6f);
        _closingText.Object.TweenScale(1, 0.4f).Ease(Easing.OutBack);
        countDownAnimationFinished = true;
        _firstStageFinished?.Invoke();
        ConsiderFadingAnimation();
    }

    void ConsiderFadingAnimation()
    {
        if (!countDownAnimationFinished || !canFadeAnimation || _isFading) return;
        _isFading = true;
        _closingText.TweenAlpha(0, FadeTime * RimvaleConstants.timeScaleCorrection).Ease(Easing.InCubic).Then(FinalizeAnimationEnd);
    }

    void FinalizeAnimationEnd()
    {
        var finished = _finalStageFinished;
        Reset();
        finished?.Invoke();
    }

    void Reset()
    {
        Object.IsOn = false;
        canFadeAnimation = countDownAnimationFinished = _isFading = false;
        _firstStageFinished = _finalStageFinished = null;
    }
}
