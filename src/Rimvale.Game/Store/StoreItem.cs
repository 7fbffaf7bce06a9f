namespace Rimvale.Game;

/// <summary>Something that the store has, as it is now, with the button that gets it. What it looks like depends on the room that it has.</summary>
public abstract class StoreItem(MainGameHandler game, StoreTile tile) : Component, IUIParent
{
    const float LightSeconds = 0.6f;
    const float HopSeconds = 0.25f;

    protected static readonly TextStyle NameStyle = TextStyles.TextOnDark with { Weight = FontWeight.SemiBold };
    protected static readonly TextStyle LineStyle = NameStyle with { Size = 22 };

    /// <summary>The second line of what isn't free.</summary>
    protected static readonly TextStyle FaintLineStyle = LineStyle with { Fill = Color.FromHex("#CDBDF2") };

    Area? _content;
    SceneObject? _thing;

    /// <summary>The player has it, or something for a video.</summary>
    public event Action? Bought;

    public StoreTile Tile { get; private set; } = tile;

    /// <summary>Whether it lies on paper, where shadows are lighter.</summary>
    public bool IsOnPaper { get; init; }

    protected MainGameHandler Game => game;

    protected Area Area => Object.Get<Area>();

    StoreManager Store => game.Managers!.storeManager;

    /// <summary>Whether its button gives it at once, or for a video.</summary>
    protected bool IsFree => Tile.Price == 0 && Tile.Category != VDConstants.BALLS_CATEORY;

    bool IsBundle => Tile.Category == VDConstants.STORE_OFFERS_CATEGORY;

    /// <summary>Shows the thing as it is now. Most of the time nothing has changed.</summary>
    public void Show(StoreTile now)
    {
        var isSame = Tile == now with { Contents = Tile.Contents };
        Tile = now;
        if (!isSame) Redraw();
    }

    /// <summary>Draws attention to it for a moment.</summary>
    public void LightUp()
    {
        var light = this.Picture("kit/field").Filling(7, 7, 7, 14);
        (light.IsAdditive, light.Alpha) = (true, 0.22f);
        light.TweenAlpha(0, LightSeconds).Ease(Easing.OutQuad).InRealTime().Then(light.Object.Destroy);
        Hop();
    }

    protected abstract void BuildContent(Area on);

    protected override void OnCreated()
    {
        Redraw();
        Listen(game.assetBundleManager.OnStageAssetsLoadCompletion, (name, isThere) =>
        {
            if (isThere && (name == StoreManager.IconsPack || name == StoreManager.GetPack(Tile))) Redraw();
        });
    }

    /// <summary>Puts what it is onto a place, where a press opens its details.</summary>
    /// <param name="on">The tile.</param>
    /// <param name="x">Where it stands.</param>
    /// <param name="y">Where it stands.</param>
    /// <param name="scale">Its size.</param>
    /// <param name="width">The room in which it can be pressed.</param>
    /// <param name="height">The room in which it can be pressed.</param>
    protected Area AddThing(Area on, float x, float y, float scale, float width, float height)
    {
        var place = on.Part("Thing").At(x, y);
        place.Object.Scale = new(scale);
        _thing = StorePicture.Build(place, game, Tile);
        if (Tile.IsSoldOut) place.Object.Add(new Tint { Alpha = 0.5f });
        if (Tile.RewardType is SG_REWARD_TYPE.COINS or SG_REWARD_TYPE.CASH) return place;
        var touch = on.Part("Details", width, height).At(x, y + height / 2 + 4);
        touch.Pressable(ShowDetails);
        return place;
    }

    /// <summary>Adds the button: a price, or what else gets it.</summary>
    protected Button AddButton(Area on, float width, float height, float bottom, string color, float size)
    {
        var button = color switch
        {
            "main" => on.MainButton(Wording.Plain(""), Buy),
            "confirm" => on.ConfirmButton(Wording.Plain(""), Buy),
            _ => on.SecondaryButton(Wording.Plain(""), Buy),
        };
        button.Sized(width, height).AtBottom(bottom);
        var face = button.Face!.Get<Area>();
        var style = TextStyles.Button with { Size = size };
        if (Tile.Category == VDConstants.BALLS_CATEORY) face.Words("get", style).Sized(width - 40, height - 20).At(0, 0);
        else if (Tile.NeedsVideo) PriceTag.Build(face, "icons/video", "free", style, width - 40).At(0, 0);
        else if (IsFree) face.Words("free", style).Sized(width - 40, height - 20).At(0, 0);
        else PriceTag.Build(face, Tile.Currency, Tile.Price, Tile.IsTooDear, size).At(0, 0);
        return button;
    }

    /// <summary>The tile itself, in a bundle's own colour.</summary>
    protected void AddFace(Area on, string picture)
    {
        on.Picture("kit/shadow").Filling(0, 10, 0, -10).Alpha = IsOnPaper ? 0.4f : 1;
        if (!IsBundle || Tile.Color is "")
        {
            on.Picture(picture).Filling();
            return;
        }
        on.Picture("store/bundle").Filling().Color = Color.FromHex(Tile.Color);
        on.Picture("store/bundle-edge").Filling();
    }

    /// <summary>The red star that tells what one saves or gets more.</summary>
    protected static void AddStar(Area on, string words, float x, float y, float scale)
    {
        var star = on.Part("Star", 124, 124).At(x, y);
        (star.Object.Rotation, star.Object.Scale) = (-8, new(scale));
        star.Picture("home/price-cut").Filling();
        star.Text(words, TextStyles.Button with { Size = 31, OutlineWidth = 5 }).Sized(104, 50).At(0, 0);
    }

    /// <summary>A word on a red plate.</summary>
    protected static Area AddBadge(Area on, float x, float y, float turn)
    {
        var badge = on.Part("Badge", 120, 52).At(x, y);
        badge.Object.Rotation = turn;
        badge.Picture("kit/notice-badge-wide").Filling();
        return badge;
    }

    protected static void AddPraise(Area on, string words, float x, float y, float turn)
    {
        if (words is "") return;
        var badge = AddBadge(on, x, y, turn);
        var label = badge.Text(words, LineStyle with { Weight = FontWeight.Bold }).At(0, 2);
        badge.Width = label.Measure().X + 44;
    }

    void ShowDetails() => Store.ShowDetails(Tile, _thing);

    protected virtual void Buy() => Store.Buy(
        Tile,
        OnceWhileAlive<bool>(isBought =>
        {
            if (!isBought) return;
            Hop();
            Bought?.Invoke();
        }),
        // A ball flies to its details by itself.
        Tile.Category == VDConstants.BALLS_CATEORY ? _thing : Object);

    void Hop() => Object.PunchScale(new(0.05f), HopSeconds, swings: 1).InRealTime();

    void Redraw()
    {
        _content?.Object.Destroy();
        _content = this.Part("Content").Filling();
        _content.Object.Order = 0;
        BuildContent(_content);
    }
}
