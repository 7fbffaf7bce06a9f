namespace Rimvale.Game;

/// <summary>The base of panels that take the whole view. The menu makes room for them, and comes back as soon as they leave.</summary>
public abstract class WholeViewPanel : VaziRiza
{
    IDisposable? _cover;

    protected internal override PlayUiAnimation MakeMotion() => new FadeMotion();

    public override void OnClose()
    {
        if (IsClosing) return;
        base.OnClose();
        Release(_cover);
    }

    protected override void OnCreated()
    {
        if (MainCanvas.Find(Host) is { } menu) _cover = Keep(menu.covered.Take());
    }
}
