namespace Rimvale.Game;

/// <summary>
/// The collection page: the player's deck, their other cards, and the cards that they can still find on each court. A tile switches between
/// the cards and the balls.
/// </summary>
public sealed class CardBallCollectionHandler : MenuPage, IPointerClick
{
    const float FoundSize = 0.64f;
    const float FoundPitch = 208;
    const float HiddenSize = 0.58f;
    const float HiddenPitch = 188;

    /// <summary>The y position of the upper edge of the board with the found cards.</summary>
    const float FoundY = -196;
    /// <summary>The y position of the upper edge of the board with the courts.</summary>
    const float CourtsY = -484;
    /// <summary>Replaces <see cref="CourtsY"/> while the shelf of found cards is empty.</summary>
    const float OnlyCourtsY = -286;
    /// <summary>The visible height of the found cards above their board, in points.</summary>
    const float FoundHeight = 320;
    /// <summary>The visible height of the courts above their board, in points.</summary>
    const float CourtsHeight = 216;

    /// <summary>The y position of the found cards, relative to the middle of their scroll view.</summary>
    const float FoundRise = -4;
    /// <summary>The y position of the cards that are still to be found, relative to the middle of their scroll view.</summary>
    const float HiddenRise = 10;
    /// <summary>How far a card on its shelf rises when it is tapped.</summary>
    const float RaiseHeight = 8;

    /// <summary>The number of found cards that are created per frame while the page is being built.</summary>
    const int CardsAFrame = 4;

    readonly Dictionary<string, CardItem> _found = [];
    readonly List<(WagerGateWayInfo Court, Area Group)> _courts = [];
    Area _cards = null!;
    CardShelf _foundShelf = null!;
    Tint _foundTint = null!;
    CardShelf _courtShelf = null!;
    Tint _courtTint = null!;
    CardDeckHandler _deck = null!;
    BallShelves? _balls;
    CollectionSwitch _collectionSwitch = null!;
    CardItem? _raised;
    bool _isStale;

    public override string panelName => RVConstants.CardBallPanel;

    /// <summary>Whether the page has been built completely.</summary>
    public bool IsBuilt { get; private set; }

    public override IEnumerable<string> Pictures =>
    [
        "collection/shelf", "match/card-rack-own", "match/card-glow", "kit/tile-gold", "kit/tile-night", "kit/tile-sky",
        "kit/button-main", "kit/button-main-pressed", "kit/button-secondary", "kit/button-secondary-pressed",
        "cards/frame-common", "cards/frame-rare", "cards/frame-epic", "cards/frame-legendary", "cards/shadow", "cards/veil",
        "cards/level", "cards/copies-track", "cards/copies-fill", "cards/copies-fill-ready", "cards/copies-mark",
        "cards/copies-mark-ready", "icons/lock",
    ];

    /// <summary>
    /// Returns the found cards in the order of their shelf: new cards, then those with enough copies for an upgrade, then others with
    /// copies, then the rest. Each group is sorted by rarity, legendary cards first, and then by level, highest first.
    /// </summary>
    public static IEnumerable<CardModel> Sort(IEnumerable<CardModel> cards, GameSessionManager session, Func<CardModel, bool> isNew)
    {
        return cards.OrderBy(GroupOf).ThenBy(static card => PlaceOf(card.cardTypeEnum))
            .ThenByDescending(card => session.GetCardLevel(card.CardID));

        int GroupOf(CardModel card)
        {
            var copies = session.GetCardCount(card.CardID);
            if (isNew(card)) return 1;
            return card.GetNextUpgrade(session.GetCardLevel(card.CardID)) is { } next && copies >= next.cardCount ? 2 : copies > 0 ? 3 : 4;
        }
    }

    public override IEnumerator<Wait> Build()
    {
        // Subscribe first: the player may get a card while the page is being built.
        Listen(game.gameSessionManager.OnCollectionChanged, () => _isStale = true);
        // This layer behind the cards receives the taps beside them, which lower the raised card.
        var back = this.Part("Back", View.Cover.X, View.Cover.Y);
        back.TakesTouches = true;
        var glow = this.Picture("home/play-glow", 1720, 640).At(2, 240);
        glow.Alpha = 0.75f;

        _cards = this.Part("CardsSheet", View.Size.X, View.Size.Y);
        (_courtShelf, _courtTint) = AddShelf("Courts", CourtsY, CourtsHeight, isBefore: true);
        (_foundShelf, _foundTint) = AddShelf("Found", FoundY, FoundHeight, isBefore: false);
        yield return Wait.NextFrame;

        _deck = _cards.Part("Deck").Object.Add(new CardDeckHandler(game));
        _deck.OnCardClickEvent += Click;
        _deck.OnCardSelectedToSwapEvent += isWaiting =>
        {
            Lower();
            foreach (var tint in (Tint[])[_foundTint, _courtTint])
                tint.TweenColor(isWaiting ? Color.FromHex("#6F66A8") : Color.White, 0.15f).InRealTime();
        };
        _deck.OnDeckCardsUpdatedEvent += Arrange;
        _collectionSwitch = this.Part("Door", 224, 220).At(792, 198).Object.Add(new CollectionSwitch(game, TurnOver));
        yield return Wait.NextFrame;

        foreach (var cards in game.rgVDDataHolder.cardsManager.GetOwnedCards().Chunk(CardsAFrame))
        {
            foreach (var card in cards) MakeFound(card);
            yield return Wait.NextFrame;
        }
        Arrange();
        foreach (var court in game.rgVDDataHolder.itemListInfo)
        {
            AddCourt(court);
            PlaceCourts();
            yield return Wait.NextFrame;
        }
        IsBuilt = true;
    }

    public override void ShowPanel()
    {
        Lower();
        _foundShelf.Scroll.NormalizedPosition = new(0, 1);
        ShowNews();
        After(0.4f, () =>
        {
            if (_raised is not null || _balls is { Object.IsOn: true } || _deck.IsWaiting) return;
            if (_deck.Cards.FirstOrDefault(static card => card.IsReadyToUpgrade) is { } ready) Click(ready);
        });
    }

    /// <summary>
    /// Cancels the choice of a slot. Otherwise, the back key would still belong to it, and notices at home would wait for its end.
    /// </summary>
    public override void HidePanel() => _deck.Cancel();

    public void OnPointerClick(Pointer pointer)
    {
        _deck.Cancel();
        Lower();
    }

    protected override void OnFrame()
    {
        if (!_isStale || !IsBuilt) return;
        _isStale = false;
        var known = _found.Count;
        foreach (var card in game.rgVDDataHolder.cardsManager.GetOwnedCards()) MakeFound(card);
        Arrange();
        // The courts only show cards that haven't been found yet, so rebuild them after a find.
        if (_found.Count == known) return;
        foreach (var (_, group) in _courts) group.Object.Destroy();
        _courts.Clear();
        foreach (var court in game.rgVDDataHolder.itemListInfo) AddCourt(court);
        PlaceCourts();
    }

    static int PlaceOf(CARD_BALL_TYPE rarity) => rarity switch
    {
        CARD_BALL_TYPE.LEGENDRAY => 1,
        CARD_BALL_TYPE.EPIC => 2,
        CARD_BALL_TYPE.RARE => 3,
        CARD_BALL_TYPE.COMMON => 4,
        CARD_BALL_TYPE.UNCOMMON => 5,
        _ => 6,
    };

    (CardShelf Shelf, Tint Light) AddShelf(string name, float y, float height, bool isBefore)
    {
        var shelf = _cards.Part(name, View.Size.X, View.Size.Y).Object.Add(new CardShelf(y, height, isBefore));
        return (shelf, shelf.Object.Add(new Tint()));
    }

    bool IsNew(CardModel card) => game.gameSessionManager.IsBallOrCardUnlockedRecently(card.CardID, isCard: true);

    void MakeFound(CardModel card)
    {
        if (_found.ContainsKey(card.CardID)) return;
        var item = CardItem.Build(_foundShelf.Content, game, card, FoundSize, Click).AtLeft(0, FoundRise);
        item.Object.IsOn = false;
        _found.Add(card.CardID, item);
    }

    /// <summary>Puts the cards that aren't in the deck onto their shelf, in order.</summary>
    void Arrange()
    {
        var deck = _deck.currentDeckData?.slotsData.Select(static slot => slot.cardId).ToHashSet() ?? [];
        var cards = Sort(_found.Values.Select(static item => item.cardInfo), game.gameSessionManager, IsNew)
            .Where(card => !deck.Contains(card.CardID)).ToList();
        foreach (var item in _found.Values.Where(item => !cards.Contains(item.cardInfo))) item.Object.IsOn = false;
        var x = CardShelf.Begin;
        foreach (var card in cards)
        {
            var item = _found[card.CardID];
            var place = item.Object.Position;
            item.AtLeft(x, FoundRise);
            if (item.Object.IsOn && place != item.Object.Position)
            {
                var there = item.Object.Position;
                item.Object.Position = place;
                item.Object.StopTweens();
                item.Object.TweenPosition(there, 0.3f).Ease(Easing.InOutQuad).InRealTime();
            }
            else if (!item.Object.IsOn)
            {
                item.Object.IsOn = true;
                item.Appear(0);
            }
            x += FoundPitch;
        }
        _foundShelf.Length = x;
        _foundShelf.ClearNames();
        _foundShelf.AddName("found", CardShelf.Begin, x);
        // An empty shelf is hidden. The courts then move up, to the middle of the free space.
        _foundShelf.Object.IsOn = cards.Count > 0;
        _courtShelf.Object.Position = new(0, cards.Count > 0 ? 0 : OnlyCourtsY - CourtsY);
        ShowNews();
    }

    void ShowNews()
    {
        foreach (var item in _found.Values.Concat(_deck.Cards)) item.ShowNew(IsNew(item.cardInfo));
    }

    /// <summary>Adds a court's picture, with the cards of this court that the player hasn't found yet.</summary>
    void AddCourt(WagerGateWayInfo court)
    {
        var cards = game.rgVDDataHolder.cardModelInfo
            .Where(card => card.roomUnlock == court.QualifiedCode && !game.gameSessionManager.IsBoosterCardUnlocked(card.CardID))
            .OrderByDescending(static card => card.cardTypeEnum).ToArray();
        if (cards is []) return;
        var group = _courtShelf.Content.Part(court.ID, 227 + HiddenPitch * cards.Length, CourtsHeight + 72);
        var sign = group.Picture(game.menuResourceManagement.GetWagerGateWayAsset(court.ID).UnLockedSprite);
        sign.Object.Scale = new(0.37f);
        sign.Object.Position = new(120 - group.Width / 2, -4);
        for (var i = 0; i < cards.Length; i++)
            CardItem.Build(group, game, cards[i], HiddenSize, ShowDetails).At(347 + HiddenPitch * i - group.Width / 2, HiddenRise);
        _courts.Add((court, group));
    }

    void PlaceCourts()
    {
        var x = CardShelf.Begin;
        _courtShelf.ClearNames();
        foreach (var (court, group) in _courts)
        {
            group.AtLeft(x);
            _courtShelf.AddName(Wording.Plain($"{court.Name} +"), x, x + group.Width);
            x += group.Width + 57;
        }
        _courtShelf.Length = x;
        _courtShelf.Object.IsOn = _courts.Count > 0;
    }

    void Click(CardItem card)
    {
        if (_deck.IsWaiting)
        {
            _deck.Cancel();
            return;
        }
        var isInDeck = _deck.Cards.Contains(card);
        // A second tap lowers a card in the deck, but leaves other cards raised.
        if (card == _raised)
        {
            if (isInDeck) Lower();
            return;
        }
        Lower();
        _raised = card;
        var (words, color) = card.IsReadyToUpgrade ? ("upgrade", "main") : ("info", "secondary");
        (Wording, string, Action) details = (words, color, () => ShowDetails(card));
        if (isInDeck)
        {
            _deck.Raise(card, details);
            return;
        }
        card.Raise(RaiseHeight, details, ("use", "secondary", () => _deck.Select(card.cardInfo)));
        card.Object.Order = _foundShelf.Content.Object.Children.Count;
        _foundShelf.Scroll.Reveal(card.Object.Get<Area>());
    }

    void Lower()
    {
        if (_raised is not { } card) return;
        _raised = null;
        if (!card.IsAlive()) return;
        if (_deck.Cards.Contains(card)) _deck.Lower(card);
        else card.Lower();
    }

    void ShowDetails(CardItem card)
    {
        game.gameSessionManager.removeCardNotificationFromList(card.cardInfo.CardID, isCard: true);
        game.OpenPanel(new CardInfoPanel(card.cardInfo, card.Card));
        Lower();
        ShowNews();
    }

    /// <summary>Switches between the cards and the balls.</summary>
    public void TurnOver()
    {
        _deck.Cancel();
        Lower();
        _balls ??= this.Part("BallsSheet", View.Size.X, View.Size.Y).Object.Add(new BallShelves(game));
        _collectionSwitch.Object.Order = Object.Children.Count;
        var showsBalls = _collectionSwitch.LeadsToBalls;
        _collectionSwitch.LeadsToBalls = !showsBalls;
        Slide(_cards, !showsBalls, -1);
        Slide(_balls.Object.Get<Area>(), showsBalls, 1);
        if (showsBalls) _balls.Appear();
    }

    /// <summary>Slides the cards or the balls into view, or out of it: to the left if side is -1, to the right if it is 1.</summary>
    void Slide(Area sheet, bool isShown, int side)
    {
        const float Seconds = 0.25f;
        var away = new Vector2(side * Math.Max(Host.View.Window.X, View.Size.X), 0);
        sheet.Object.StopTweens();
        sheet.Object.IsOn = true;
        sheet.SubtreeIgnoresTouches = !isShown;
        if (isShown) sheet.Object.TweenPosition(Vector2.Zero, Seconds).Ease(Easing.OutCubic).InRealTime();
        else sheet.Object.TweenPosition(away, Seconds).Ease(Easing.InQuad).InRealTime().Then(() => sheet.Object.IsOn = false);
    }
}
