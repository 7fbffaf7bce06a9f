namespace Rimvale.Game;

/// <summary>The base of panels with something to read: a figure on the left, and a column beside it.</summary>
/// <param name="height">The panel's height, in points.</param>
public abstract class ReadingPanel(float width, float height) : VaziRiza
{
    // The size of the stage's picture, in points.
    const float StageWidth = 482;
    const float StageHeight = 722;

    protected static readonly TextStyle Small = TextStyles.Small with { Fill = Palette.DeepGrape, Size = 24, Weight = FontWeight.SemiBold };

    protected Area Sheet { get; private set; } = null!;

    /// <summary>The x position of the stage's middle.</summary>
    protected float StageX { get; private set; }

    protected void Build(Wording heading)
    {
        Sheet = this.Part("Sheet", width, height);
        Sheet.TakesTouches = true;
        Sheet.Picture("kit/panel-shadow").Filling(0, 16, 0, -16);
        Sheet.Picture("kit/panel").Filling();
        var scale = (height - 22) / StageHeight;
        StageX = -width / 2 + 6 + StageWidth * scale / 2;
        foreach (var name in (string[])["kit/panel-stage", "kit/panel-stage-rays"])
        {
            var stage = Sheet.Picture(name).At(StageX, 5);
            stage.Object.Scale = new(scale);
            if (name == "kit/panel-stage") stage.Color = Palette.Sky;
        }
        AddFigure();
        Sheet.Words(heading, TextStyles.Heading with { Size = 64, UpperCase = false }).Sized(400, 84).At(StageX - 44, -height / 2 + 70);
        Sheet.RoundButton("icons/cross", "danger", OnClose).At(width / 2 - 8, height / 2 - 8).IsCloseButton = true;
    }

    protected abstract void AddFigure();
}
