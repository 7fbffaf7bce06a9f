using System.Globalization;

namespace Rimvale.Game;

/// <summary>The selected deck in its rack, with buttons to select another one.</summary>
public sealed class CardDeckHandler(MainGameHandler game) : Component, IUIParent
{
    const int Places = 6;
    const float Pitch = 214;
    const float CardsY = 256;
    const float RaiseHeight = 34;

    readonly List<DeckItem> _places = [];
    readonly List<(Sprite Tile, DeckData Deck)> _toggles = [];
    Area _cards = null!;
    Area _raised = null!;
    DragObject? _waiting;
    DeckItem? _under;
    BackEntry? _wayBack;
    bool _isStale;

    /// <summary>Raised when another deck is shown, or when the cards in the deck change.</summary>
    public event Action? OnDeckCardsUpdatedEvent;

    /// <summary>
    /// Raised with true when a card begins to wait until the player picks its slot, and with false when it no longer waits.
    /// </summary>
    public event Action<bool>? OnCardSelectedToSwapEvent;

    /// <summary>Raised when the player taps a card in the deck while no other card waits for a slot.</summary>
    public event Action<CardItem>? OnCardClickEvent;

    /// <summary>The deck that is shown, which is also the selected one.</summary>
    public DeckData? currentDeckData { get; private set; }

    /// <summary>Whether a card waits until the player picks its slot.</summary>
    public bool IsWaiting => _waiting is not null;

    DeckManager Decks => game.Managers!.deckManager;

    public IEnumerable<CardItem> Cards => _places.Select(static place => place.deckCardItem).OfType<CardItem>();

    /// <summary>Shows a card below the deck, where it waits until the player picks its slot.</summary>
    public void Select(CardModel card)
    {
        Cancel();
        _waiting = DragObject.Build(this, new DragObject(game, card, Hold, Drop, Cancel), new(88, -190));
        _wayBack = DisposeAtEnd(game.AndroidNativeHandle.Subscribe(nameof(DragObject), Cancel));
        SoundManager.Of(Host).playSound(SoundId.SOUND_ID_SFX_RIMVALE_SELECT_CARD);
        OnCardSelectedToSwapEvent?.Invoke(true);
    }

    /// <summary>Removes the card that waits for a slot, if there is one.</summary>
    public void Cancel()
    {
        if (_waiting is not { } waiting) return;
        _waiting = null;
        Release(_wayBack);
        _under?.Calm();
        _under = null;
        waiting.Object.TweenScale(0, 0.15f).Ease(Easing.InQuad).InRealTime().Then(waiting.Object.Destroy);
        waiting.Object.Get<Area>().SubtreeIgnoresTouches = true;
        OnCardSelectedToSwapEvent?.Invoke(false);
    }

    /// <summary>Raises a card of the deck in front of the rack, with buttons for the given actions.</summary>
    public void Raise(CardItem card, params ReadOnlySpan<(Wording Words, string Color, Action Clicked)> actions)
    {
        card.Raise(RaiseHeight, actions);
        card.Object.SetParent(_raised.Object);
    }

    /// <summary>Lowers a card into its slot, behind the rack.</summary>
    public void Lower(CardItem card)
    {
        card.Lower();
        if (_places.Find(place => place.deckCardItem == card) is { } place) card.Object.SetParent(place.Object);
    }

    protected override void OnCreated()
    {
        Decks.UpdateDefaultCardsForDeck();
        _cards = this.Part("Cards");
        this.Picture("match/card-rack-own", 1300, 52).At(2, 114);
        var onRack = TextStyles.Small with { Weight = FontWeight.SemiBold, Fill = Color.FromHex("#D9CCF7") };
        for (var i = 0; i < Places; i++) this.Words(new("slot_number", Parameter: i + 1), onRack).Sized(Pitch - 20, 32).At(PlaceOf(i), 110);
        _raised = this.Part("Raised");
        AddToggles();
        Show(Decks.SelectedDeck);
        // Update the deck later, in OnFrame. The request that gives the player a new card must be sent first, because the server rejects
        // decks with cards that the player doesn't own.
        Listen(game.gameSessionManager.OnCollectionChanged, () => _isStale = true);
    }

    protected override void OnFrame()
    {
        if (!_isStale) return;
        _isStale = false;
        Decks.UpdateDefaultCardsForDeck();
        if (Refresh()) OnDeckCardsUpdatedEvent?.Invoke();
    }

    /// <summary>Updates the slots whose card has changed, and returns whether there were any.</summary>
    bool Refresh()
    {
        var stale = _places.FindAll(static place => (place.slotInfo.cardId ?? "") != (place.deckCardItem?.cardInfo.CardID ?? ""));
        foreach (var place in stale) place.Refresh();
        return stale is not [];
    }

    static float PlaceOf(int index) => -533 + Pitch * index;

    void AddToggles()
    {
        if (Decks.GetDeckDatas.Count < 2) return;
        this.Words("deck", TextStyles.TextOnDark with { Size = 26, Weight = FontWeight.Bold }).Sized(150, 40).At(-692, 388);
        var y = 328f;
        foreach (var deck in Decks.GetDeckDatas)
        {
            var toggle = this.Part($"Deck {deck.code}", 72, 72).At(-692, y);
            toggle.MakeButton(() => Choose(deck));
            _toggles.Add((toggle.Picture("kit/tile-night").Filling(), deck));
            toggle.Text(deck.code, TextStyles.Button with { Size = 32 }).Filling(4, 0, 4, 8);
            y -= 80;
        }
    }

    void Choose(DeckData deck)
    {
        if (deck == currentDeckData) return;
        Cancel();
        Decks.Select(deck);
        Show(deck);
        OnDeckCardsUpdatedEvent?.Invoke();
    }

    void Show(DeckData? deck)
    {
        currentDeckData = deck;
        foreach (var (tile, its) in _toggles) tile.Picture = Host.Art[its == deck ? "kit/tile-gold" : "kit/tile-night"];
        foreach (var place in _places)
        {
            place.deckCardItem?.Object.Destroy();
            place.Object.Destroy();
        }
        _places.Clear();
        if (deck is null) return;
        foreach (var slot in deck.slotsData)
        {
            var index = _places.Count;
            var place = _cards.Part(slot.slot).At(PlaceOf(index), CardsY).Object.Add(new DeckItem(game, slot, Tap));
            place.deckCardItem?.Appear(0.04f * index);
            _places.Add(place);
        }
    }

    void Tap(DeckItem place)
    {
        if (_waiting is not null) Put(place);
        else if (place.deckCardItem is { } card) OnCardClickEvent?.Invoke(card);
    }

    void Hold(Vector2 point)
    {
        var under = _places.Find(place => place.Contains(point));
        if (under == _under) return;
        _under?.Calm();
        _under = under;
        under?.Pulse();
    }

    bool Drop(Vector2 point)
    {
        if (!IsWaiting) return true;
        Hold(point);
        if (_under is { } place) Put(place);
        return !IsWaiting;
    }

    /// <summary>Puts the waiting card into a slot. A locked slot only shakes, and the card stops waiting.</summary>
    void Put(DeckItem place)
    {
        if (_waiting is not { Card: var card }) return;
        Cancel();
        if (!place.isUnlocked)
        {
            SoundManager.Of(Host).playSound(SoundId.SOUND_ID_FEEDBACK_NAGATIVE);
            place.Object.PunchPosition(new(10, 0), 0.3f).InRealTime();
            return;
        }
        Decks.Put(card.CardID, currentDeckData!, place.slotInfo);
        Refresh();
        SoundManager.Of(Host).playSound(SoundId.SOUND_ID_CARD_ADD_SLOT);
        OnDeckCardsUpdatedEvent?.Invoke();
    }
}
