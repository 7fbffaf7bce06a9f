namespace Rimvale.Game;

/// <summary>A slot of the deck: with a card, empty, or locked until the player reaches its court.</summary>
/// <param name="tapped">Called when the player taps the slot or the card in it.</param>
public sealed class DeckItem(MainGameHandler game, SlotsDataInfo slot, Action<DeckItem> tapped) : Component, IUIParent
{
    public const float CardSize = 0.66f;

    const float Width = CardPicture.Width * CardSize;
    const float Height = CardPicture.Height * CardSize;

    static readonly Color Line = Color.FromHex("#C9BDF0");

    Area? _empty;
    Tween? _pulse;

    public SlotsDataInfo slotInfo => slot;

    /// <summary>Whether the player has reached the court that unlocks the slot, if it needs one.</summary>
    public bool isUnlocked => game.Managers!.deckManager.IsOpen(slot);

    /// <summary>The card in the slot, or null.</summary>
    public CardItem? deckCardItem { get; private set; }

    /// <summary>Shows the card that the slot now contains.</summary>
    /// <param name="delay">The delay before a new card pops up, in real seconds.</param>
    public void Refresh(float delay = 0)
    {
        var card = game.rgVDDataHolder.GetCardItemWithID(slot.cardId ?? "");
        if (card is not null && deckCardItem?.cardInfo.CardID == card.CardID) return;
        deckCardItem?.Object.Destroy();
        _empty?.Object.Destroy();
        (deckCardItem, _empty) = (null, null);
        if (card is null)
        {
            _empty = DrawEmpty();
            return;
        }
        deckCardItem = CardItem.Build(this, game, card, CardSize, _ => tapped(this));
        // The keyboard focus begins in the deck.
        deckCardItem.Object.Get<Button>().IsMain = true;
        deckCardItem.Appear(delay);
    }

    /// <summary>Whether a point of the view is inside the slot.</summary>
    public bool Contains(Vector2 point) => Object.Get<Area>().Contains(Object.ToLocal(point));

    /// <summary>Enlarges the slot while a card is held over it.</summary>
    public void Pulse() => Swell(1.12f);

    /// <summary>Returns the slot to its normal size.</summary>
    public void Calm() => Swell(1);

    protected override void OnCreated()
    {
        this.Sized(Width, Height);
        Refresh();
    }

    void Swell(float scale)
    {
        _pulse?.Stop();
        _pulse = Object.TweenScale(scale, 0.1f).Ease(Easing.OutBack).InRealTime();
    }

    Area DrawEmpty()
    {
        var place = this.Part("Empty", Width - 12, Height - 12).At(0, -4);
        place.MakeButton(() => tapped(this));
        place.Part("Back").Filling(4, 4, 4, 4).Object.Add(new Box { Color = Palette.Night.WithAlpha(isUnlocked ? 0.3f : 0.55f) });
        AddDashes(place);
        var text = TextStyles.Text with { Size = 24, Weight = FontWeight.SemiBold, Fill = Line };
        if (isUnlocked)
        {
            place.Picture("icons/plus", 52, 52).At(0, 34).Alpha = 0.8f;
            place.Paragraph("deck_pick", Width - 40, 70, text).At(0, -30);
        }
        else
        {
            place.Picture("icons/lock", 84, 84).At(0, 40);
            var court = game.gameSessionManager.GetWagerGateWayInfo(Codes.GetSecondPartOfCodeSeperatedByDash(slot.roomID));
            place.Paragraph(new("deck_reach", Parameter: court?.Index + 1), Width - 32, 84, text).At(0, -40);
        }
        return place;
    }

    static void AddDashes(Area place)
    {
        const float Dash = 16;
        const float Thick = 4;
        var (across, up) = ((int)(place.Width / (2 * Dash)), (int)(place.Height / (2 * Dash)));
        for (var i = 0; i < across; i++)
            foreach (var side in (float[])[-1, 1])
                Add(Dash, Thick, (i - (across - 1) / 2f) * 2 * Dash, side * place.Height / 2);
        for (var i = 0; i < up; i++)
            foreach (var side in (float[])[-1, 1])
                Add(Thick, Dash, side * place.Width / 2, (i - (up - 1) / 2f) * 2 * Dash);

        void Add(float width, float height, float x, float y) =>
            place.Part("Dash", width, height).At(x, y).Object.Add(new Box { Color = Line.WithAlpha(0.7f) });
    }
}
