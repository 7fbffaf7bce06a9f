namespace Rimvale.Match;

/// <summary>
/// The plate of one side at the upper edge, with the points that it shows. The scoreboard and the tug-of-war bar both have two; whoever wants
/// to do something to a side's points asks <see cref="HUDManager.PlateOf"/> for the one that is seen.
/// </summary>
public sealed class ScorePlate : Component
{
    const string Hidden = "00";

    // Real seconds.
    const float Shut = 0.2f;
    const float Open = 1;

    static readonly TextStyle Score = TextStyles.Heading with { Size = 96, EvenDigits = true };

    RunningNumber _number = null!;
    Sprite _plate = null!;
    Sprite _stain = null!;
    Routine? _blinking;
    int _hidden;

    public required bool isEnemy { get; init; }

    public Label scoreLabel { get; private set; } = null!;

    /// <summary>Whether nobody may read it.</summary>
    public bool IsHidden => _hidden > 0;

    public void Set(int points, bool atOnce = false)
    {
        _number.Set(points, atOnce || IsHidden);
        if (IsHidden) scoreLabel.Text = Hidden;
    }

    /// <summary>Stains it as long as cards take points from this side or bring it some.</summary>
    public void Stain(Color? color)
    {
        _stain.Object.IsOn = color is not null;
        if (color is { } stain) _stain.Color = stain.WithAlpha(0.75f);
    }

    /// <summary>Shows whether somebody has bitten a piece out of it.</summary>
    public void ShowBitten(bool isBitten)
    {
        _plate.Picture = Host.Art[(isBitten, isEnemy) switch
        {
            (true, true) => "effects/score-plate-bitten",
            (true, false) => "effects/score-plate-bitten-own",
            (false, true) => "match/score-plate-opponent",
            (false, false) => "match/score-plate-own",
        }];
        if (isBitten) _plate.Object.PunchRotation(3, 0.4f * RimvaleConstants.timeScaleCorrection, swings: 3);
    }

    /// <summary>Hides the number. It comes back when as many have let go of it as have hidden it.</summary>
    public void IncrementWildImageMode()
    {
        if (_hidden++ > 0) return;
        _number.Refresh();
        scoreLabel.Text = Hidden;
        _blinking = Run(Blink());
    }

    public void DecrementWildImageMode()
    {
        if (--_hidden > 0) return;
        _hidden = 0;
        _blinking?.Stop();
        scoreLabel.IsOn = true;
        _number.Refresh();
    }

    protected override void OnCreated()
    {
        _plate = DesignSheet.Add(Object, isEnemy ? "match/score-plate-opponent" : "match/score-plate-own", isEnemy ? 834 : 1086, 81);
        _stain = _plate.Object.Add("Stain").Add(new Sprite { Picture = _plate.Picture!.With(Look.Silhouette(Color.White)) });
        _stain.Object.IsOn = false;
        // The clock covers the plate's inner end.
        scoreLabel = ScoreBoard.AddLabel(_plate.Object, "Score", isEnemy ? 806 : 1114, 77, Score);
        scoreLabel.Box = new Vector2(138, 0) * DesignSheet.UnitsPerPoint;
        scoreLabel.SmallestSize = 40;
        _number = new(scoreLabel);
    }

    IEnumerator<Wait> Blink()
    {
        while (true)
        {
            scoreLabel.IsOn = false;
            yield return Wait.RealSeconds(Shut);
            scoreLabel.IsOn = true;
            yield return Wait.RealSeconds(Open);
        }
    }
}
