using System.Text;
using System.Text.Json;
using Rimvale.Rules;

namespace Rimvale.Server.Tests;

/// <summary>
/// The items that the store sells, and who can buy them. The test players are added on 1 January 2027, in the season of the lanterns.
/// </summary>
public sealed class StoreTests : IDisposable
{
    const int Item = PurchaseItemRequest.Item;
    const int Bundle = PurchaseItemRequest.Bundle;

    readonly TestServer _server = new();

    public void Dispose() => _server.Dispose();

    [Theory]
    [InlineData("coins", Item, "o1", "20", true)]
    [InlineData("coins for less", Item, "o1", "19", false)]
    [InlineData("a box", Item, "o10", "40", true)]
    [InlineData("a box that is too expensive", Item, "o13", "500", false)]
    [InlineData("coins that a video pays", Item, "o454", "0", false)]
    [InlineData("gems that a video pays", Item, "o455", "0", false)]
    [InlineData("a ball, which is sold elsewhere", Item, "o82", "0", false)]
    [InlineData("the first bundle", Bundle, "o1", "60", true)]
    [InlineData("the bundle of a court that isn't open yet", Bundle, "o2", "80", false)]
    [InlineData("a season's bundle", Bundle, "o3", "300", true)]
    [InlineData("a season's bundle before its start", Bundle, "o3", "300", false, -13)]
    [InlineData("a season's bundle, ordered in its last second", Bundle, "o3", "300", true, 5.50005)]
    [InlineData("a season's bundle after its end", Bundle, "o3", "300", false, 6)]
    public async Task Offered_items_are_sold_at_their_price(string _, int type, string code, string amount, bool isSold, double days = 0)
    {
        using var client = _server.Connect();
        var player = await client.AddPlayer();
        await _server.Look(player, static state => state.profile.scores.cash = 400);
        _server.Pass(TimeSpan.FromDays(days));

        Assert.Equal(isSold, await Buy(client, player, type, code, amount));
        Assert.Equal(isSold, await _server.Look(player, static state => state.profile.scores.cash) != 400);
    }

    [Fact]
    public async Task Gems_buy_more_coins_with_more_open_courts_and_all_courts_count_for_the_next_quest()
    {
        using var client = _server.Connect();
        var player = await client.AddPlayer();
        foreach (var (courts, coins) in new[] { (1, 500), (7, 2000), (10, 7000) })
        {
            await _server.Change(context =>
            {
                var state = context.Players.Find(player)!;
                (state.profile.scores.coins, state.profile.scores.cash) = (0, 20);
                state.rooms =
                    [.. context.Game.itemListInfo.Take(courts).Select(static court => new StageSessionInfo { room_id = court.ID })];
                // The first quest of the chain is claimed only now. The next one must count all courts that are already open.
                state.quests.quest = [new() { quest_id = "courts-2", progress = 2, goal = 2, claim_status = true }];
                new QuestOffers(context.Game, state, context.Now).Renew();
                Assert.Equal(courts - 1, state.quests.quest.Find(static quest => quest.quest_id == "courts-9")!.progress);
                return true;
            });
            Assert.True(await Buy(client, player, Item, "o1", "20"));
            Assert.Equal(coins, await _server.Look(player, static state => state.profile.scores.coins));
        }
    }

    [Fact]
    public async Task Deals_and_bundles_contain_more_coins_the_more_courts_are_open()
    {
        using var client = _server.Connect();
        var player = await client.AddPlayer();
        await _server.Change(context =>
        {
            var state = context.Players.Get(player);
            (state.profile.scores.trophies, state.profile.scores.cash) = (5000, 310);
            // This opens all courts for which the player already has enough trophies.
            state.ApplyDue(context.Game, context.Now);
            return true;
        });
        Assert.Equal((10, 2),
            await _server.Look(player, static state =>
                (state.rooms.Count, state.quests.quest.Find(static quest => quest.quest_id == "courts-2")!.progress)));

        Assert.True(await SetDeals(client, player, 0, "paid3 oc2-o1"));
        Assert.True(await BuyDeal(client, player, "paid3", 0));
        Assert.Equal(500 + 400 * 14, await _server.Look(player, static state => state.profile.scores.coins));
        Assert.True(await Buy(client, player, Bundle, "o3", "300"));
        Assert.True(await _server.Look(player, static state => state.profile.scores.coins) > 5000 * 14);
    }

    [Fact]
    public async Task A_bundle_is_sold_once_and_a_seasonal_bundle_once_per_season()
    {
        using var client = _server.Connect();
        var player = await client.AddPlayer();
        await _server.Look(player, static state => state.profile.scores.cash = 10_000);

        Assert.True(await Buy(client, player, Bundle, "o3", "300"));
        Assert.False(await Buy(client, player, Bundle, "o3", "300"));
        Assert.True(await _server.Look(player, static state =>
            state.balls.Find(static ball => ball.ball_id == "o106") is { balls_count: >= 2 } && state.profile.scores.coins > 5000));
        // Pretend that the player bought the bundle a year ago.
        await _server.Look(player, static state =>
            state.offer = [.. state.offer.Select(static bundle => bundle with { run = bundle.run - 31_536_000 })]);
        Assert.True(await Buy(client, player, Bundle, "o3", "300"));

        await client.Ask(player, """{updateOfferData(entity_id:"o1"){validationResult}}""");
        Assert.False(await Buy(client, player, Bundle, "o1", "60"));
    }

    [Theory]
    [InlineData("deals of the first court and the day's gift", true, "paid1 oc1-50", "paid2 oc3-82", "paid3 oc2-o1", "gift1 oc2-o1")]
    [InlineData("nothing but the gift", true, "gift1 oc2-o1")]
    [InlineData("the gift of another day", false, "gift7 oc2-o2")]
    [InlineData("a lucky deal in the first week", false, "lucky7 oc2-o2")]
    [InlineData("two gifts", false, "gift1 oc2-o1", "gift2 oc1-50")]
    [InlineData("the same row twice", false, "paid1 oc1-50", "paid1 oc1-50")]
    [InlineData("a deal of a court that isn't open yet", false, "paid5 oc1-50")]
    [InlineData("another currency", false, "paid3 oc2-o2")]
    [InlineData("a ball of a more expensive rarity", false, "paid2 oc3-104")]
    [InlineData("an unknown card", false, "paid1 oc1-7777")]
    [InlineData("an unknown row", false, "paid99 oc1-50")]
    public async Task Only_deals_that_the_configuration_allows_are_accepted(string _, bool isTaken, params string[] deals)
    {
        using var client = _server.Connect();
        var player = await client.AddPlayer();
        await _server.Look(player, static state => state.cards = [new() { card_id = "o50" }]);

        Assert.Equal(isTaken, await SetDeals(client, player, 0, deals));
        // Deals are only accepted once a day.
        Assert.Equal(!isTaken, await SetDeals(client, player, 0, "gift1 oc2-o1"));
    }

    [Fact]
    public async Task A_deal_can_be_bought_up_to_its_limit_and_a_gift_can_be_taken_once()
    {
        using var client = _server.Connect();
        var player = await client.AddPlayer();
        await _server.Look(player, static state =>
        {
            (state.cards, state.profile.scores.coins) = ([new() { card_id = "o50" }], 1000);
            return true;
        });
        _server.Pass(TimeSpan.FromDays(1));
        Assert.True(await SetDeals(client, player, 1, "paid1 oc1-50", "gift2 oc1-50"));

        Assert.True(await BuyDeal(client, player, "gift2", 1));
        Assert.False(await BuyDeal(client, player, "gift2", 1));
        for (var i = 0; i < 10; i++) Assert.True(await BuyDeal(client, player, "paid1", 1));
        Assert.False(await BuyDeal(client, player, "paid1", 1));
        Assert.Equal((15, 1000 - 10 * 20 - 45 * 10),
            await _server.Look(player, static state => (state.cards[0].cards_count, state.profile.scores.coins)));

        // An order from yesterday that arrives today buys nothing.
        _server.Pass(TimeSpan.FromDays(1));
        Assert.True(await SetDeals(client, player, 2, "paid1 oc1-50"));
        Assert.Equal("",
            (string?)(await client.Ask(player,
                """{onPurchaseDayReward(category_id:"paid1",is_claimed:false,day:1){rewardDetails}}"""))["rewardDetails"]);
    }

    [Fact]
    public async Task The_gift_of_a_day_can_only_be_taken_once_even_while_the_day_changes()
    {
        using var client = _server.Connect();
        var player = await client.AddPlayer();
        _server.Pass(TimeSpan.FromDays(3) - TimeSpan.FromSeconds(2));
        var taken = new List<bool>();
        for (var i = 0; i < 2; i++)
        {
            taken.Add(await SetDeals(client, player, 2, "gift3 oc2-o2") && await BuyDeal(client, player, "gift3", 2));
            taken.Add(await SetDeals(client, player, 3, "gift4 oc3-82") && await BuyDeal(client, player, "gift4", 3));
        }
        Assert.Equal([true, true, false, false], taken);
    }

    [Fact]
    public async Task Invalid_deals_are_not_logged_as_server_errors()
    {
        using var client = _server.Connect();
        var player = await client.AddPlayer();
        await Assert.ThrowsAsync<InvalidOperationException>(() =>
            SetDeals(client, player, """{"dailyrewards":[{"category_id":"gift1","entity_id":null}]}"""));
        Assert.Empty(_server.Log);
    }

    static async Task<bool> Buy(TestClient client, string player, int type, string code, string amount) => (bool)(await client.Ask(
        player,
        $$$"""{onPurchaseItem(type:{{{type}}},entity_id:"{{{code}}}",transaction_id:"a",receipt:"b",platform:2,amount:"{{{amount}}}",appVersion:"1",deviceModel:"PC",osVersion:"Linux"){validationResult}}"""))["validationResult"]!;

    static async Task<bool> BuyDeal(TestClient client, string player, string row, int day) => (bool)(await client.Ask(
        player,
        $$$"""{onPurchaseDayReward(category_id:"{{{row}}}",is_claimed:false,day:{{{day}}}){validationResult}}"""))["validationResult"]!;

    static Task<bool> SetDeals(TestClient client, string player, int day, params IEnumerable<string> deals)
    {
        var model = new DailyRewardsModel([.. deals.Select(static deal =>
            new DailyRewardsSessionItem { category_id = deal.Split(' ')[0], entity_id = deal.Split(' ')[1] })])
        {
            day = day
        };
        return SetDeals(client, player, JsonSerializer.Serialize(model));
    }

    static async Task<bool> SetDeals(TestClient client, string player, string json) => (bool)(await client.Ask(
        player,
        $$$"""{resetDailyReward(rewards_obj:"{{{Convert.ToBase64String(Encoding.UTF8.GetBytes(json))}}}"){validationResult}}"""))["validationResult"]!;
}
