/*
 * Drives the card panel, the deck and the collection page through presses and simulated input, and
 * checks the session, the decks and the requests that result. The constructor gives the player two
 * kinds of cards and the court o22, then creates the managers, which read that state. Changes show
 * in the session at once, while requests wait in the outbox, so tests that look at the server's
 * questions first run the game until the outbox is empty. Tests that need the whole page get it
 * from AddPage.
 */
using Rimvale.Rules.Catalogue;

namespace Rimvale.Game.Tests;

/// <summary>The collection as the player uses it, with a server that accepts every request.</summary>
public sealed class CollectionTests : IDisposable
{
    const string Magnet = "o50";
    const string Wind = "o14";
    const string Freezer = "o308";

    /// <summary>
    /// Loaded once for all tests of the class, because reading and refining the catalogue doesn't
    /// depend on a test.
    /// </summary>
    static readonly RG_VDDataHolder Configuration =
        RG_VDDataRefiner.RefineArchive(GameCatalogue.Load(Path.Combine(HostOptions.Headless.ContentFolder, "config")).ToArchive().Zip);

    readonly TestGame _game = new();
    readonly SceneObject _screen;

    public CollectionTests()
    {
        // The answer must carry the name of the request it belongs to, so the name is taken from
        // the question's body.
        _game.Server.Answer = static question =>
            (200, $"{{\"data\":{{\"{RequestOf(question)}\":{{\"status\":200,\"validationResult\":true,\"version\":1}}}}}}");
        // Each test installs a copy made by way of JSON, so a test that replaces the list of cards
        // leaves the shared configuration as it was.
        _game.Root.InstallConfiguration(RG_VDDataHolder.FromJson(Configuration.ToJson()));
        _game.Session.Rooms = [new() { room_id = "o22" }];
        _game.Session.HudInfo.coins = 1000;
        _game.Session.SessionCardDetails = [new() { card_id = Magnet, cards_count = 5 }, new() { card_id = Wind, cards_count = 1 }];
        _game.Root.IntializeAllManagers();
        _screen = _game.Host.Scenes.Persistent.Root.Screen("Screen").Object;
    }

    DeckManager Decks => _game.Root.Managers!.deckManager;

    string Deck => DeckManager.Join(Decks.SelectedDeck!);

    public void Dispose() => _game.Dispose();

    /// <summary>
    /// The page is built over several steps of the host, so the host runs until that is done and
    /// only then is the page shown.
    /// </summary>
    CardBallCollectionHandler AddPage()
    {
        var page = _screen.Get<Area>().Part("Page", View.Size.X, View.Size.Y).Object.Add(new CardBallCollectionHandler());
        _game.Host.RunUntil(page.Run(page.Build()));
        page.ShowPanel();
        return page;
    }

    /// <summary>
    /// Tells just two requests apart: whatever isn't an upgrade is answered as a deck update.
    /// </summary>
    static string RequestOf(Question question) => question.Body.Contains("upgradeCardLevel") ? "upgradeCardLevel" : "updateDeckInfo";

    [Fact]
    public void A_double_tap_upgrades_a_card_once_and_the_next_level_needs_more_copies()
    {
        var next = _game.Root.rgVDDataHolder.GetCardItemWithID(Magnet)!.GetNextUpgrade(1)!;
        var panel = _game.Root.OpenPanel(new CardInfoPanel(_game.Root.rgVDDataHolder.GetCardItemWithID(Magnet)!)).Object;
        _game.Host.RunFor(1);
        // No time passes between the two presses, so the second arrives before the panel can
        // redraw its button.
        panel.Press("Upgrade to level 2");
        // The second tap must do nothing.
        panel.Press("Upgrade to level 2");
        // The level, copies and coins are checked without running the host, so the upgrade must
        // apply before the server has answered.
        Assert.Equal((2, 5 - next.cardCount, 1000 - next.coinsCost),
            (_game.Session.GetCardLevel(Magnet), _game.Session.GetCardCount(Magnet), _game.Session.HudInfo.coins));

        // After the animation the panel shows the copies left against those that level 3 needs.
        _game.Host.RunFor(8);
        Assert.Contains($"{5 - next.cardCount}/{_game.Root.rgVDDataHolder.GetCardItemWithID(Magnet)!.GetNextUpgrade(2)!.cardCount}",
            panel.Texts());
        // Too few copies are left for level 3, so this press must change nothing and send nothing.
        panel.Press("Upgrade to level 3");
        _game.Host.RunFor(0.5f);
        Assert.Equal(2, _game.Session.GetCardLevel(Magnet));
        // A wrongly sent second request would still be waiting here, and the count below would
        // miss it.
        _game.RunUntil(() => _game.Root.Outbox.Waiting.Count == 0);
        Assert.Single(_game.Server.Questions, static question => question.Body.Contains("upgradeCardLevel"));
    }

    [Fact]
    public void An_upgrade_that_costs_too_much_changes_nothing_and_can_be_tried_again()
    {
        _game.Session.HudInfo.coins = 3;
        var panel = _game.Root.OpenPanel(new CardInfoPanel(_game.Root.rgVDDataHolder.GetCardItemWithID(Magnet)!)).Object;
        _game.Host.RunFor(1);
        // The second round shows that the panel accepts a press again after the popup was closed,
        // instead of staying locked.
        for (var i = 0; i < 2; i++)
        {
            panel.Press("Upgrade to level 2");
            _game.Host.RunFor(0.5f);
            RVPopupCanvas.Of(_game.Host).Object.FindBelow<StoreOutOfPanelInfo>()!.OnClose();
            _game.Host.RunFor(1);
        }
        Assert.Equal((1, 3), (_game.Session.GetCardLevel(Magnet), _game.Session.HudInfo.coins));
    }

    [Fact]
    public void The_deck_fills_empty_slots_rejects_cards_in_locked_ones_and_closes_gaps()
    {
        var deck = _screen.Get<Area>().Part("Deck").Object.Add(new CardDeckHandler(_game.Root));
        // Both owned cards are in the deck although no deck was saved: adding cards to open slots
        // needs no action by the player.
        Assert.Equal($"{Magnet},{Wind}", Deck);
        _game.Session.UpdateCardDetails(new(Freezer, 1));
        _game.Host.RunFor(0.5f);
        Assert.Equal($"{Magnet},{Wind},{Freezer}", Deck);
        Assert.Contains("FREEZER", deck.Object.Texts().Select(static text => text.ToUpperInvariant()));

        // The fourth slot unlocks with the court Market Square.
        deck.Select(_game.Root.rgVDDataHolder.GetCardItemWithID(Magnet)!);
        deck.Object.Press("Reach court 2");
        // The press on the locked slot must also end the waiting, or the card could still land in
        // the slot pressed next.
        Assert.False(deck.IsWaiting);
        Assert.Equal($"{Magnet},{Wind},{Freezer}", Deck);

        // Cards in slots 1 and 3 are saved without the gap, and loaded into slots 1 and 2.
        var slots = Decks.SelectedDeck!.slotsData;
        slots[1].cardId = "";
        Decks.Save(Decks.SelectedDeck);
        _game.RunUntil(() => _game.Root.Outbox.Waiting.Count == 0);
        Assert.Contains($"{Magnet},{Freezer}", _game.Server.Questions[^1].Body);
        // The new managers read their decks from here, where the saved text has no trace of the
        // empty slot.
        _game.Root.collection.Decks = [new() { deck_id = 1, deck = $"{Magnet},{Freezer}" }];
        _game.Root.InstallConfiguration(RG_VDDataHolder.FromJson(Configuration.ToJson()));
        _game.Root.IntializeAllManagers();
        Assert.Equal([Magnet, Freezer], Decks.SelectedDeck!.slotsData.Take(2).Select(static slot => slot.cardId));
    }

    [Fact]
    public void A_new_card_is_marked_even_if_it_went_into_the_deck_automatically()
    {
        var page = AddPage();
        Assert.DoesNotContain("New", page.Object.Texts());
        _game.Session.UpdateCardDetails(new(Freezer, 1));
        _game.Host.RunFor(0.5f);
        Assert.Contains(Freezer, Deck);
        Assert.Contains("New", page.Object.Texts());

        // Only the removal of the notification takes the mark away; being in the deck doesn't.
        _game.Session.removeCardNotificationFromList(Freezer, isCard: true);
        _game.Host.RunFor(0.1f);
        Assert.DoesNotContain("New", page.Object.Texts());
    }

    [Fact]
    public void A_card_stops_waiting_for_its_slot_when_the_player_leaves_the_page()
    {
        var page = AddPage();
        page.Object.FindBelow<CardDeckHandler>()!.Select(_game.Root.rgVDDataHolder.GetCardItemWithID(Magnet)!);
        // The handle is in use while the selected card waits for a slot. If hiding the page left
        // it so, it would still be held by a page that is no longer shown.
        Assert.False(_game.Root.AndroidNativeHandle.IsEmpty);
        page.HidePanel();
        Assert.True(_game.Root.AndroidNativeHandle.IsEmpty);
    }

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(3)]
    public void Random_input_always_leaves_a_valid_deck(int seed)
    {
        // With this many coins and seven copies of each card, random taps can lead to real
        // upgrades as well as swaps.
        _game.Session.HudInfo.coins = 100_000;
        _game.Session.SessionCardDetails =
            [.. Configuration.cardModelInfo.Where(static (_, place) => place % 2 == 0)
                .Select(static card => new CardsSessionInfo { card_id = card.CardID, cards_count = 7 })];
        AddPage();
        var (random, input) = (new Random(seed), new SimulatedInput(_game.Host));
        for (var i = 0; i < 150; i++)
        {
            // Both places are drawn even if only one is used, so a tap and a drag take the same
            // number of draws here.
            var (from, to) = (Place(), Place());
            if (random.Next(4) == 0) _game.Host.RunUntil(input.Drag(random.NextSingle() * 0.3f, from, to));
            else _game.Host.RunUntil(input.Tap(from));
            if (random.Next(6) == 0) input.Strike(Key.Back);
            // New cards arrive in the middle of the input, perhaps while another card waits for
            // its slot. The index needs a configuration of at least 48 cards.
            if (random.Next(20) == 0) _game.Session.UpdateCardDetails(new(Configuration.cardModelInfo[random.Next(48)].CardID, 3));
            _game.Host.RunFor(random.NextSingle() * 0.6f);
        }

        Assert.All(Decks.GetDeckDatas, deck =>
        {
            var cards = deck.slotsData.Where(static slot => slot.cardId is not (null or "")).ToList();
            // With only the court o22, three slots are open, so a valid deck has three different
            // cards. A card lost, doubled or put into the locked slot by a swap would fail here.
            Assert.Equal(3, cards.Select(static slot => slot.cardId).Distinct().Count());
            Assert.All(cards, slot => Assert.True(Decks.IsOpen(slot)));
        });

        Vector2 Place() => new(random.Next(200, 1900), random.Next(40, 960));
    }

    [Fact]
    public void The_selected_deck_is_saved_on_the_machine()
    {
        Decks.Select(Decks.GetDeckDatas[1]);
        // The server doesn't store this choice.
        _game.Session.UserProfile.selected_deck = 0;
        Assert.Equal("2", Decks.SelectedDeck!.code);
        // Notes opened anew under the same name must hold the choice, so it isn't kept in the
        // manager alone.
        Assert.Equal(2, new LocalNotes<DeckNotes>(_game.Root, "Decks").Known.selectedDeck);
    }

    /// <summary>
    /// Each row isolates one rule. In the second, o1 has 5 of 5 copies, o2 1 of 5 and o3 none, and
    /// this outranks the higher rarity of o3. In the third all have 1 of 5, so the epic o3 leads,
    /// and of the two common cards o5 wins by its level 2.
    /// </summary>
    [Theory]
    [InlineData("new", "o1,o2,o3,o4", "o1:1:0,o2:1:0,o3:1:0,o4:1:0", "o4", "o4,o3,o2,o1")]
    [InlineData("ready", "o1,o2,o3", "o1:1:5,o2:1:1,o3:1:0", "", "o1,o2,o3")]
    [InlineData("rarity, then level", "o1,o5,o3", "o1:1:1,o5:2:1,o3:1:1", "", "o3,o5,o1")]
    public void New_cards_come_first_and_the_others_are_sorted_by_copies_rarity_and_level(
        string _, string cards, string owned, string news, string order)
    {
        // The place gives the card's number: o1 and o5 are both common, so that a case can compare
        // cards by level alone.
        CARD_BALL_TYPE[] rarities =
            [CARD_BALL_TYPE.COMMON, CARD_BALL_TYPE.RARE, CARD_BALL_TYPE.EPIC, CARD_BALL_TYPE.LEGENDRAY, CARD_BALL_TYPE.COMMON];
        List<CardModel> all =
        [
            .. rarities.Select(static (rarity, index) => new CardModel
            {
                CardID = $"o{index + 1}", cardTypeEnum = rarity,
                cardUpgradeModels = [new(), new() { cardCount = 5 }, new() { cardCount = 5 }],
            }),
        ];
        _game.Root.rgVDDataHolder.cardModelInfo = all;
        _game.Session.SessionCardDetails =
        [
            .. owned.Split(',').Select(static card => card.Split(':'))
                .Select(static card => new CardsSessionInfo
                {
                    card_id = card[0], level = int.Parse(card[1]), cards_count = int.Parse(card[2])
                }),
        ];

        // The predicate marks the new card. With an empty text in news it matches none, and only
        // the other rules apply.
        var sorted = CardBallCollectionHandler.Sort(cards.Split(',').Select(id => all.Find(card => card.CardID == id)!), _game.Session,
            card => card.CardID == news);

        Assert.Equal(order, string.Join(',', sorted.Select(static card => card.CardID)));
    }
}
