using Rimvale.Rules;

namespace Rimvale.Server.Tests;

/// <summary>Purchases in games that still show an old price, because it changed while they were open.</summary>
public sealed class SeenPricesTests : IDisposable
{
    const int Rich = 1_000_000;

    readonly TestServer _server = new();

    public void Dispose() => _server.Dispose();

    [Theory]
    [InlineData("upgrade")]
    [InlineData("copies for an upgrade")]
    [InlineData("ball")]
    [InlineData("deal")]
    [InlineData("event")]
    [InlineData("match")]
    public async Task Players_never_pay_more_than_the_price_that_they_saw(string purchase)
    {
        using var client = _server.Connect();
        var player = await client.AddPlayer();
        var (price, order) = await _server.Change(context => Find(context, purchase));
        await _server.Look(player, static state =>
        {
            (state.profile.scores.coins, state.profile.scores.cash, state.cards[0].cards_count) = (Rich, Rich, Rich);
            return state.deals = new([new DailyRewardsSessionItem { category_id = "paid1", entity_id = "oc1-50" }]) { day = 1 };
        });

        Assert.False(await Buy(price - 1));
        Assert.Equal((Rich, Rich, Rich), await _server.Look(
            player, static state => (state.profile.scores.coins, state.profile.scores.cash, state.cards[0].cards_count)));
        Assert.True(await Buy(price));

        async Task<bool> Buy(int seen) =>
            (bool)(await client.Ask(player, new QueryData(order(seen)).ConstructQuery()))["validationResult"]!;
    }

    [Fact]
    public async Task A_lost_match_costs_the_fee_that_was_valid_at_its_beginning()
    {
        using var client = _server.Connect();
        var player = await client.AddPlayer();
        var (fee, begin) = await _server.Change(static context => Find(context, "match"));
        await client.Ask(player, new QueryData(begin(fee)).ConstructQuery());
        await _server.Change(static context => context.Game.itemListInfo[0].Cost[0].Coins *= 2);
        await client.Send(player, new PendingGameResultRequest("m", is_lost: true));
        Assert.Equal(500 - fee, await _server.Look(player, static state => state.profile.scores.coins));
    }

    static (int Price, Func<int, StateUpdate> Order) Find(RequestContext context, string purchase)
    {
        var next = context.Game.GetCardItemWithID("o50")!.GetNextUpgrade(1)!;
        return purchase switch
        {
            "upgrade" => (next.coinsCost, seen => new UpgradeCardRequest(1, 50, seen, next.cardCount)),
            "copies for an upgrade" => (next.cardCount, seen => new UpgradeCardRequest(1, 50, next.coinsCost, seen)),
            "ball" => (context.Game.GetBallItemWithID("o82")!.PurchaseCostBallAvailable.Find(static offer => offer.sequence == 1)!.cost,
                static seen => new PurchaseBallCountRequest(82, 2, 1, seen)),
            "deal" => (Store.FindRow(context, "paid1")!.GetCost(0), static seen => new PurchaseDealRequest("paid1", false, 1, seen)),
            "event" => (context.Game.streakEventsInfo[0].cost, static seen => new EventEntryRequest("o85", event_id: "o1", gems: seen)),
            _ => (context.Game.itemListInfo[0].Cost[0].Coins,
                static seen => new GameStartRequest(22, "oc6", false, "50", 0, true, "bot-Ida", "m", 1, fee: seen)),
        };
    }
}
