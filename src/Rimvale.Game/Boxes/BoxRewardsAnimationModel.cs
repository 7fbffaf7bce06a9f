namespace Rimvale.Game;

/// <summary>A box that is to be opened before the player's eyes.</summary>
/// <param name="boxType">The code of its type.</param>
/// <param name="rewards">What is in it, which the player has already; nothing as long as the server hasn't told.</param>
public sealed record BoxRewardsAnimationModel(string boxType, IReadOnlyList<BoxRewardsInfo>? rewards)
{
    /// <summary>The code of the court where it was won; empty for a box that belongs to none.</summary>
    public string courtID { get; init; } = "";

    /// <summary>What it is for, if it isn't the court's.</summary>
    public Wording? Reason { get; init; }

    /// <summary>Called when the player has seen everything and goes on.</summary>
    public Action? DestroyBoxAction { get; init; }
}
