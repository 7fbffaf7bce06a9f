namespace Rimvale.Game;

/// <summary>What lies below one of the tabs of the page of teams and friends. It is built when the player first comes to it, and lasts as long as the page.</summary>
public abstract class SocialTab : Component, IPlace
{
    /// <summary>What stands on the tab, and the picture before it.</summary>
    public abstract Wording Name { get; }

    public abstract string Icon { get; }

    /// <summary>The pictures without which it can't be seen. They are there before it is built.</summary>
    public virtual IEnumerable<string> Pictures => [];

    protected MainGameHandler game => field ??= MainGameHandler.Find(Host)!;

    /// <summary>Builds it. Between two steps the game goes on.</summary>
    public abstract IEnumerator<Wait> Build();

    /// <summary>It comes into sight, with the page or by its tab. Here it brings itself up to date.</summary>
    public virtual void ShowPanel() { }

    /// <summary>It leaves the sight.</summary>
    public virtual void HidePanel() { }
}
