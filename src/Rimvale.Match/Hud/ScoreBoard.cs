namespace Rimvale.Match;

/// <summary>Shared parts of the scoreboard and the tug-of-war bar, such as the clock.</summary>
static class ScoreBoard
{
    public static readonly Color Ink = Color.FromHex("#14213D");

    const float SmallestWords = 14;

    static readonly TextStyle Clock = new() { Size = 42, Weight = FontWeight.Bold, Fill = Ink, Slant = 8, TabularDigits = true };

    /// <summary>Adds a clock: its face, the ring that shows the remaining time, and the time as text.</summary>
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

    /// <summary>Adds a label. If the text is too wide in some language, it gets smaller.</summary>
    /// <param name="room">The maximum width, in points.</param>
    public static Label AddWords(SceneObject parent, string text, float x, float y, float room, TextStyle style)
    {
        var words = AddLabel(parent, "Words", x, y, style);
        words.Text = text;
        (words.Box, words.SmallestSize) = (new Vector2(room, 0) * DesignSheet.UnitsPerPoint, SmallestWords);
        return words;
    }
}

/// <summary>A number on a label. It counts up or down to a new value, and grows for a moment.</summary>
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
