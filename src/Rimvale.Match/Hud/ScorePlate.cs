namespace Rimvale.Match;

/// <summary>
/// The plate at the upper edge that shows one side's points. The scoreboard and the tug-of-war bar both have two. Use <see
/// cref="MatchSide.Plate"/> to get the visible one of a side.
/// </summary>
public sealed class ScorePlate : Component
{
    const string Hidden = "00";

    // A face that blinks covers a hidden score. These are the real seconds for which its eyes stay shut, stay open, and twitch when the
    // score changes.
    const float Shut = 0.15f;
    const float Open = 1.6f;
    const float Twitch = 0.5f;

    static readonly TextStyle Score = TextStyles.Heading with { Size = 96, TabularDigits = true };

    RunningNumber _number = null!;
    Sprite _plate = null!;
    Sprite _stain = null!;
    Sprite _face = null!;
    Routine? _blinking;
    int _hidden;

    public required bool IsOwn { get; init; }

    public Label scoreLabel { get; private set; } = null!;

    /// <summary>Whether the score is hidden.</summary>
    public bool IsHidden => _hidden > 0;

    public void Set(int points, bool atOnce = false)
    {
        _number.Set(points, atOnce || IsHidden);
        if (!IsHidden) return;
        scoreLabel.Text = Hidden;
        if (!atOnce) _blinking = Restart(Host.Art["effects/poker-face-twitch"], Twitch);
    }

    /// <summary>Colours the plate while cards take points from this side or give it some; null removes the colour.</summary>
    public void Stain(Color? color)
    {
        _stain.Object.IsOn = color is not null;
        if (color is { } stain) _stain.Color = stain.WithAlpha(0.75f);
    }

    /// <summary>Shows the plate with or without a piece bitten out of it.</summary>
    public void ShowBitten(bool isBitten)
    {
        _plate.Picture = Host.Art[(isBitten, IsOwn) switch
        {
            (true, false) => "effects/score-plate-bitten",
            (true, true) => "effects/score-plate-bitten-own",
            (false, false) => "match/score-plate-opponent",
            (false, true) => "match/score-plate-own",
        }];
        if (isBitten) _plate.Object.PunchRotation(3, 0.4f * RimvaleConstants.timeScaleCorrection, swings: 3);
    }

    /// <summary>
    /// Hides the number behind a poker face, until <see cref="DecrementWildImageMode"/> has been called as often as this method.
    /// </summary>
    public void IncrementWildImageMode()
    {
        if (_hidden++ > 0) return;
        _number.Refresh();
        scoreLabel.Text = Hidden;
        scoreLabel.IsOn = false;
        _face.Object.IsOn = true;
        _blinking = Restart(Host.Art["effects/poker-face-blink"], Shut);
    }

    public void DecrementWildImageMode()
    {
        if (--_hidden > 0) return;
        _hidden = 0;
        _blinking?.Stop();
        _face.Object.IsOn = false;
        scoreLabel.IsOn = true;
        _number.Refresh();
    }

    protected override void OnCreated()
    {
        _plate = DesignSheet.Add(Object, IsOwn ? "match/score-plate-own" : "match/score-plate-opponent", IsOwn ? 1086 : 834, 81);
        _stain = _plate.Object.Add("Stain").Add(new Sprite { Picture = _plate.Picture!.With(Look.Silhouette(Color.White)) });
        _stain.Object.IsOn = false;
        // The clock covers the plate's inner end.
        scoreLabel = ScoreBoard.AddLabel(_plate.Object, "Score", IsOwn ? 1114 : 806, 77, Score);
        scoreLabel.Box = new Vector2(138, 0) * DesignSheet.UnitsPerPoint;
        scoreLabel.SmallestSize = 40;
        _number = new(scoreLabel);
        _face = DesignSheet.Add(_plate.Object, "effects/poker-face", IsOwn ? 1118 : 802, 78);
        _face.Object.Scale = new(1.06f);
        _face.Object.IsOn = false;
    }

    /// <summary>Shows a picture of the face for a moment, and then the straight face that blinks.</summary>
    Routine Restart(Picture first, float seconds)
    {
        _blinking?.Stop();
        return Run(Blink());

        IEnumerator<Wait> Blink()
        {
            _face.Picture = first;
            yield return Wait.RealSeconds(seconds);
            while (true)
            {
                _face.Picture = Host.Art["effects/poker-face"];
                yield return Wait.RealSeconds(Open);
                _face.Picture = Host.Art["effects/poker-face-blink"];
                yield return Wait.RealSeconds(Shut);
            }
        }
    }
}
