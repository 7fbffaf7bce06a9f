namespace Rimvale.Game;

/// <summary>
/// The content of a tab on the page of teams and friends. It is built when the player first opens the tab, and kept as long as the page, or
/// as long as the player is in the same team. <see cref="SocialPanel"/> has the list of all tabs.
/// </summary>
public abstract class SocialTab : MenuPage
{
    public abstract Wording Name { get; }

    public abstract string Icon { get; }

    public override string panelName => RVConstants.TeamPanel;

    /// <summary>
    /// Returns the number on the tab's button: how many things in the tab need the player's attention. Called every second, even before the
    /// tab is built.
    /// </summary>
    public virtual int CountNotices(MainGameHandler game) => 0;
}
