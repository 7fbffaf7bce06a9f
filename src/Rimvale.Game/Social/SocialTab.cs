namespace Rimvale.Game;

/// <summary>
/// What lies below one of the tabs of the page of teams and friends. It is built when the player first comes to it, and lasts as long as the page, or as
/// long as the player is in the same team. <see cref="SocialPanel"/> has a line for each.
/// </summary>
public abstract class SocialTab : MenuPage
{
    /// <summary>What stands on the tab, and the picture before it.</summary>
    public abstract Wording Name { get; }

    public abstract string Icon { get; }

    public override string panelName => RVConstants.TeamPanel;

    /// <summary>How many things wait for the player here: the number on the tab. It is asked every second, also before anything is built.</summary>
    public virtual int CountNotices(MainGameHandler game) => 0;
}
