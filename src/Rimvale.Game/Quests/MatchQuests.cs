using System.Globalization;

namespace Rimvale.Game;

/// <summary>The counts of everything in a match that matters to quests. They are reported when the match is over.</summary>
public sealed class MatchQuests(MainGameHandler game)
{
    readonly Dictionary<(QuestEventType Type, QuestEventConditionType Condition, string Object, string Rarity), int> _counts = [];

    /// <summary>Counts what the player does in a match.</summary>
    public void Follow(GameManager match)
    {
        match.gameEventManager.OnCardActivated.Add(card =>
        {
            if (card.Side.IsOwn) CountCard(QuestEventType.PLAY_CARD, card.GetCannonicalCardId());
        });
        match.gameEventManager.OnBallResolved.Add((ball, result) =>
        {
            if (!ball.Side.IsOwn || !result.didScore) return;
            if (result.deltaLocalScore > 0) CountBasket(ball.baseScore);
            // A card that this basket has ended is still in the list.
            foreach (var card in match.Opponent.State.activeCards)
                if (card.IsAttackCard())
                    CountCard(QuestEventType.CARD_BREAKER, card.GetCannonicalCardId());
        });
    }

    /// <summary>Counts a card that the player has played or broken.</summary>
    public void CountCard(QuestEventType type, string card) => Count(
        type,
        QuestEventConditionType.CARDS,
        Codes.Qualify(VDConstants.CARDS_CATEGORY, card),
        Codes.Qualify(VDConstants.CARD_UPGRADE_CATEGORY, game.rgVDDataHolder.GetCardItemWithID(card)?.cardCattagoryType ?? ""));

    /// <summary>Counts an event that isn't about a certain card, ball or zone.</summary>
    public void Count(QuestEventType type) => Count(type, QuestEventConditionType.NONE, "", "");

    /// <summary>Counts a basket that the player has scored from a zone.</summary>
    public void CountBasket(int zone) =>
        Count(QuestEventType.SCORE_POINT, QuestEventConditionType.POINT_RANGE, zone.ToString(CultureInfo.InvariantCulture), "");

    /// <summary>Reports to the quests how a match against an opponent ended, and everything that was counted in it.</summary>
    /// <param name="coins">The coins that the player has won or lost.</param>
    /// <param name="ball">The id of the player's ball.</param>
    /// <returns>The quests that have progressed, without those that are hidden from the player.</returns>
    public IReadOnlyList<QuestMove> Report(bool hasWon, long coins, string ball)
    {
        var moves = game.questTaskHandler.UpdateQuests(() => ReportAll(hasWon, coins, ball));
        _counts.Clear();
        return !game.rgVDDataHolder.CanShowQuestButton() ? [] : [.. moves.Where(move => game.quests.IsSeen(move.Quest))];
    }

    void ReportAll(bool hasWon, long coins, string ball)
    {
        var quests = game.questTaskHandler;
        if (hasWon)
        {
            quests.ReportBall(QuestEventType.WIN_GAME, ball);
            quests.UpdateQuest(QuestEventType.WIN_CURRENCY, QuestEventConditionType.CURRENCIES, coins, VDConstants.GoldCoins);
        }
        quests.ReportBall(QuestEventType.COMPLETE_GAMES, ball);
        foreach (var kind in _counts.GroupBy(static count => (count.Key.Type, count.Key.Condition)))
        {
            var (type, condition) = kind.Key;
            quests.UpdateQuest(type, condition, kind.Sum(static count => count.Value), triggerAllAtNoCondition: true);
            if (condition == QuestEventConditionType.NONE) continue;
            foreach (var ((_, _, thing, rarity), count) in kind)
                quests.UpdateQuest(type, condition, count, thing, rarity, triggeraAtOnlyCondition: true);
        }
    }

    void Count(QuestEventType type, QuestEventConditionType condition, string thing, string rarity)
    {
        var key = (type, condition, thing, rarity);
        _counts[key] = _counts.GetValueOrDefault(key) + 1;
    }
}
