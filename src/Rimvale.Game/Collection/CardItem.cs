namespace Rimvale.Game;

/// <summary>A card in the collection. It refreshes itself. When selected, it rises and shows its buttons.</summary>
/// <param name="size">The scale. A card in full size has 1.</param>
public sealed class CardItem(MainGameHandler game, CardModel card, float size, Action<CardItem> tapped) : Component, IUIParent
{
    const float RaisedSize = 0.7f;
    const float RiseSeconds = 0.22f;

    static readonly Vector2 ActionSize = new(224, 84);

    Area _card = null!;
    CardPicture _picture = null!;
    Area? _new;
    Area? _actions;
    (bool IsOwned, int Level, int Copies) _seen;

    public CardModel cardInfo => card;

    /// <summary>The card itself, without the buttons below it.</summary>
    public SceneObject Card => _card.Object;

    public bool IsRaised => _actions is not null;

    /// <summary>Whether the player owns the card and has enough copies for its next level. They may still lack the coins.</summary>
    public bool IsReadyToUpgrade => card.GetNextUpgrade(_seen.Level) is { } next && _seen.IsOwned && _seen.Copies >= next.cardCount;

    public static CardItem Build(IUIParent on, MainGameHandler game, CardModel card, float size, Action<CardItem> tapped) =>
        on.Part(card.CardID, CardPicture.Width * size, CardPicture.Height * size).Object.Add(new CardItem(game, card, size, tapped));

    /// <summary>Redraws the card if its level, its number of copies or its lock has changed.</summary>
    public void Refresh()
    {
        var session = game.gameSessionManager;
        var now = (session.IsBoosterCardUnlocked(card.CardID), session.GetCardLevel(card.CardID), session.GetCardCount(card.CardID));
        if (now == _seen && _picture.IsAlive()) return;
        _seen = now;
        _picture?.Object.Destroy();
        _picture = CardPicture.Build(_card, game, card).WithState();
        // Keep the card below its "new" badge, which may exist already.
        _picture.Object.Order = 0;
    }

    /// <summary>Shows or hides the badge of a card that the player hasn't looked at yet.</summary>
    public void ShowNew(bool isNew)
    {
        if (isNew == _new is not null) return;
        _new?.Object.Destroy();
        _new = isNew ? Sticker.Build(_card, "new", "danger").At(0, CardPicture.Height / 2 + 4) : null;
        _new?.Object.Scale = new(1.5f);
    }

    /// <summary>Raises the card, and shows buttons for what can be done with it.</summary>
    /// <param name="height">How far the card rises, in points.</param>
    public void Raise(float height, params ReadOnlySpan<(Wording Words, string Color, Action Clicked)> actions)
    {
        if (IsRaised) return;
        _actions = this.Part("Actions");
        var y = -CardPicture.Height / 2 * size - 14;
        foreach (var (words, color, clicked) in actions)
        {
            var button = (color == "main" ? _actions.MainButton(words, clicked) : _actions.SecondaryButton(words, clicked))
                .Sized(ActionSize.X, ActionSize.Y).At(0, y);
            button.Object.Scale = new(0.5f);
            button.Object.TweenScale(1, RiseSeconds).Ease(Easing.OutBack).InRealTime();
            y += ActionSize.Y + 2;
        }
        // The player is looking at the card now, so it needs no "new" badge.
        _new?.Object.IsOn = false;
        var glow = _card.Picture("match/card-glow");
        (glow.Object.Order, glow.Object.Scale) = (0, new(1.85f));
        glow.Alpha = 0.9f;
        glow.Object.Name = "Glow";
        Move(new(0, height), RaisedSize);
    }

    /// <summary>Lowers the card and removes its buttons.</summary>
    public void Lower()
    {
        if (_actions is not { } actions) return;
        _actions = null;
        actions.Object.Destroy();
        _new?.Object.IsOn = true;
        _card.Object.Find("Glow")?.Destroy();
        Move(Vector2.Zero, size);
    }

    /// <summary>Lets the card pop up from below.</summary>
    /// <param name="delay">The delay before the animation, in real seconds.</param>
    public void Appear(float delay)
    {
        _card.Object.Position = new(0, -90);
        _card.Object.Scale = new(size * 0.8f);
        _card.Object.TweenPosition(Vector2.Zero, 0.3f).Ease(Easing.OutBack).Delay(delay).InRealTime();
        _card.Object.TweenScale(size, 0.3f).Ease(Easing.OutBack).Delay(delay).InRealTime();
    }

    protected override void OnCreated()
    {
        Object.Get<Area>().MakeButton(() => tapped(this));
        _card = this.Part("Card");
        _card.Object.Scale = new(size);
        Refresh();
        Listen(game.gameSessionManager.OnCollectionChanged, Refresh);
    }

    void Move(Vector2 to, float scale)
    {
        _card.Object.StopTweens();
        _card.Object.TweenPosition(to, RiseSeconds).Ease(Easing.OutBack).InRealTime();
        _card.Object.TweenScale(scale, RiseSeconds).Ease(Easing.OutBack).InRealTime();
    }
}
