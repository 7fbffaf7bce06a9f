/*
 * Sends card upgrade requests through a test client and checks the player's stored state instead
 * of relying on the reply alone. Each test adds a player, uses Look to set coins and cards
 * directly, asks for the upgrade, then reads the state back through Look. Every test gets its own
 * server, which Dispose shuts down.
 */
namespace Rimvale.Server.Tests;

public sealed class UpgradeCardLevelTests : IDisposable
{
    readonly TestServer _server = new();

    public void Dispose() => _server.Dispose();

    /// <summary>
    /// Each row breaks one rule and leaves the rest ample, so 0 copies come with 1,000,000 coins;
    /// the text only labels the case.
    /// </summary>
    [Theory]
    [InlineData("a card that isn't owned", 301, 1, 1000, 1_000_000)]
    [InlineData("an unknown card", 1, 1, 1000, 1_000_000)]
    [InlineData("too few copies", 50, 1, 0, 1_000_000)]
    [InlineData("too few coins", 50, 1, 1000, 0)]
    [InlineData("the highest level", 50, 15, 1000, 1_000_000)]
    public async Task Card_upgrades_against_the_rules_are_refused(string _, int card, int level, int copies, int coins)
    {
        using var client = _server.Connect();
        var player = await client.AddPlayer();
        // The copy made by "with" keeps the old values even if the request changes the stored card
        // in place.
        var before = await _server.Look(player, state =>
        {
            state.profile.scores.coins = coins;
            state.cards = [new() { card_id = "o50", cards_count = copies, level = level }];
            return state.cards[0] with { };
        });

        var result = await client.Ask(player, $"{{upgradeCardLevel(type:1,entity_id:{card}){{status}}}}");

        Assert.Equal("""{"status":200,"validationResult":false}""", result.ToJsonString());
        Assert.Equal((coins, before), await _server.Look(player, static state => (state.profile.scores.coins, state.cards[0])));
    }

    [Fact]
    public async Task A_card_upgrade_costs_what_the_configuration_says()
    {
        using var client = _server.Connect();
        var player = await client.AddPlayer();
        await _server.Look(player, static state => (state.profile.scores.coins, state.cards[0].cards_count) = (1000, 100));
        // The price is for leaving level 1, so the player's first card must be o50 at level 1.
        var next = GameConfiguration.Load(Content.Root, DateTimeOffset.UtcNow).Game.GetCardItemWithID("o50")!.GetNextUpgrade(1)!;

        await client.Ask(player, "{upgradeCardLevel(type:1,entity_id:50){status}}");

        Assert.Equal(
            (1000 - next.coinsCost, 100 - next.cardCount, 2),
            await _server.Look(player, static state => (state.profile.scores.coins, state.cards[0].cards_count, state.cards[0].level)));
    }
}
