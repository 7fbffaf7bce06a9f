namespace Rimvale.Game;

/// <summary>
/// A page of the menu, or a <see cref="SocialTab"/>. The menu's pages are built when the menu opens, one after the other, and exist as long
/// as the menu does.
/// </summary>
public abstract class MenuPage : Component, IUIParent
{
    /// <summary>The page's name for analytics, and for the panels that were opened from it.</summary>
    public abstract string panelName { get; }

    /// <summary>The names of the images that are loaded before the page is built.</summary>
    public virtual IEnumerable<string> Pictures => [];

    protected MainGameHandler game => field ??= MainGameHandler.Find(Host)!;

    /// <summary>Builds the page in steps. The game continues between two steps, so that a long list doesn't block it.</summary>
    public abstract IEnumerator<Wait> Build();

    /// <summary>Called when the page becomes visible, after a click or while the player swipes. Pages refresh themselves here.</summary>
    public virtual void ShowPanel() { }

    /// <summary>Called when the page is no longer visible.</summary>
    public virtual void HidePanel() { }
}
