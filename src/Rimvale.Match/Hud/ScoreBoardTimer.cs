/*
 * Draws a match clock from whole seconds and a ring fraction that its owner passes in; it keeps no
 * time itself. Init connects it to the start of a round, and SetTime and ShowPart then drive the
 * number and the ring. AnnounceRound freezes both on the coming round's duration until that start
 * event releases them. Red mode has no flag of its own: the visibility of the red disc is the
 * state.
 */
namespace Rimvale.Match;

/// <summary>
/// The clock of a match. It shows the remaining time as a number and as a ring. In the last seconds it grows, turns red and pulses.
/// </summary>
public sealed class ScoreBoardTimer : Component
{
    const int LastSeconds = 10;
    const int HapticSeconds = 3;
    const float LastSecondsScale = 1.12f;

    static readonly Color RedFace = Color.FromHex("#EF476F");
    static readonly Color Paper = Color.FromHex("#FFF8EC");

    Sprite _ring = null!;
    Sprite _redBg = null!;
    Sprite _warningFlash = null!;
    SceneObject _infinity = null!;
    GameManager? _gameManager;
    /// <summary>
    /// No clamped time equals -1, so the first SetTime always writes its text. No time is below it
    /// either, so a clock that starts at 8 turns red only at 7.
    /// </summary>
    int _currentDisplayedTime = -1;
    bool _isRoundToCome;

    public SceneObject Face { get; private set; } = null!;

    public Label timeTextLabel { get; private set; } = null!;

    public bool IsRed => _redBg.Object.IsOn;

    public void Init(GameManager gameManager)
    {
        _gameManager = gameManager;
        Listen(gameManager.gameEventManager.OnRoundDidBegin, BeginRound);
    }

    public void SetTime(int time)
    {
        if (_isRoundToCome) return;
        time = Math.Max(0, time);
        if (time == _currentDisplayedTime) return;
        // The early return above limits this to one pulse per changed second: 3, 2, 1 and 0.
        if (time <= HapticSeconds && IsActiveInHierarchy && _gameManager is { audioManager: var audio })
            audio.PlayHaptic(audio.hapticsConfig.endOfGameCountDown);
        // 75 becomes "1:15", and 5 becomes "0:05".
        timeTextLabel.SetText($"{time / 60}:{time % 60:00}");
        // Only a falling time counts, so a jump from 4 up to 9 causes no pulse.
        if (time <= LastSeconds && time < _currentDisplayedTime)
        {
            SwitchToRedMode(true);
            timeTextLabel.Object.Scale = Vector2.One;
            timeTextLabel.Object.PunchScale(new(0.25f), 0.3f * RimvaleConstants.timeScaleCorrection, swings: 1);
        }
        _currentDisplayedTime = time;
    }

    /// <summary>Shows on the ring how much of the round is left, from 0 to 1.</summary>
    public void ShowPart(float part)
    {
        if (!_isRoundToCome) _ring.Fill = Math.Clamp(part, 0, 1);
    }

    /// <summary>Shows the duration of the next round until the round begins.</summary>
    public void AnnounceRound(int time)
    {
        SwitchToRedMode(false);
        SetTime(time);
        ShowPart(1);
        // Set this last, because SetTime and ShowPart ignore their values while it is true.
        _isRoundToCome = true;
    }

    public void SwitchToInfinityMode()
    {
        _infinity.IsOn = true;
        timeTextLabel.Object.IsOn = false;
    }

    public void SwitchToRedMode(bool isRedMode)
    {
        // Callers may repeat a mode each second without restarting the scale tween.
        if (isRedMode == IsRed) return;
        Face.TweenScale(isRedMode ? LastSecondsScale : 1, 0.3f * RimvaleConstants.timeScaleCorrection).Ease(Easing.OutBack);
        _redBg.Object.IsOn = isRedMode;
        _ring.Picture = Host.Art[isRedMode ? "match/clock-ring-last" : "match/clock-ring-full"];
        timeTextLabel.Style = timeTextLabel.Style with { Fill = isRedMode ? Paper : ScoreBoard.Ink };
    }

    /// <summary>Flashes red, because a card has taken time off the clock.</summary>
    public void PlayKillTheClockAnimation()
    {
        _warningFlash.Object.IsOn = true;
        After(1.5f * RimvaleConstants.timeScaleCorrection, () => _warningFlash.Object.IsOn = false);
    }

    protected override void OnCreated()
    {
        (var face, _ring, timeTextLabel) = ScoreBoard.AddClock(Object);
        Face = face.Object;
        _redBg = AddDisc(face, "RedFace", 0.74f, RedFace);
        _warningFlash = AddDisc(face, "Warning", 1.15f, RedFace.WithAlpha(0.6f));
        _redBg.Object.Order = _warningFlash.Object.Order = 0;
        _infinity = ScoreBoard.AddLabel(face.Object, "Endless", 960, 90, timeTextLabel.Style with { Size = 64, Slant = 0 }).Object;
        _infinity.Get<Label>().Text = "∞";
        _infinity.IsOn = false;
    }

    static Sprite AddDisc(Sprite face, string name, float scale, Color color)
    {
        var disc = face.Object.Add(name);
        disc.Scale = new(scale);
        disc.IsOn = false;
        // The white silhouette keeps the face's shape and lets the colour tint it evenly.
        return disc.Add(new Sprite { Picture = face.Picture!.With(Look.Silhouette(Color.White)), Color = color });
    }

    void BeginRound(int tieRound)
    {
        // From here on, SetTime and ShowPart take effect again.
        _isRoundToCome = false;
        SwitchToRedMode(false);
    }
}
