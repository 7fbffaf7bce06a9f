namespace Rimvale.Game;

/// <summary>A clock with the time until an end. It is as wide as that takes, around its pivot.</summary>
public sealed class TimeLeft(MainGameHandler game, long end, string key, Label label, float room) : Component, IUIParent
{
    /// <summary>How much larger the clock is than the letters, and how far from them.</summary>
    const float ClockSize = 1.5f;
    const float Gap = 8;

    long _second = -1;

    public float Width => Object.Get<Area>().Width;

    /// <param name="on">What it lies on.</param>
    /// <param name="game">The game.</param>
    /// <param name="end">In seconds of the server's time.</param>
    /// <param name="key">The text that has the time in it; empty for the time alone.</param>
    /// <param name="style">Of the letters.</param>
    /// <param name="hasClock">Whether there is a clock before them.</param>
    public static TimeLeft Build(IUIParent on, MainGameHandler game, long end, string key, TextStyle style, bool hasClock = true)
    {
        var clock = hasClock ? ClockSize * style.Size : 0;
        var area = on.Part("Time", 0, 1.5f * style.Size);
        if (hasClock) area.Picture("icons/clock", clock, clock).AtLeft();
        var label = area.Text("", style);
        return area.Object.Add(new TimeLeft(game, end, key, label, hasClock ? clock + Gap : 0));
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
        // A text that has got longer is measured without the room that it had.
        var (area, width) = (Object.Get<Area>(), label.Sized(0, 0).Measure().X + 2);
        area.Width = room + width;
        label.Sized(width, area.Height).AtRight();
    }
}
