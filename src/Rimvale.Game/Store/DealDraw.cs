namespace Rimvale.Game;

/// <summary>
/// The random selection of a day's deals: up to three paid ones, for the courts that the player has reached, and a free one.
/// </summary>
/// <param name="rows">All possible deals.</param>
sealed class DealDraw(MainGameHandler game, IReadOnlyList<DailyRewardsContent> rows, Random random)
{
    const int PaidDeals = 3;

    public List<DailyRewardsSessionItem> Draw(int day)
    {
        var (deals, drawn, useless) = (new List<DailyRewardsSessionItem>(), new List<string>(), new List<DailyRewardsContent>());
        var left = game.gameSessionManager.Rooms.SelectMany(court => rows.Where(row => !row.IsGift && row.courtID == court.room_id))
            .ToList();
        while (deals.Count < PaidDeals && left.Count > 0)
        {
            var row = Choose(left);
            left.Remove(row);
            if (Fill(row, drawn) is not { } deal)
            {
                useless.Add(row);
                continue;
            }
            deals.Add(deal);
            // There is at most one paid ball a day.
            if (row.rewardType == SG_REWARD_TYPE.BALL) left.RemoveAll(static other => other.rewardType == SG_REWARD_TYPE.BALL);
        }
        // If there are too few deals, add cards that can't be upgraded any more.
        foreach (var row in useless)
            if (deals.Count < PaidDeals && Fill(row, drawn, canBeComplete: true) is { } deal)
                deals.Add(deal);
        var gifts = FindGifts(day);
        var given = gifts.Select(row => Fill(row, [])).Concat(gifts.Select(row => Fill(row, [], canBeComplete: true)));
        if (given.FirstOrDefault(static gift => gift is not null) is { } gift) deals.Add(gift);
        return deals;
    }

    /// <summary>Picks a row at random, by weight. The rows' percentages are rounded up, so their sum can exceed 100.</summary>
    DailyRewardsContent Choose(List<DailyRewardsContent> left)
    {
        var (sum, end) = ((float)left.Sum(static row => row.weight), 0f);
        var ends = left.ConvertAll(row => end = MathF.Ceiling(end + row.weight / sum * 100));
        var dice = random.Next(1, (int)end + 1);
        return left[ends.FindIndex(last => dice <= last)];
    }

    /// <summary>
    /// Returns the possible free deals of a day, in random order. For a player's first days, returns the one that is planned for the day.
    /// </summary>
    List<DailyRewardsContent> FindGifts(int day)
    {
        var planned = rows.Where(static row => row.dailyRewardsTableType == DailyRewardsTableType.SCHEDULED_FREE_REWARDS).ToList();
        if (day < planned.Count) return [planned[day]];
        var dice = random.Next(1, 101);
        var lucky = rows.Where(row => row.dailyRewardsTableType == DailyRewardsTableType.RANDOMIZED_REWARD
            && row.rangeChance is { } range && dice > range.startRange && dice <= range.endRange).ToArray();
        random.Shuffle(lucky);
        return [.. lucky];
    }

    /// <summary>Picks the item for one of the possible deals. Returns null if there is none for this player.</summary>
    /// <param name="drawn">The cards and balls of the other deals. The new one is added.</param>
    /// <param name="canBeComplete">
    /// Whether a card at its highest level can be picked, although the player has no use for more copies.
    /// </param>
    DailyRewardsSessionItem? Fill(DailyRewardsContent row, List<string> drawn, bool canBeComplete = false)
    {
        var thing = row.rewardType switch
        {
            SG_REWARD_TYPE.CARD => DrawCard(row, drawn, canBeComplete),
            SG_REWARD_TYPE.BALL => DrawBall(row),
            _ => "",
        };
        if (thing is null) return null;
        drawn.Add(thing);
        return new()
        {
            category_id = row.rewardIndexID ?? "",
            entity_id = row.rewardType switch
            {
                SG_REWARD_TYPE.CARD => $"{VDConstants.CARDS_CATEGORY}-{Codes.GetNumber(thing)}",
                SG_REWARD_TYPE.BALL => $"{VDConstants.BALLS_CATEORY}-{Codes.GetNumber(thing)}",
                _ => row.cardBallType,
            },
        };
    }

    string? DrawCard(DailyRewardsContent row, List<string> drawn, bool canBeComplete)
    {
        var (cards, courts) = (game.rgVDDataHolder.cardModelInfo, game.rgVDDataHolder.itemListInfo);
        var reached = courts.Take(row.IsGift
            ? game.gameSessionManager.Rooms.Count
            : courts.FindIndex(court => court.ID == row.courtID) + 1);
        List<string> without = canBeComplete ? drawn : [.. drawn, .. cards.Where(IsComplete).Select(static card => card.CardID)];
        var card = game.rgVDDataHolder.cardsManager.GetRandomCardsListWithType(
            row.cardBallType, without, row.isNew, string.Join(',', reached.Select(static court => court.ID)), row.IsGift, random);
        // For a free deal, this can be one of the excluded cards if there is no other. So check again whether the card is complete.
        return card is null || !canBeComplete && IsComplete(card) ? null : card.CardID;
    }

    bool IsComplete(CardModel card) =>
        game.gameSessionManager.IsBoosterCardUnlocked(card.CardID)
        && card.GetNextUpgrade(game.gameSessionManager.GetCardLevel(card.CardID)) is null;

    string? DrawBall(DailyRewardsContent row)
    {
        var balls = game.rgVDDataHolder.ballsListInfo.FindAll(ball => ball.type == row.cardBallType && !ball.iseventball);
        return balls is [] ? null : balls[random.Next(balls.Count)].BallID;
    }
}
