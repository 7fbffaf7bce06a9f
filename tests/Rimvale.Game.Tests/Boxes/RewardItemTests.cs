/*
 * Builds the tile of a card reward and checks that it follows a change of the player's cards
 * instead of keeping the level it was built with.
 */
namespace Rimvale.Game.Tests;

public sealed class RewardItemTests : IDisposable
{
    readonly TestGame _game = new();

    public void Dispose() => _game.Dispose();

    [Fact]
    public void A_card_in_the_list_of_rewards_shows_its_new_level_after_an_upgrade()
    {
        _game.Root.InstallConfiguration(ShippedCards.Configuration);
        var card = ShippedCards.Configuration.cardModelInfo[0].CardID;
        _game.Session.SessionCardDetails = [new() { card_id = card, level = 1, cards_count = 12 }];
        var screen = _game.Host.Scenes.Persistent.Root.Screen("Rewards");
        var tile = RewardItem.Build(screen, _game.Root, new(SG_REWARD_TYPE.CARD, card, 5), isTile: true);
        Assert.Contains("1", tile.Object.Texts());

        _game.Session.SessionCardDetails = [new() { card_id = card, level = 3, cards_count = 10 }];
        // The tile built above is kept, so only this notification and the frames run after it can
        // bring the new level into its texts.
        _game.Session.OnCollectionChanged.Listeners?.Invoke();
        _game.Host.RunFor(0.1f);
        Assert.Contains("3", tile.Object.Texts());
        Assert.DoesNotContain("1", tile.Object.Texts());
    }
}
