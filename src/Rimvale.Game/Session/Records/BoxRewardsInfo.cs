namespace Rimvale.Game;

/// <summary>A reward as it is shown to the player.</summary>
/// <param name="id">The id of the card, ball or box. It has no meaning for coins, gems and tickets.</param>
/// <param name="value">The amount, or how many copies.</param>
public sealed record BoxRewardsInfo(SG_REWARD_TYPE rewardType, string id, long value)
{
    /// <summary>The number of copies that the player's league has added.</summary>
    public int Bonus { get; init; }

    /// <summary>Whether the player didn't own the card or ball before.</summary>
    public bool IsNew { get; init; }
}
