using System.Globalization;
using static Rimvale.Rules.VDConstants;

namespace Rimvale.Game;

/// <summary>
/// The store. Screens draw what <see cref="GetRows"/> gives them, do so again when <see cref="OnChanged"/> tells, and let <see cref="Buy"/> do what a
/// button says. Prices, limits, times and alerts are settled here.
/// </summary>
public sealed partial class StoreManager
{
    readonly Dictionary<string, List<StoreItemCategories>> _categories;
    readonly MainGameHandler _game;
    readonly RVQuestTimer _nextChange;

    /// <param name="categories">The store's categories by their codes, in the order of its shelves.</param>
    public StoreManager(Dictionary<string, List<StoreItemCategories>> categories, MainGameHandler game)
    {
        (_categories, _game, _nextChange) = (categories, game, new(game.timerManager, game.serverTimer));
        game.gameSessionManager.onHudValuesChanged.Add(TellChange);
        game.collection.OnChanged.Add(TellChange);
        game.Courts.OnOpened.Add(TellChange);
    }

    /// <summary>The art pack with newer pictures of all that isn't a bundle.</summary>
    public const string IconsPack = "storeresources";

    /// <summary>Something on the shelves is another one now, or has another price, limit or number of copies.</summary>
    public Signal<Action> OnChanged { get; } = new();

    GameSessionManager Session => _game.gameSessionManager;

    long Now => _game.serverTimer.ServerTimeStamp;

    long Installed => _game.runTimeInfoHandler.InstallTimeInSeconds;

    /// <summary>
    /// The shelves in their order: bundles, if there are any, deals, boxes, balls, and last gems and coins together. Whoever asks on a new day gets
    /// new deals, and the time of a bundle begins when it is first asked for.
    /// </summary>
    public IReadOnlyList<StoreRow> GetRows()
    {
        var deals = GetDeals();
        StoreRow[] rows =
        [
            new(STORE_OFFERS_CATEGORY, GetBundles()),
            new(STORE_DAILY_CARDS_CATEGORY, deals, StoreDay.GetEnd(Installed, _game.offers.Daily.day)),
            new(STORE_BOXES_CATEGORY, GetItems(STORE_BOXES_CATEGORY)),
            new(BALLS_CATEORY, GetBalls()),
            new(STORE_GEMS_CATEGORY, [.. GetItems(STORE_GEMS_CATEGORY), .. GetItems(STORE_COINS_CATEGORY)]),
        ];
        return [.. rows.Where(static row => row.Tiles.Count > 0)];
    }

    /// <summary>The bundles that the player can have now, those of the highest court first.</summary>
    public IReadOnlyList<StoreTile> GetBundles()
    {
        var now = Now;
        List<StoreTile> tiles = [];
        foreach (var bundle in Find(STORE_OFFERS_CATEGORY))
        {
            if (_game.offers.IsDone(bundle) || !IsOpen(bundle, now)) continue;
            var end = _game.offers.GetOrAddEnd(bundle, now);
            if (end == 0 || end > now) tiles.Add(Show(bundle, end));
            else EndBundle(bundle);
        }
        Follow();
        return tiles;
    }

    /// <summary>The bundle that came with a court, if the player can have it now.</summary>
    public StoreTile? FindBundle(WagerGateWayInfo court)
    {
        var code = Find(STORE_OFFERS_CATEGORY)
            .Find(bundle => bundle.offerPackType == STORE_OFFER_PACK_TYPE.WAGER_PACK && bundle.unlockRoom == court.Index + 1)?.objectCode;
        return GetBundles().FirstOrDefault(bundle => bundle.Code == code);
    }

    /// <summary>Returns offers for a player who lacks coins or gems, the free ones first.</summary>
    public IReadOnlyList<StoreTile> GetMissing(SG_COST_TYPE currency)
    {
        var kind = currency == SG_COST_TYPE.CASH ? SG_REWARD_TYPE.CASH : SG_REWARD_TYPE.COINS;
        var gifts = GetDeals().Where(deal => deal is { Price: 0, Left: > 0 } && deal.RewardType == kind);
        if (currency == SG_COST_TYPE.CASH) return [.. gifts, .. GetItems(STORE_GEMS_CATEGORY)];
        var heaps = GetItems(STORE_COINS_CATEGORY).ToLookup(static heap => heap.NeedsVideo);
        return [.. gifts, .. _game.adManager.IsRewardVideoAvilable ? heaps[true] : [], .. GetBundles(), .. heaps[false]];
    }

    /// <summary>How many of today's gifts the player hasn't taken.</summary>
    public int Gifts => GetDeals().Count(static deal => deal is { Price: 0, Left: > 0 });

    /// <summary>When the deals of this day are exchanged.</summary>
    public long DealsEnd => StoreDay.GetEnd(Installed, StoreDay.Of(Installed, Now));

    /// <summary>The art pack with a bundle's pictures.</summary>
    public static string GetPack(StoreTile bundle) => $"store{bundle.Code}";

    /// <summary>Offers the player what they lack for something.</summary>
    /// <param name="price">What it costs.</param>
    public void InstantGemsPack(SG_COST_TYPE itemsType, long price) => _game.OpenPanel(new StoreOutOfPanelInfo(itemsType, price));

    List<StoreItemCategories> Find(string category) => _categories.GetValueOrDefault(category, []);

    IEnumerable<StoreModel> FindItems(string category) => Find(category).SelectMany(static shelf => shelf.StoreInfo ?? []);

    /// <summary>The thing as it is now; nothing when it has gone.</summary>
    StoreTile? Find(StoreTile tile) =>
        GetRows().SelectMany(static row => row.Tiles).FirstOrDefault(now => (now.Category, now.Code) == (tile.Category, tile.Code));

    void TellChange()
    {
        // A purchase changes much at once.
        if (!_isBooking) OnChanged.Tell?.Invoke();
    }

    List<StoreTile> GetItems(string category) => [.. FindItems(category).Where(static item => item.Code is not null).Select(item =>
    {
        var box = item.rewardType == SG_REWARD_TYPE.BOX ? Codes.GetSecondPartOfCodeSeperatedByDash(item.ProductType!) : "";
        return Price(new()
        {
            Category = category,
            Code = item.Code!,
            RewardType = item.rewardType,
            ItemId = box,
            Name = box is "" ? item.DisplayName ?? "" : _game.CommonBoxTextureManager.GetRewardBoxName(box),
            Amount = GetCount(item.rewardType, item.Amount),
            FirstAmount = item.Amount,
            Currency = SG_COST_TYPE.CASH,
            Price = (int)item.CostAmount,
            NeedsVideo = item.CostAmount == 0,
            Banner = item.bonusbanner,
            Praise = item.suggestionbanner,
        });
    })];

    List<StoreTile> GetBalls()
    {
        var now = Now;
        return
        [
            .. from item in FindItems(BALLS_CATEORY)
               let ball = _game.rgVDDataHolder.GetBallItemWithID(item.packRewardObjectCode ?? "")
               where ball is not null && !BallOffer.IsOutOfSeason(ball, now)
               let isOnSale = BallOffer.IsOnSale(ball, now)
               select new StoreTile
               {
                   Category = BALLS_CATEORY,
                   Code = ball.BallID,
                   RewardType = SG_REWARD_TYPE.BALL,
                   ItemId = ball.BallID,
                   Name = ball.Name,
                   Discount = isOnSale ? ball.maxOfferValue : 0,
                   End = isOnSale ? ball.endTime : 0,
                   Owned = Session.GetBallCardCount(ball.BallID),
                   IsNew = !Session.IsBallUnlocked(ball.BallID),
               },
        ];
    }

    bool IsOpen(StoreItemCategories bundle, long now) =>
        bundle.IsOpen(Session.Rooms.Count, now)
        // A court's bundle comes when the player has seen the court.
        && (bundle.offerPackType != STORE_OFFER_PACK_TYPE.WAGER_PACK
            || _game.rgVDDataHolder.itemListInfo.ElementAtOrDefault(bundle.unlockRoom - 1) is { } court && _game.Courts.IsSeen(court.ID));

    StoreTile Show(StoreItemCategories bundle, long end) => Price(new()
    {
        Category = STORE_OFFERS_CATEGORY,
        Code = bundle.objectCode,
        RewardType = SG_REWARD_TYPE.NONE,
        Name = bundle.displayName ?? "",
        Text = bundle.bannertext,
        Currency = bundle.costType,
        Price = bundle.OfferCost,
        End = end,
        Praise = bundle.offerText,
        Color = bundle.bundleBGColor,
        Contents =
        [
            .. (bundle.storeOffersInfo ?? []).Select(line => new BoxRewardsInfo(
                line.rewardType,
                line.rewardType is SG_REWARD_TYPE.COINS or SG_REWARD_TYPE.CASH
                    ? ""
                    : Codes.GetSecondPartOfCodeSeperatedByDash(line.packRewardID),
                GetCount(line.rewardType, int.Parse(line.count, CultureInfo.InvariantCulture)))),
        ],
    });

    int GetCount(SG_REWARD_TYPE kind, int count) => _game.rgVDDataHolder.GetStoreCount(kind, count, Session.Rooms.Count);

    StoreTile Price(StoreTile tile) => tile with { IsTooDear = tile.Price > Session.HudInfo.Of(tile.Currency) };

    void EndBundle(StoreItemCategories bundle)
    {
        _game.offers.End(bundle);
        _game.serverGameState.UpdateGameState(new EndBundleRequest(bundle.objectCode), isAwaited: false);
    }

    List<DailyRewardsContent> DealRows => Find(STORE_DAILY_CARDS_CATEGORY) is [{ dailyRewards: { } rows }, ..] ? rows : [];

    /// <summary>The deals of the day, the cheapest first.</summary>
    List<StoreTile> GetDeals()
    {
        var (day, rows) = (StoreDay.Of(Installed, Now), DealRows);
        var drawn = _game.offers.Daily;
        // A clock that was a little ahead may have been set right just after a new day's deals were drawn.
        if (drawn.dailyrewards is [] || drawn.day != day && drawn.day != StoreDay.Of(Installed, Now + StoreDay.Grace)) DrawDeals(rows, day);
        return
        [
            .. from deal in Enumerable.Reverse(_game.offers.Daily.dailyrewards)
               let row = rows.Find(row => row.rewardIndexID == deal.category_id)
               where row is not null
               let tile = Show(deal, row)
               where tile is not null
               orderby tile.Price
               select tile,
        ];
    }

    void DrawDeals(List<DailyRewardsContent> rows, int day)
    {
        _game.offers.Daily = new(new DealDraw(_game, rows, Random.Shared).Draw(day)) { day = day };
        if (_game.offers.Daily.dailyrewards is []) return;
        _game.serverGameState.UpdateGameState(new SetDealsRequest(_game.offers.Daily), isAwaited: false);
    }

    /// <summary>A deal on its shelf; nothing when there is no such card or ball.</summary>
    StoreTile? Show(DailyRewardsSessionItem deal, DailyRewardsContent row)
    {
        var left = Math.Max(0, row.Limit - deal.purchase_count);
        var tile = Price(new()
        {
            Category = STORE_DAILY_CARDS_CATEGORY,
            Code = deal.category_id,
            RewardType = row.rewardType,
            Amount = GetCount(row.rewardType, row.Units),
            FirstAmount = row.Units,
            Currency = row.costType,
            Price = row.costType == SG_COST_TYPE.NONE ? 0 : row.GetCost(deal.purchase_count),
            Left = row.IsGift ? Math.Min(1, left) : left,
        });
        var id = SessionReader.AddPrefix(Codes.GetSecondPartOfCodeSeperatedByDash(deal.entity_id));
        if (row.rewardType == SG_REWARD_TYPE.CARD)
        {
            if (_game.rgVDDataHolder.GetCardItemWithID(id) is not { } card) return null;
            var isNew = !Session.IsBoosterCardUnlocked(id);
            var next = isNew ? null : card.GetNextUpgrade(Session.GetCardLevel(id));
            return tile with
            {
                ItemId = id, Name = card.CardName, IsNew = isNew, IsMax = !isNew && next is null, Owned = Session.GetCardCount(id),
                Needed = next?.cardCount ?? 0,
            };
        }
        if (row.rewardType != SG_REWARD_TYPE.BALL) return tile;
        return _game.rgVDDataHolder.GetBallItemWithID(id) is { } ball
            ? tile with { ItemId = id, Name = ball.Name, IsNew = !Session.IsBallUnlocked(id), Owned = Session.GetBallCardCount(id) }
            : null;
    }

    /// <summary>Tells when the next day, bundle or sale begins or ends.</summary>
    void Follow()
    {
        var now = Now;
        var next = Find(STORE_OFFERS_CATEGORY).Where(bundle => !_game.offers.IsDone(bundle))
            .SelectMany(bundle => bundle.IsSeasonal || IsOpen(bundle, now)
                ? [bundle.offerStartTimeStamp, _game.offers.GetOrAddEnd(bundle, now)]
                : Array.Empty<long>())
            .Concat(_game.rgVDDataHolder.ballsListInfo.Where(static ball => ball.isitemonsale || ball.iseventball).SelectMany(static ball =>
                new[] { ball.startTime, ball.endTime + 1 }))
            .Append(StoreDay.GetEnd(Installed, StoreDay.Of(Installed, now)))
            .Where(time => time > now).Min();
        _nextChange.StartTimer(next - now, TellChange);
    }
}
