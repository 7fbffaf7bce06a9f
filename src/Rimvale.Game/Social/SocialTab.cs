namespace Rimvale.Game;

/// <summary>
/// The content of a tab on the page of teams and friends. It is built when the player first opens the tab. If the tab is only for players
/// with a team, or only for those without one, it is removed when the player's team changes. <see cref="SocialPanel"/> has the list of all
/// tabs.
/// </summary>
public abstract class SocialTab : MenuPage
{
    public abstract Wording Name { get; }

    public abstract string Icon { get; }

    public override string panelName => RVConstants.TeamPanel;

    /// <summary>
    /// Returns the number on the tab's button: how many things in the tab need the player's attention. Called every second, on an instance
    /// that is never built.
    /// </summary>
    public virtual int CountNotices(MainGameHandler game) => 0;
}
