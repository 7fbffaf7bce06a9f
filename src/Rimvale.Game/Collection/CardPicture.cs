using System.Globalization;

namespace Rimvale.Game;

/// <summary>
/// A card in full size, 300 × 400 points around its centre: its picture in the frame of its rarity, the mark of its kind, and its name.
/// </summary>
public sealed class CardPicture(MainGameHandler game, CardModel card) : Component, IUIParent
{
    public const float Width = 300;
    public const float Height = 400;

    const float BarWidth = 204;
    const float SheenWidth = 130;
    const float SheenSeconds = 2.6f;

    static readonly TextStyle NameStyle = TextStyles.Button with { Size = 29, OutlineWidth = 3.2f, ShadowDrop = 3 };

    Area? _fill;
    Sprite? _fillPicture;
    Sprite? _copiesMark;
    Label? _copies;
    int _needed;

    public static CardPicture Build(IUIParent on, MainGameHandler game, CardModel card) =>
        on.Part(card.CardID, Width, Height).Object.Add(new CardPicture(game, card));

    /// <summary>Adds the card's level and its number of copies, or a lock if the player hasn't found the card yet.</summary>
    public CardPicture WithState()
    {
        var session = game.gameSessionManager;
        if (!session.IsBoosterCardUnlocked(card.CardID)) return WithLock();
        var level = session.GetCardLevel(card.CardID);
        return WithLevel(level).WithCopies(session.GetCardCount(card.CardID), card.GetNextUpgrade(level)?.cardCount ?? 0);
    }

    /// <summary>Adds the flag with the card's level.</summary>
    public CardPicture WithLevel(int level)
    {
        Put("cards/level");
        this.Text(level.ToString(CultureInfo.CurrentCulture), TextStyles.Text with { Size = 34, Weight = FontWeight.Bold })
            .Sized(50, 44).At(93, 166);
        return this;
    }

    /// <summary>Adds a lock, because the player hasn't found the card yet.</summary>
    public CardPicture WithLock()
    {
        // Draw the veil over the card's picture, but below the frame.
        Put("cards/veil").Object.Order = 2;
        this.Picture("icons/lock", 110, 110).At(0, 52);
        return this;
    }

    /// <summary>Adds the bar that shows how many of the copies for the next level the player has.</summary>
    /// <param name="copies">How many the player has.</param>
    /// <param name="needed">How many the next level needs, or 0 at the highest level.</param>
    public CardPicture WithCopies(int copies, int needed)
    {
        _needed = needed;
        Put("cards/copies-track");
        _fill = this.Part("Fill", BarWidth, 26);
        _fill.Pivot = new(0, 0.5f);
        _fill.Object.Position = new(58 - Width / 2, Height / 2 - 354);
        _fillPicture = _fill.Picture("cards/copies-fill").Filling();
        _copiesMark = Put("cards/copies-mark");
        _copies = this.Text("", NameStyle).Sized(150, 40).At(20, -154);
        ShowCopies(copies);
        return this;
    }

    /// <summary>Sets the number of copies on the bar.</summary>
    public void ShowCopies(int copies)
    {
        if (_fill is null) return;
        var isReady = copies >= _needed;
        // The bar has round ends, which need a minimum width.
        _fill.Width = copies == 0 && _needed > 0 ? 0 : Math.Max(30, BarWidth * Math.Clamp((float)copies / Math.Max(1, _needed), 0, 1));
        _fill.Object.IsOn = _fill.Width > 0;
        _fillPicture!.Picture = Host.Art[isReady ? "cards/copies-fill-ready" : "cards/copies-fill"];
        var mark = Host.Art[isReady && _needed > 0 ? "cards/copies-mark-ready" : "cards/copies-mark"];
        if (_copiesMark!.Picture != mark)
        {
            _copiesMark.Object.Destroy();
            _copiesMark = Put(mark.Name);
        }
        if (_needed > 0) _copies!.SetText($"{copies}/{_needed}");
        else _copies!.Text = game.GetText("max_level");
    }

    protected override void OnCreated()
    {
        Put("cards/shadow");
        if (game.commonCardResourceManager.GetCardImage(card.type) is { } picture) this.Picture(picture).Sized(250, 250).At(0, 53);
        this.Picture(game.commonCardResourceManager.GetCardBorderIcon(card.cardTypeEnum)).Object.Position = Vector2.Zero;
        if (card.cardTypeEnum == CARD_BALL_TYPE.LEGENDRAY) AddSheen();
        if (MarkOf(card.cardbehaviour) is { } mark) Put(mark);
        this.Text(card.CardName, NameStyle).Sized(250, 44).At(0, -95);
    }

    static string? MarkOf(Cardbehaviour behaviour) => behaviour switch
    {
        Cardbehaviour.Attack => "cards/mark-attack",
        Cardbehaviour.Booster => "cards/mark-booster",
        Cardbehaviour.Modify => "cards/mark-modify",
        Cardbehaviour.Risk => "cards/mark-risk",
        _ => null,
    };

    /// <summary>Adds a gleam that runs over the golden frame now and then.</summary>
    void AddSheen()
    {
        Put("cards/frame-legendary-sheen").Alpha = 0.3f;
        var light = Object.Add("Sheen");
        light.Add(new Box { Size = new(SheenWidth, Height + 20) });
        light.Add(new Mask());
        var sheen = light.Add("Picture");
        sheen.Add(new Sprite { Picture = Host.Art["cards/frame-legendary-sheen"] });
        const float Way = Width / 2 + SheenWidth;
        // The gleam's path is much longer than the card is wide, so most of the time it isn't visible.
        light.TweenNumber(-Way, 3 * Way, SheenSeconds, x =>
        {
            light.Position = new(x, 0);
            sheen.Position = new(-x, 0);
        }).Loop().InRealTime();
    }

    Sprite Put(string picture)
    {
        var it = this.Picture(picture);
        it.Object.Position = Vector2.Zero;
        return it;
    }
}
