namespace Rimvale.Game;

/// <summary>The dots below tiles or pages. The wide dot marks the current one.</summary>
sealed class PageDots : Component, IUIParent
{
    const float Small = 20;
    const float Wide = 48;

    readonly List<(Area Area, Sprite Here, Sprite Other)> _dots = [];

    /// <summary>Whether the dots are on a light background.</summary>
    public bool IsOnPaper { get; init; }

    public static PageDots Build(IUIParent on, bool isOnPaper = false)
    {
        var row = on.Row(12).Sized(600, Small);
        row.Along = isOnPaper ? Align.Start : Align.Center;
        return row.Object.Add(new PageDots { IsOnPaper = isOnPaper });
    }

    /// <summary>Shows a dot for each tile or page, and marks the current one.</summary>
    /// <param name="current">The number of the current tile or page, from 1.</param>
    public void Show(int count, int current)
    {
        while (_dots.Count < count)
        {
            var dot = this.Part("Dot", Small, Small);
            var (here, other) = (dot.Picture("kit/page-dot-current"), dot.Picture("kit/page-dot"));
            if (IsOnPaper) (here.Color, other.Alpha) = (Color.FromHex("#5B3C9C"), 0.4f);
            _dots.Add((dot, here, other));
        }
        for (var i = 0; i < _dots.Count; i++)
        {
            var (area, here, other) = _dots[i];
            area.Object.IsOn = i < count;
            area.Sized(i == current - 1 ? Wide : Small, Small);
            (here.Object.IsOn, other.Object.IsOn) = (i == current - 1, i != current - 1);
        }
    }
}
