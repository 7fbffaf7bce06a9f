namespace Rimvale.Game;

/// <summary>The dots below tiles, one of which shows where the player is.</summary>
sealed class PageDots : Component, IPlace
{
    const float Small = 20;
    const float Wide = 48;

    readonly List<(Area Area, Sprite Here, Sprite Other)> _dots = [];

    public static PageDots Build(IPlace on)
    {
        var row = on.Row(12).Sized(600, Small);
        row.Along = Align.Center;
        return row.Object.Add(new PageDots());
    }

    /// <summary>Shows where the player is, from 1.</summary>
    public void Show(int count, int current)
    {
        while (_dots.Count < count)
        {
            var dot = this.Part("Dot", Small, Small);
            _dots.Add((dot, dot.Picture("kit/page-dot-current"), dot.Picture("kit/page-dot")));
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
