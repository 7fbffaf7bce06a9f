namespace Rimvale.Game;

/// <summary>Opens full screens that aren't pages of the menu, one in the place of the other.</summary>
public sealed class UIManager(Host host)
{
    public PanelSwitcher panelSwitcher { get; } = new(host);

    /// <param name="path">The screen's template below "Prefabs/UI/Panels/", or its place below the main canvas.</param>
    /// <param name="isFirst">Whether the screen lies below the two uppermost things on the main canvas, or above all.</param>
    /// <param name="isLoadFromResources">Whether it is made of a template, or is there and only switched on.</param>
    /// <param name="parent">What it lies on; the main canvas when there is none.</param>
    public SceneObject CreateScreen(
        string path, bool isFirst = true, string identifier = "", bool isLoadFromResources = true, SceneObject? parent = null) =>
        panelSwitcher.LoadScreen(new(path, identifier, isLoadFromResources, parent), isFirst);
}

/// <summary>Which screen it is, and where it comes from.</summary>
public sealed record ScreenTraceClass(string Path, string Identifier, bool IsLoadFromResources, SceneObject? parentTransform);

/// <summary>Keeps one screen open, and knows which ones were.</summary>
public sealed class PanelSwitcher(Host host)
{
    const string Templates = "Prefabs/UI/Panels/";

    public SceneObject? CurrentScreenObject { get; private set; }

    public ScreenTraceClass? CurrentScreenInfo { get; private set; }

    public ScreenTraceClass? PreviousScreenInfo { get; private set; }

    /// <summary>The screens that were shown, the last one on top.</summary>
    public Stack<ScreenTraceClass> ScreenTraceStack { get; } = [];

    SceneObject Canvas => MainCanvas.Find(host)?.Object ?? throw new InvalidOperationException("There is no menu for the screen to lie on.");

    /// <summary>Shows a screen in the place of the one before.</summary>
    public SceneObject LoadScreen(ScreenTraceClass screen, bool isFirst)
    {
        var canvas = Canvas;
        (PreviousScreenInfo, CurrentScreenInfo) = (CurrentScreenInfo, screen);
        // A screen that is shown again is one step back, not two.
        if (PreviousScreenInfo?.Path == screen.Path) ScreenTraceStack.TryPop(out _);
        if (CurrentScreenObject.IfAlive() is { } last)
        {
            if (PreviousScreenInfo!.IsLoadFromResources) last.DestroyNow();
            else last.IsOn = false;
        }

        CurrentScreenObject = screen.IsLoadFromResources ? Create() : Find();
        ScreenTraceStack.Push(screen);
        return CurrentScreenObject;

        SceneObject Create()
        {
            var it = host.Templates.Create(Templates + screen.Path, screen.parentTransform ?? canvas);
            if (isFirst) it.Order = Math.Max(0, canvas.Children.Count - 2);
            return it;
        }

        SceneObject Find()
        {
            var it = canvas.Find(screen.Path) ?? throw new KeyNotFoundException($"The menu has no \"{screen.Path}\".");
            it.IsOn = true;
            return it;
        }
    }
}
