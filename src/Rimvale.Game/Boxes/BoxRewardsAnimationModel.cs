namespace Rimvale.Game;

/// <summary>A box whose opening is shown to the player.</summary>
/// <param name="boxType">The code of the box's type.</param>
/// <param name="rewards">The contents, which were already given to the player. Null if the server hasn't sent them yet.</param>
public sealed record BoxRewardsAnimationModel(string boxType, IReadOnlyList<BoxRewardsInfo>? rewards)
{
    /// <summary>The id of the court that the box belongs to, or empty if there is none.</summary>
    public string courtID { get; init; } = "";

    /// <summary>
    /// The text below the box's name. If null, the name of the box's court is shown there. Boxes without a court then have no text.
    /// </summary>
    public Wording? Reason { get; init; }

    /// <summary>Called when the screen has closed.</summary>
    public Action? DestroyBoxAction { get; init; }
}
