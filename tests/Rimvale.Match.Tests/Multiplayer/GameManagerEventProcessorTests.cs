/*
 * Plays a match against the bot, takes its log, and feeds the logged messages one by one to the
 * event processor of a second match. Both must end with the same score. Make gives the two matches
 * the same duration and cards, but the second has another seed and is marked as a replay, so
 * agreement has to come from the messages.
 */
namespace Rimvale.Match.Tests;

public class GameManagerEventProcessorTests
{
    /// <summary>
    /// Unique ids count from 1 in the order of the filtered list. Both sides get this same list.
    /// </summary>
    static readonly List<MultiplayerCardData> Cards =
        [.. ShippedCards.Configuration.cardModelInfo.Where(static card => card.type is CARD_TYPE.FART_CLOUD or CARD_TYPE.SAME_SPOT or CARD_TYPE.MULTIPLIER or CARD_TYPE.STREAK_MULTIPLIER)
            .Select(static (card, i) => CardDataUtils.GetMultiplayerCardData(card, upgradeIndex: 0, uniqueCardID: i + 1))];

    [Theory]
    [InlineData(3)]
    [InlineData(8)]
    public void A_match_that_is_done_again_message_by_message_ends_alike(int seed)
    {
        MultiplayerMatchLog log;
        using (var played = Make(seed))
        {
            played.Clumsiness = 0.08f;
            played.Begin();
            while (!played.State.DidGameEnd())
            {
                played.RunFor(2);
                // Plays at most one card every two simulated seconds, and none once time is up, so
                // that the log contains card messages as well as throws.
                if (!played.State.IsTimeUp()) played.Driver.Own.Hand.Cards.FirstOrDefault(static card => card.IsPressable())?.LocalActivate();
            }
            // Going through JSON makes sure that the second match uses only what a saved log
            // retains.
            log = MultiplayerMatchLog.FromJson(played.Driver.matchLog!.ToJson());
        }
        var (general, events) = (log.data.generalData, log.data.gameLogEvents);
        Assert.NotEmpty(general.usedLocalCards);
        Assert.NotEmpty(general.usedEnemyCards);

        using var match = Make(seed: 99, isReplay: true);
        var (state, next) = (match.State, 0);
        match.RunUntil(() =>
        {
            // Sends all events that are due, since several can fall between two checks, and next
            // makes sure that each is sent once. An event from second 3 of tie round 1 must not
            // run at second 3 of the first round, so its round has to be reached as well.
            for (; state.didBeginGame && next < events.Count && events[next].timestamp <= state.GetPlayTime() && events[next].tieRound <= state.currentTieRound; next++)
                match.Driver.eventProcessor.ProcessEvent(events[next].message, events[next].localPlayer ? match.Driver.Own : match.Driver.Opponent);
            return state.DidGameEnd();
        }, atMost: 200);
        Assert.Equal((general.localPlayerScore, general.enemyPlayerScore), (state.LocalPlayerState.score, state.EnemyPlayerState.score));
        Assert.Null(match.Driver.matchLog);
    }

    static PlayedMatch Make(int seed, bool isReplay = false) => new(seed, duration: 40, connect: (_, order) =>
    {
        (order.cardsDisabled, order.isReplay) = (false, isReplay);
        order.localPlayerCardDatas = order.enemyPlayerCardDatas = Cards;
        return new Adapter(order);
    });

    sealed class Adapter(GameStartParameters order) : DummyMetaGameAdapter(order)
    {
        public override CardModel? GetCardModelWithId(string cardId) => ShippedCards.Configuration.GetCardItemWithID(cardId);

        public override List<CardModel> GetLocalPlayerSelectedCardModels() => [.. Cards.Select(card => GetCardModelWithId(card.cCID!)!)];
    }
}
