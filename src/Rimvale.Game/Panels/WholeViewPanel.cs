namespace Rimvale.Game;

/// <summary>The base of panels that take the whole view. The menu makes room for them, and comes back as soon as they leave.</summary>
public abstract class WholeViewPanel : VaziRiza
{
    IDisposable? _cover;

    /// <summary>The place of a point of the design sheet.</summary>
    protected internal static Vector2 Place(float x, float y) => DesignSheet.OnScreen(x, y);

    protected internal override PlayUiAnimation MakeMotion() => new FadeMotion();

    public override void OnClose()
    {
        if (IsClosing) return;
        base.OnClose();
        Release(_cover);
    }

    protected override void OnCreated()
    {
        if (MainCanvas.Find(Host) is { } menu) _cover = DisposeAtEnd(menu.Covered.Take());
    }

    /// <summary>Draws a part of the valley. A wide window shows its mirror images on both sides.</summary>
    /// <param name="y">How much lower it lies than in the menu.</param>
    protected static void AddLand(Area on, string picture, float y, float strength = 1)
    {
        // Opaque ones overlap a little, or a line would be seen between them.
        var overlap = strength < 1 ? 0 : 1;
        for (var side = -1; side <= 1; side++)
        {
            var land = on.Picture(picture);
            land.Object.Position = Place(side * (land.Picture!.Size.X - overlap), y);
            (land.Alpha, land.IsMirrored) = (strength, side != 0);
        }
    }
}
