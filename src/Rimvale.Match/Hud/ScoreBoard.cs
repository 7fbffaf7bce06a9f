namespace Rimvale.Match;

/// <summary>The plates and the clock at the upper edge. The scoreboard and the tug-of-war bar have the same.</summary>
static class ScoreBoard
{
    public static readonly Color Ink = Color.FromHex("#14213D");

    const float SmallestWords = 14;

    static readonly TextStyle Clock = new() { Size = 42, Weight = FontWeight.Bold, Fill = Ink, Slant = 8, TabularDigits = true };

    /// <summary>Makes the clock's face, the ring of the time that is left, and the time.</summary>
    public static (Sprite Face, Sprite Ring, Label Time) AddClock(SceneObject parent)
    {
        var face = DesignSheet.Add(parent, "match/clock-plate", 960, 92);
        var ring = DesignSheet.Add(face.Object, "match/clock-ring-full", 960, 92);
        ring.FillDirection = FillDirection.Clockwise;
        return (face, ring, AddLabel(face.Object, "Time", 960, 92, Clock));
    }

    public static Label AddLabel(SceneObject parent, string name, float x, float y, TextStyle style)
    {
        var it = parent.Add(name);
        it.WorldPosition = DesignSheet.At(x, y);
        return it.Add(new Label { Style = style });
    }

    /// <summary>Writes words. Where their language needs more room than there is, they get smaller.</summary>
    /// <param name="room">In points.</param>
    public static Label AddWords(SceneObject parent, string text, float x, float y, float room, TextStyle style)
    {
        var words = AddLabel(parent, "Words", x, y, style);
        words.Text = text;
        (words.Box, words.SmallestSize) = (new Vector2(room, 0) * DesignSheet.UnitsPerPoint, SmallestWords);
        return words;
    }
}

/// <summary>A number on a label that runs to its new value and swells on the way.</summary>
sealed class RunningNumber(Label label)
{
    const float Seconds = 0.25f;

    Tween? _run;
    float _shown;

    public int Value { get; private set; }

    public void Set(int value, bool atOnce = false)
    {
        _run?.Stop();
        Value = value;
        if (atOnce || !label.IsActiveInHierarchy)
        {
            Show(value);
            return;
        }
        _run = label.Object.TweenNumber(_shown, value, Seconds * RimvaleConstants.timeScaleCorrection, Show).Ease(Easing.OutQuad);
        label.Object.Scale = Vector2.One;
        label.Object.PunchScale(new(0.22f), Seconds * RimvaleConstants.timeScaleCorrection, swings: 1);
    }

    /// <summary>Writes the value again after the label showed something else.</summary>
    public void Refresh() => Set(Value, atOnce: true);

    void Show(float number)
    {
        _shown = number;
        label.SetText($"{(int)MathF.Round(number)}");
    }
}
