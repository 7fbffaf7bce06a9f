namespace Rimvale.Game;

/// <summary>
/// The panel that offers more coins or gems to a player who lacks them. The player's balances stay visible above the dark background. Once
/// the player can pay the price, the panel closes by itself.
/// </summary>
/// <param name="currency">The currency that the player lacks.</param>
/// <param name="price">The price that the player wants to pay, or 0 if there is none.</param>
public sealed class StoreOutOfPanelInfo(SG_COST_TYPE currency, long price = 0) : VaziRiza
{
    const float ItemWidth = 240;
    const float ItemHeight = 360;
    const float MainWidth = 304;
    const float MainHeight = 392;
    const float Gap = 16;
    const float Margin = 40;

    /// <summary>The width of the panel's outline.</summary>
    const float Edge = 6;
    const float PanelHeight = 528;
    const float LowPanelHeight = 456;

    /// <summary>The distance from the panel's lower edge to the lower edge of the tiles.</summary>
    const float Foot = 52;

    /// <summary>The maximum width of the tiles without scrolling: six of them, one of which is larger.</summary>
    const float MaxWidth = 5 * ItemWidth + MainWidth + 5 * Gap;

    /// <summary>The width of the part of the next tile that is visible, to show that the player can scroll.</summary>
    const float Glimpse = 120;

    // Screens display the player's balances between these two heights.
    const float ChipsFrom = 400;
    const float ChipsTo = 540;

    // Animation times, in seconds.
    const float UntilScrolling = 1;
    const float BetweenLights = 0.5f;
    const float UntilMoth = 0.6f;
    const float MothSeconds = 0.8f;

    /// <summary>The seconds that the panel stays open after a video, while the player sees the coins arrive.</summary>
    const float UntilPaid = 1.5f;

    /// <summary>The seconds that the panel stays open after the player has got enough coins or gems.</summary>
    const float UntilBack = 0.8f;

    readonly List<StoreItem> _items = [];
    Area _sheet = null!;
    ScrollView? _scroll;
    Chip _coins = null!;
    Chip _gems = null!;
    bool _hasGot;

    /// <summary>Adds something above the offers, such as an opponent who is waiting for the player.</summary>
    public Action<IUIParent>? Decorate { get; init; }

    StoreManager Store => game.Managers!.storeManager;

    GameSessionManager Session => game.gameSessionManager;

    /// <summary>Lets coins or gems fly to the balance in this panel. The number changes when the first one arrives.</summary>
    public void AnimateCurrency(SG_REWARD_TYPE kind, Vector2 from) =>
        CoinFlight.Begin(this, game, kind, from, kind == SG_REWARD_TYPE.CASH ? _gems : _coins);

    protected internal override PlayUiAnimation MakeMotion() => new RisingMotion(() => _sheet);

    public override void OnClose()
    {
        if (IsClosing) return;
        base.OnClose();
        if (!_hasGot) game.adManager.ShowInterstitialAd(AdPlacement.OnResourcePopupClose, isPaced: true);
    }

    protected override void OnCreated()
    {
        _coins = AddChip("icons/coin", 1000, 274);
        _gems = AddChip("icons/gem", 1312, 212);
        _sheet = this.Part("Sheet", View.Size.X, View.Size.Y).At(0, -View.Size.Y);
        var tiles = Store.GetMissing(currency);
        var isSingle = tiles.Count == 1;
        var width = isSingle ? WideStoreItem.Width : WidthOf(tiles) is var all && all > MaxWidth ? MaxWidth + Glimpse : all;
        var height = isSingle ? LowPanelHeight : PanelHeight;
        var top = View.Size.Y / 2 - 392;
        AddPurse(top);
        var panel = _sheet.Panel(currency == SG_COST_TYPE.CASH ? "store_more_gems" : "store_more_coins", width + 2 * Margin, height,
            OnClose).At(0, top - height / 2);
        if (isSingle)
            Add(new WideStoreItem(game, tiles[0]) { IsOnPaper = true },
                panel.Part("Item", WideStoreItem.Width, WideStoreItem.Height).AtBottom(48));
        else AddRow(panel, tiles, width);

        Decorate?.Invoke(_sheet);
        ShowAmounts();
        Listen(Session.onHudValuesChanged, () =>
        {
            ShowAmounts();
            if (!IsActiveInHierarchy || price == 0 || Session.HudInfo.Of(currency) < price) return;
            _hasGot = true;
            After(UntilBack, OnClose);
        });
        Listen(Store.OnChanged, Refresh);
        Run(LightUp());
    }

    // Coins and gems that are still flying won't arrive any more, so show the new balances now.
    protected override void OnRvDestroy() => Session.UpdateHUDUI();

    static float WidthOf(IReadOnlyList<StoreTile> tiles) => tiles.Sum(tile => (IsMain(tiles, tile) ? MainWidth : ItemWidth) + Gap) - Gap;

    /// <summary>Whether this is the cheapest pack of coins or gems. It is highlighted, because it is enough for most players.</summary>
    static bool IsMain(IReadOnlyList<StoreTile> tiles, StoreTile tile) =>
        tile == tiles.Where(static tile => tile is { Price: > 0, Contents: [] }).MinBy(static tile => tile.Price);

    /// <summary>
    /// Adds a display of the player's balance. It covers the display on the screen below. If that screen has none, the new display gets the
    /// same position as in the menu's top bar.
    /// </summary>
    Chip AddChip(string icon, float left, float width)
    {
        var shown = new List<Chip>();
        foreach (var scene in Host.Scenes.Open) scene.Root.CollectBelow(shown);
        // Ignore displays that have been moved out of the view. These are above or below the usual heights.
        var below = shown.FindLast(chip =>
            chip.IsActiveInHierarchy && chip.Icon.Picture == Host.Art[icon] && chip.Object.WorldPosition.Y is > ChipsFrom and < ChipsTo);
        var own = this.Chip(icon, "", below?.Object.Get<Area>().Width ?? width).AtTopLeft(left, 32);
        if (below is not null) own.Object.WorldPosition = below.Object.WorldPosition;
        return own;
    }

    /// <summary>Adds an empty purse, out of which a moth flies.</summary>
    void AddPurse(float top)
    {
        var purse = _sheet.Picture("store/purse-empty").Object;
        (purse.Position, purse.Scale) = (new(0, top - 20), Vector2.Zero);
        purse.TweenPosition(new(0, top + 10), 0.3f).Ease(Easing.OutBack).Delay(0.25f).InRealTime();
        purse.TweenScale(1.1f, 0.3f).Ease(Easing.OutBack).Delay(0.25f).InRealTime();
        Moth.Build(_sheet, part => new Vector2(0, top) + new Route(new(-4, 132), new(-20, 330), new(-190, 40), new(-228, 208)).At(part),
            MothSeconds, 1.25f, delay: UntilMoth);
        After(UntilMoth, () => SoundManager.Of(Host).Play(FilmSounds.Flutter));
    }

    void AddRow(Area panel, IReadOnlyList<StoreTile> tiles, float width)
    {
        var view = panel.SideScroll(width + 2 * Margin - 2 * Edge, MainHeight + 78).AtBottom(Foot - 36);
        view.IsEnabled = false;
        _scroll = view;
        foreach (var tile in tiles)
        {
            var isMain = IsMain(tiles, tile);
            Add(
                new SmallStoreItem(game, tile) { IsMain = isMain, IsOnPaper = true },
                view.Content.Part(tile.Code, isMain ? MainWidth : ItemWidth, isMain ? MainHeight : ItemHeight));
        }
        Place();
        After(UntilScrolling, () => view.IsEnabled = true);
    }

    void Add(StoreItem item, Area place)
    {
        place.Object.Add(item);
        item.Bought += () =>
        {
            _hasGot = true;
            if (item.Tile.NeedsVideo) After(UntilPaid, OnClose);
        };
        _items.Add(item);
    }

    /// <summary>Arranges the tiles side by side.</summary>
    void Place()
    {
        var x = Margin - Edge;
        foreach (var item in _items)
        {
            item.AtBottomLeft(x, 36);
            x += item.Object.Get<Area>().Width + Gap;
        }
        _scroll!.Content.Width = x - Gap + Margin - Edge;
    }

    void Refresh()
    {
        var tiles = Store.GetMissing(currency);
        foreach (var item in _items.ToList())
        {
            if (tiles.FirstOrDefault(tile => (tile.Category, tile.Code) == (item.Tile.Category, item.Tile.Code)) is { } tile)
            {
                item.Show(tile);
                continue;
            }
            _items.Remove(item);
            item.Object.Destroy();
        }
        if (_scroll is not null) Place();
    }

    void ShowAmounts()
    {
        var amounts = Session.HudInfo;
        _coins.CountTo(amounts.coins);
        _gems.CountTo(amounts.cash);
        _coins.Label.Color = currency == SG_COST_TYPE.COINS && amounts.coins < price ? PriceTag.TooDear : Color.White;
        _gems.Label.Color = currency == SG_COST_TYPE.CASH && amounts.cash < price ? PriceTag.TooDear : Color.White;
    }

    IEnumerator<Wait> LightUp()
    {
        foreach (var item in _items.ToArray())
        {
            yield return Wait.RealSeconds(BetweenLights);
            item.IfAlive()?.LightUp();
        }
    }

    /// <summary>The animation in which the panel rises from below. The balances don't move.</summary>
    sealed class RisingMotion(Func<Area> getSheet) : PlayUiAnimation
    {
        const float Seconds = 0.3f;
        const float AwaySeconds = 0.2f;

        float Way => 1000 + Host.View.Margin.Y;

        public override void PlayAnimation()
        {
            IsHidden = false;
            var sheet = getSheet().Object;
            sheet.Position = new(0, -Way);
            Move(sheet.TweenPosition(Vector2.Zero, Seconds).Ease(Easing.OutBack));
        }

        public override void PlayCloseTransition() => Move(getSheet().Object.TweenPosition(new(0, -Way), AwaySeconds).Ease(Easing.InQuad));

        // Start the animation here and not in OnSwitchedOn, when the panel hasn't been built yet.
        protected override void OnStarted() => PlayAnimation();

        protected override void OnSwitchedOn() { }
    }
}
