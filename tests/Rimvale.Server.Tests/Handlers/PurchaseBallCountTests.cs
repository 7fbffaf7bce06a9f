/*
 * Orders copies of balls through the purchaseBallCount query and checks the reply, mostly together
 * with the player's saved balance. Each test adds a player, writes the starting balance straight
 * into the server's state with Look, and only then sends the order. Where the price depends on the
 * date, Pass moves the server's clock between these two steps. A refused order must leave the
 * balance as it was.
 */
using Rimvale.Rules;

namespace Rimvale.Server.Tests;

public sealed class PurchaseBallCountTests : IDisposable
{
    /// <summary>A seasonal ball: five copies cost 25 gems, and 30 % less during the season, whose last day is 6 January.</summary>
    const int Gingerbread = 107;

    /// <summary>
    /// xUnit creates a new instance of the class for each row, so no player, balance or clock
    /// change carries over to the next one.
    /// </summary>
    readonly TestServer _server = new();

    public void Dispose() => _server.Dispose();

    /// <summary>
    /// The sale price is 25 less 30 %, which is 17.5 and is charged as 18. A null cost means that
    /// the order must be refused.
    /// </summary>
    [Theory]
    [InlineData("the first copies in the season", 0, 0, 2, 18)]
    [InlineData("more in the season", 3, 0, 1, 18)]
    [InlineData("more after the season, ordered before its end", 3, 30, 1, 25)]
    [InlineData("the first copies after the season", 0, 30, 2, null)]
    public async Task A_ball_costs_its_current_price(string _, int copies, int daysLater, int type, int? cost)
    {
        using var client = _server.Connect();
        var player = await client.AddPlayer();
        await _server.Look(player, state =>
        {
            state.profile.scores.cash = 100;
            state.balls = copies == 0 ? [] : [new() { ball_id = $"o{Gingerbread}", level = 1, balls_count = copies }];
            return true;
        });
        _server.Pass(TimeSpan.FromDays(daysLater));

        var result = await client.Ask(player,
            $"{{purchaseBallCount(entity_id:{Gingerbread},type:{type},sequence:1){{validationResult,cost}}}}");

        Assert.Equal((cost is not null, cost), ((bool)result["validationResult"]!, (int?)result["cost"]));
        // A purchase adds five copies: 100 gems and 3 copies become 82 gems and 8 copies at the
        // sale price. A refusal changes neither number.
        Assert.Equal(
            (100 - (cost ?? 0), copies + (cost is null ? 0 : 5)),
            await _server.Look(player, static state => (state.profile.scores.cash, state.balls.Sum(static ball => ball.balls_count))));
    }

    [Theory]
    [InlineData("the first copies", 0)]
    [InlineData("more copies", 3)]
    public async Task An_order_from_the_last_second_of_a_season_that_returns_still_gets_the_sale_price(string _, int copies)
    {
        using var client = _server.Connect();
        var player = await client.AddPlayer();
        await _server.Look(player, state =>
        {
            state.profile.scores.cash = 100;
            state.balls = copies == 0 ? [] : [new() { ball_id = $"o{Gingerbread}", level = 1, balls_count = copies }];
            return true;
        });
        // The server's clock now stands two seconds after the end of 6 January, so the order
        // arrives when the season is already over.
        _server.Pass(new DateTimeOffset(2027, 1, 7, 0, 0, 2, TimeSpan.Zero) - _server.Now);

        var result = await client.Ask(player, new QueryData(new PurchaseBallCountRequest(Gingerbread, 2, 1, 18)).ConstructQuery());

        Assert.Equal((true, 18), ((bool)result["validationResult"]!, (int?)result["cost"]));
    }

    [Theory]
    [InlineData("an unknown ball", 1, 1, 1000)]
    [InlineData("the ball that is never sold", 85, 1, 1000)]
    [InlineData("an unknown offer", 82, 3, 1000)]
    [InlineData("too few coins", 82, 2, 179)]
    public async Task Balls_that_are_unknown_not_for_sale_or_too_expensive_cannot_be_bought(string _, int ball, int sequence, int coins)
    {
        using var client = _server.Connect();
        var player = await client.AddPlayer();
        await _server.Look(player, state => state.profile.scores.coins = coins);

        var result = await client.Ask(player, $"{{purchaseBallCount(entity_id:{ball},type:2,sequence:{sequence}){{validationResult}}}}");

        Assert.False((bool)result["validationResult"]!);
        Assert.Equal(coins, await _server.Look(player, static state => state.profile.scores.coins));
    }
}
