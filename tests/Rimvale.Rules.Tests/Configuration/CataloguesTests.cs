/*
 * Tests what the rules answer once a configuration is joined to a player: lookups, card order,
 * random cards, upgrades and unlocks. The constructor reads a new holder and hands it the fake
 * player, so the managers see what a test later adds to that player. xUnit creates the class anew
 * for each test, so changes to _holder and _player don't leak.
 */
using System.Text.Json;
using Xunit;

namespace Rimvale.Rules.Tests;

public class CataloguesTests
{
    /// <summary>
    /// Not the shared SampleConfiguration.Holder, because a test here writes to RGMasterValues and
    /// the constructor ties the holder to one player.
    /// </summary>
    readonly RG_VDDataHolder _holder = new SampleConfiguration().Read();
    readonly Player _player = new();

    public CataloguesTests() => _holder.IntializeAllManagers(_player);

    CardsManager Cards => _holder.cardsManager;

    [Fact]
    public void A_saved_configuration_is_equal_when_it_is_read_again() =>
        Assert.Equivalent(SampleConfiguration.Holder, RG_VDDataHolder.FromJson(SampleConfiguration.Holder.ToJson()), strict: true);

    [Fact]
    public void A_truncated_configuration_is_rejected() =>
        Assert.Throws<JsonException>(() => RG_VDDataHolder.FromJson(SampleConfiguration.Holder.ToJson().AsSpan(0, 1000)));

    [Fact]
    public void Lookups_do_not_change_the_configuration()
    {
        // The player's card must be added before the snapshot. A lookup that wrote these copies or
        // this level into the serialized models would make the two JSON texts differ.
        _player.Owns("o14", copies: 7, level: 3);
        var before = _holder.ToJson();
        Assert.Equal("o14", _holder.GetCardItemWithID("o14")!.CardID);
        Assert.Equal(["o14"], Ids(Cards.GetOwnedCards()));
        Assert.Null(_holder.GetCardItemWithID("o99"));
        Assert.NotNull(_holder.GetBallItemWithID("o82"));
        Assert.Equal(before, _holder.ToJson());
    }

    [Fact]
    public void Cards_are_sorted_with_owned_ones_first_and_then_by_rarity()
    {
        // The file has the cards o14 (common), o12 (epic) and o1 (common), in this order.
        _player.Owns("o12");
        _player.Owns("o1");

        // The owned o1 and o12 come first, common before epic, although the file has them the
        // other way round; o14 isn't owned and goes last.
        Assert.Equal(["o1", "o12", "o14"], Ids(Cards.GetCardsList()));
        // Here ownership doesn't matter: o12 drops out for its rarity and the unknown o99 is
        // skipped without an error.
        Assert.Equal(["o14", "o1"], Cards.GetCardsListWithType(["oc1-o14", "oc1-o12", "oc1-o99", "oc1-o1"], ["oc5-o5"]));
    }

    /// <summary>
    /// The player owns nothing here. Court o23 is last and offers o1; once o1 is drawn, the search
    /// falls back to o14. Without isNew there is no card to give unless isFree is set.
    /// </summary>
    [Theory]
    [InlineData(true, false, "", "o1")]
    [InlineData(true, false, "o1", "o14")]
    [InlineData(false, false, "", null)]
    [InlineData(false, true, "", "o1")]
    public void A_random_card_comes_from_the_last_court_with_a_suitable_card(bool isNew, bool isFree, string drawn, string? expected) =>
        Assert.Equal(expected, Cards.GetRandomCardsListWithType("oc5-o5", [drawn], isNew, "o22,o23", isFree)?.CardID);

    /// <summary>
    /// Level 1 needs 10 copies and 400 coins. If both are short, as with 9 and 399, the coins are
    /// reported. At level 2 no amount helps.
    /// </summary>
    [Theory]
    [InlineData(1, 10, 400, CardUpgradeState.Ready)]
    [InlineData(1, 9, 400, CardUpgradeState.CopiesShort)]
    [InlineData(1, 9, 399, CardUpgradeState.CoinsShort)]
    [InlineData(2, 99, 9999, CardUpgradeState.HighestLevel)]
    public void A_card_upgrade_requires_copies_and_coins(int level, int copies, long coins, CardUpgradeState state)
    {
        _player.Owns("o14", copies, level);

        Assert.Equal(state, _holder.GetCardItemWithID("o14")!.CheckUpgrade(level, copies, coins));
    }

    [Fact]
    public void Quests_and_challenges_appear_only_when_the_player_has_unlocked_them()
    {
        Assert.False(_holder.CanShowQuestButton());
        Assert.False(_holder.CanShowChallenges());

        (_holder.RGMasterValues.EnableQuest, _holder.RGMasterValues.challengeUnlockRoom) = (1, "oc6-o23");
        // The configuration alone isn't enough; the player's own progress must be there too.
        Assert.False(_holder.CanShowQuestButton());
        Assert.False(_holder.CanShowChallenges());

        _player.HasFinishedPowerCardTutorial = true;
        // The player's rooms hold bare ids, while the configuration has the qualified oc6-o23.
        _player.Rooms.Add("o23");
        Assert.True(_holder.CanShowQuestButton());
        Assert.True(_holder.CanShowChallenges());
    }

    [Fact]
    public void An_unknown_aim_guide_is_replaced_by_the_default() =>
        Assert.Equal("oc36-o330", _holder.GetAimGuideConfigModel("oc36-o1")!.code);

    static IEnumerable<string> Ids(IEnumerable<CardModel> cards) => cards.Select(card => card.CardID);

    sealed class Player : IPlayerState
    {
        public List<CardsSessionInfo> Cards { get; } = [];
        public HashSet<string> Rooms { get; } = [];
        public bool HasFinishedPowerCardTutorial { get; set; }

        /// <summary>
        /// Adds an entry even if the card is there already, and GetOwnedCard returns the first
        /// match, so a second call for one card doesn't change what is looked up.
        /// </summary>
        public void Owns(string card, int copies = 1, int level = 1) =>
            Cards.Add(new() { card_id = card, cards_count = copies, level = level });

        public CardsSessionInfo? GetOwnedCard(string cardId) => Cards.Find(card => card.card_id == cardId);
        public bool HasRoom(string roomId) => Rooms.Contains(roomId);
    }
}
