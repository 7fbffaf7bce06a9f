namespace Rimvale.Game;

/// <summary>A place of the deck: with a card, free for one, or locked until its court is reached.</summary>
/// <param name="tapped">The player tapped the place or the card in it.</param>
public sealed class DeckItem(MainGameHandler game, SlotsDataInfo slot, Action<DeckItem> tapped) : Component, IUIParent
{
    public const float CardSize = 0.66f;

    const float Width = CardPicture.Width * CardSize;
    const float Height = CardPicture.Height * CardSize;

    static readonly Color Line = Color.FromHex("#C9BDF0");

    Area? _empty;
    Tween? _pulse;

    public SlotsDataInfo slotInfo => slot;

    /// <summary>Whether the player has reached the court that opens it.</summary>
    public bool isUnlocked => game.Managers!.deckManager.IsOpen(slot);

    /// <summary>The card in it.</summary>
    public CardItem? deckCardItem { get; private set; }

    /// <summary>Shows what is in the place now.</summary>
    /// <param name="delay">After how many seconds a card pops up that wasn't there.</param>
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
        deckCardItem.Appear(delay);
    }

    /// <summary>Whether a point of the view lies on the place.</summary>
    public bool Contains(Vector2 point) => Object.Get<Area>().Contains(Object.ToLocal(point));

    /// <summary>A card is held over the place.</summary>
    public void Pulse() => Swell(1.12f);

    /// <summary>It isn't held there any more.</summary>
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
        place.Pressable(() => tapped(this));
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
            place.Paragraph(new("deck_reach", Parameter: court?.Name ?? ""), Width - 32, 84, text).At(0, -40);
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
