namespace Rimvale.Game;

/// <summary>The display of a countdown, usually with a clock icon. Its width adapts to the text, while its pivot stays in place.</summary>
public sealed class TimeLeft(MainGameHandler game, long end, string key, Label label, float room) : Component, IUIParent
{
    /// <summary>The size of the clock icon, relative to the font size.</summary>
    const float ClockSize = 1.5f;
    const float Gap = 8;

    long _second = -1;
    Area? _plate;
    float _edges;

    public float Width => Object.Get<Area>().Width;

    /// <param name="on">The parent.</param>
    /// <param name="end">The time at which the countdown ends, in seconds of the server's time.</param>
    /// <param name="key">The key of a text with a parameter for the time. Empty to show the time alone.</param>
    /// <param name="style">The style of the text.</param>
    /// <param name="hasClock">Whether there is a clock icon in front of the text.</param>
    public static TimeLeft Build(IUIParent on, MainGameHandler game, long end, string key, TextStyle style, bool hasClock = true)
    {
        var clock = hasClock ? ClockSize * style.Size : 0;
        var area = on.Part("Time", 0, 1.5f * style.Size);
        if (hasClock) area.Picture("icons/clock", clock, clock).AtLeft();
        var label = area.Text("", style);
        return area.Object.Add(new TimeLeft(game, end, key, label, hasClock ? clock + Gap : 0));
    }

    /// <summary>Makes the plate behind the countdown as wide as the text needs, also when the text gets longer.</summary>
    /// <param name="plate">The plate.</param>
    /// <param name="edges">The space on the left and on the right of the countdown, added up.</param>
    public TimeLeft Widen(Area plate, float edges)
    {
        (_plate, _edges) = (plate, edges);
        plate.Width = Width + edges;
        return this;
    }

    protected override void OnCreated() => Write();

    protected override void OnFrame() => Write();

    void Write()
    {
        var now = game.serverTimer.ServerTimeStamp;
        if (now == _second) return;
        _second = now;
        var left = game.timerManager.DisplayTimer(end - now);
        label.Text = key is "" ? left : new Wording(key, Parameter: left).In(LocalizationManager.Of(Host));
        // Measure the text without its old width, which may be too small for it now.
        var (area, width) = (Object.Get<Area>(), label.Sized(0, 0).Measure().X + 2);
        area.Width = room + width;
        label.Sized(width, area.Height).AtRight();
        if (_plate is not null) _plate.Width = area.Width + _edges;
    }
}
