namespace Rimvale.Game;

/// <summary>A page of the menu. It is built before the player comes to it, and lasts as long as the menu does.</summary>
public abstract class MenuPage : Component, IUIParent
{
    /// <summary>The name by which analytics and the panels that were opened from here know the page.</summary>
    public abstract string panelName { get; }

    /// <summary>The pictures without which the page can't be seen. They are there before it is built.</summary>
    public virtual IEnumerable<string> Pictures => [];

    protected MainGameHandler game => field ??= MainGameHandler.Find(Host)!;

    /// <summary>Builds the page. Between two steps the game goes on, so that a long list doesn't hold it up.</summary>
    public abstract IEnumerator<Wait> Build();

    /// <summary>The page comes into sight, by a click or under the finger. Here it brings itself up to date.</summary>
    public virtual void ShowPanel() { }

    /// <summary>The page leaves the sight.</summary>
    public virtual void HidePanel() { }
}
