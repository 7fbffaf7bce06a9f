namespace Rimvale.Game;

partial class GameSessionManager
{
    /// <summary>
    /// Adds rewards to the player's state. If they come from the server, call this as soon as the response arrives, and not from the screen
    /// that shows them: the player may have closed it by then.
    /// </summary>
    /// <param name="source">What the rewards were granted for, as named in analytics.</param>
    /// <param name="isNotRequiredToUpdateUI">
    /// Whether the top bar keeps showing the old amounts until <see cref="UpdateHUDUI"/> is called.
    /// </param>
    /// <returns>The rewards, in the order in which they are shown.</returns>
    public IReadOnlyList<BoxRewardsInfo> AddRewards(MatchRewards rewards, string source, bool isNotRequiredToUpdateUI = false)
    {
        var (balls, cards) = (ReadItems(rewards.balls), ReadItems(rewards.cards));
        List<BoxRewardsInfo> shown =
        [
            .. rewards.coins > 0 ? [new(SG_REWARD_TYPE.COINS, "", rewards.coins)] : Array.Empty<BoxRewardsInfo>(),
            .. rewards.gems > 0 ? [new(SG_REWARD_TYPE.CASH, "", rewards.gems)] : Array.Empty<BoxRewardsInfo>(),
            .. rewards.tickets > 0 ? [new(SG_REWARD_TYPE.TICKET, "", rewards.tickets)] : Array.Empty<BoxRewardsInfo>(),
            .. from ball in balls where Configuration.GetBallItemWithID(ball.Id) is not null
                select new BoxRewardsInfo(SG_REWARD_TYPE.BALL, ball.Id, ball.Count) { IsNew = !IsBallUnlocked(ball.Id) },
            .. from card in cards where Configuration.GetCardItemWithID(card.Id) is not null
                select new BoxRewardsInfo(SG_REWARD_TYPE.CARD, card.Id, card.Count) { IsNew = !IsBoosterCardUnlocked(card.Id) },
        ];
        // Add each currency separately, because quests and analytics only get one per call.
        if (rewards.coins > 0)
            UpdateHUDValues(rewards.coins, 0, 0, isDeduction: false, source, "coins", isNotRequiredToUpdateUI: isNotRequiredToUpdateUI);
        if (rewards.gems > 0)
            UpdateHUDValues(0, rewards.gems, 0, isDeduction: false, source, "gems", isNotRequiredToUpdateUI: isNotRequiredToUpdateUI);
        SpecialStats.challenge_tickets += rewards.tickets;
        foreach (var (id, count) in balls) UpdateBallDetails(new(id, count));
        foreach (var (id, count) in cards) UpdateCardDetails(new(id, count));
        return shown;

        static List<(string Id, int Count)> ReadItems(string items) =>
        [
            .. Codes.SplitItems(items, static item => Log.Warning($"A reward contains \"{item}\", which isn't an item."))
                .Select(static item => (SessionReader.AddPrefix(item.Id), item.Count)),
        ];
    }
}
