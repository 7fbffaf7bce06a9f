namespace Rimvale.Game;

/// <summary>
/// The base of panels that cover the whole view. The menu hides itself for them, and returns as soon as they start to close.
/// </summary>
public abstract class WholeViewPanel : VaziRiza
{
    IDisposable? _cover;

    /// <summary>Returns where a point of the design sheet is on the screen.</summary>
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

    /// <summary>Adds a landscape image of the menu, which also fills wide windows.</summary>
    /// <param name="y">How much lower the image is than in the menu.</param>
    protected static void AddLand(Area on, string picture, float y, float strength = 1) =>
        Scenery.AddLand(on.Object, on.Object.Host.Art[picture], 0, y).Alpha = strength;
}
