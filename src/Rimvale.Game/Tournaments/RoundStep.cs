namespace Rimvale.Game;

/// <summary>One of the three steps that lead to the cup, with two lines of text about its round. The current step is golden.</summary>
sealed class RoundStep(int step) : Component, IUIParent
{
    static readonly string[] Names = ["tournament_qualifying", "tournament_opening", "tournament_weekend"];
    static readonly string?[] Icons = [null, "icons/whistle", "icons/crown"];
    static readonly TextStyle Line = TextStyles.Text with { Size = 26, Weight = FontWeight.SemiBold };

    Sprite _gold = null!;
    Label _upper = null!;
    Label _lower = null!;

    public float Height => Object.Get<Area>().Height;

    /// <param name="step">The number of the step, from 0.</param>
    public static RoundStep Build(IUIParent on, int step, float width, float height) =>
        on.Part(Names[step], width, height).Object.Add(new RoundStep(step));

    public void Show(bool isCurrent, Wording upper, Wording lower)
    {
        _gold.Object.IsOn = isCurrent;
        (_upper.Object.Get<TextLocalizer>().Wording, _lower.Object.Get<TextLocalizer>().Wording) = (upper, lower);
        _upper.Style = _lower.Style = Line with { Fill = isCurrent ? Palette.Ink : Palette.Paper };
    }

    protected override void OnCreated()
    {
        var width = Object.Get<Area>().Width;
        this.Picture("kit/tile-dusk").Filling();
        _gold = this.Picture("kit/tile-gold").Filling();
        if (Icons[step] is { } icon) this.Picture(icon, 108, 108).AtTop(step == 2 ? 0.19f * Object.Get<Area>().Height : 42);
        this.Words(Names[step], TextStyles.Heading with { Size = width / 8 }).Sized(width - 24, 52).AtBottom(98);
        _upper = this.Words("tournament_completed", Line).Sized(width - 32, 36).AtBottom(62);
        _lower = this.Words("tournament_completed", Line).Sized(width - 32, 36).AtBottom(26);
    }
}
