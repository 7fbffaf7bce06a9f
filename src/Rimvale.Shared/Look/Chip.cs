namespace Rimvale.Shared;

/// <summary>A dark plate with an icon and a number, such as the player's coins.</summary>
public sealed class Chip : Component, IUIParent
{
    const float CountSeconds = 0.6f;

    long? _amount;
    long _shown;
    Tween? _count;
    Tween? _hop;

    public required Label Label { get; init; }

    public required Sprite Icon { get; init; }

    /// <summary>The next chip to the left. It moves aside when this one gets wider.</summary>
    public Chip? Left { get; set; }

    public string Text
    {
        get => Label.Text;
        set
        {
            Label.Text = value;
            Fit();
        }
    }

    /// <summary>Shows an amount. The first one appears at once; later, the number runs from the old amount to the new one.</summary>
    public void CountTo(long amount)
    {
        if (amount == _amount) return;
        var isFirst = _amount is null;
        _amount = amount;
        _count?.Stop();
        var from = _shown;
        Show(amount);
        Fit();
        if (isFirst) return;
        Show(from);
        _count = Object.TweenNumber(0, 1, CountSeconds, part => Show(part < 1 ? from + (long)((amount - from) * (double)part) : amount))
            .Ease(Easing.OutCubic)
            .InRealTime();
        if (amount > from) Hop();
    }

    /// <summary>Enlarges the icon for a moment, for instance when coins arrive at it.</summary>
    public void Hop()
    {
        _hop?.Stop();
        Icon.Object.Scale = new(1.25f);
        _hop = Icon.Object.TweenScale(1, 0.25f).Ease(Easing.OutBack).InRealTime();
    }

    /// <summary>
    /// Widens the chip to the left until the text fits at its full size. Smaller digits would look like a smaller amount.
    /// </summary>
    void Fit()
    {
        var missing = Label.Object.Get<Area>().Width * (Label.Style.Size / Label.FindFittingSize() - 1);
        if (missing <= 0) return;
        var area = Object.Get<Area>();
        area.Width += missing;
        Object.Position -= new Vector2((1 - area.Pivot.X) * missing, 0);
        for (var other = Left; other is not null; other = other.Left) other.Object.Position -= new Vector2(missing, 0);
    }

    void Show(long amount)
    {
        _shown = amount;
        Label.SetText($"{amount:N0}");
    }
}
