namespace Rimvale.Game;

partial class GameSessionManager
{
    /// <summary>Books what the server granted, as soon as its answer is there. Screens only show it, for they may be closed by then.</summary>
    /// <param name="source">What it was granted for, as analytics call it.</param>
    public void TakeRewards(MatchRewards rewards, string source)
    {
        matchRewards = rewards;
        // Quests and analytics hear of one currency at a time.
        if (rewards.coins > 0) UpdateHUDValues(rewards.coins, 0, 0, isDeduction: false, source, "coins");
        if (rewards.gems > 0) UpdateHUDValues(0, rewards.gems, 0, isDeduction: false, source, "gems");
        foreach (var (id, count) in Codes.SplitItems(rewards.cards)) UpdateCardDetails(new(SessionReader.AddPrefix(id), count));
        foreach (var (id, count) in Codes.SplitItems(rewards.balls)) UpdateBallDetails(new(SessionReader.AddPrefix(id), count));
    }
}
