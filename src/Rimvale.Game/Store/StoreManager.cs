using System.Globalization;
using static Rimvale.Rules.VDConstants;

namespace Rimvale.Game;

/// <summary>
/// The store's logic: prices, limits, times and alerts. Screens show what <see cref="GetRows"/> returns, refresh when
/// <see cref="OnChanged"/> is raised, and call <see cref="Buy"/> when a button is pressed.
/// </summary>
public sealed partial class StoreManager
{
    readonly Dictionary<string, List<StoreItemCategories>> _categories;
    readonly MainGameHandler _game;
    readonly RVQuestTimer _nextChange;

    /// <summary>The code of the bundle that the player is paying for, and the time when they began.</summary>
    (string Code, long Begin)? _payment;

    /// <param name="categories">The contents of the store's categories, by the categories' codes.</param>
    public StoreManager(Dictionary<string, List<StoreItemCategories>> categories, MainGameHandler game)
    {
        (_categories, _game, _nextChange) = (categories, game, new(game.timerManager, game.serverTimer));
        game.gameSessionManager.onHudValuesChanged.Add(TellChange);
        game.collection.OnChanged.Add(TellChange);
        game.Courts.OnOpened.Add(TellChange);
    }

    /// <summary>The downloadable art pack with newer pictures of everything in the store except bundles.</summary>
    public const string IconsPack = "storeresources";

    /// <summary>
    /// Raised when something in the store may have changed, such as an item, a price, a limit or the player's number of copies.
    /// </summary>
    public Signal<Action> OnChanged { get; } = new();

    GameSessionManager Session => _game.gameSessionManager;

    long Now => _game.serverTimer.ServerTimeStamp;

    long Installed => _game.runTimeInfoHandler.InstallTimeInSeconds;

    /// <summary>
    /// Returns the shelves in order: bundles, deals, boxes, balls, and last gems and coins together. Empty shelves are left out. On a new
    /// day, draws new deals first. A bundle's time starts when it is first returned after the player's first lessons.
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

    /// <summary>Returns the bundles that the player can buy now, those of the highest court first.</summary>
    public IReadOnlyList<StoreTile> GetBundles()
    {
        List<StoreTile> tiles = [];
        foreach (var bundle in Find(STORE_OFFERS_CATEGORY))
        {
            var now = _payment is { } payment && payment.Code == bundle.objectCode ? payment.Begin : Now;
            if (_game.offers.IsDone(bundle) || !IsOpen(bundle, now)) continue;
            var end = _game.offers.GetOrAddEnd(bundle, now);
            if (end == 0 || end > now) tiles.Add(Show(bundle, end));
            else EndBundle(bundle);
        }
        ScheduleNextChange();
        return tiles;
    }

    /// <summary>
    /// Keeps a bundle in the store until <see cref="EndPayment"/> is called, even if its time runs out meanwhile. The server still sells it
    /// for <see cref="StoreDay.Grace"/> seconds.
    /// </summary>
    public void BeginPayment(StoreTile bundle) => _payment = (bundle.Code, Now);

    public void EndPayment()
    {
        _payment = null;
        TellChange();
    }

    /// <summary>Returns the bundle that comes with a court, or null if the player can't buy it now.</summary>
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

    /// <summary>The number of today's free deals that the player hasn't claimed yet.</summary>
    public int Gifts => GetDeals().Count(static deal => deal is { Price: 0, Left: > 0 });

    /// <summary>When today's deals are replaced, in seconds of the server's time.</summary>
    public long DealsEnd => StoreDay.GetEnd(Installed, StoreDay.Of(Installed, Now));

    /// <summary>Returns the name of the art pack with a bundle's pictures.</summary>
    public static string GetPack(StoreTile bundle) => $"store{bundle.Code}";

    /// <summary>Opens a panel that offers the coins or gems that the player lacks.</summary>
    /// <param name="price">The price that the player can't pay.</param>
    public void InstantGemsPack(SG_COST_TYPE itemsType, long price) => _game.OpenPanel(new StoreOutOfPanelInfo(itemsType, price));

    List<StoreItemCategories> Find(string category) => _categories.GetValueOrDefault(category, []);

    IEnumerable<StoreModel> FindItems(string category) => Find(category).SelectMany(static shelf => shelf.StoreInfo ?? []);

    /// <summary>Returns an item as it is offered now, or null if the store no longer has it.</summary>
    StoreTile? Find(StoreTile tile) =>
        GetRows().SelectMany(static row => row.Tiles).FirstOrDefault(now => (now.Category, now.Code) == (tile.Category, tile.Code));

    void TellChange()
    {
        // A purchase changes several values, one after the other. It raises the event itself at the end.
        if (!_isBooking) OnChanged.Listeners?.Invoke();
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
        // A court's bundle is offered only after the player has seen the court.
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
        _game.serverGameState.UpdateGameState(new EndBundleRequest(bundle.objectCode));
    }

    List<DailyRewardsContent> DealRows => Find(STORE_DAILY_CARDS_CATEGORY) is [{ dailyRewards: { } rows }, ..] ? rows : [];

    /// <summary>Returns the deals of the day, sorted by price, whatever the currency. On a new day, draws them first.</summary>
    List<StoreTile> GetDeals()
    {
        var (day, rows) = (StoreDay.Of(Installed, Now), DealRows);
        var drawn = _game.offers.Daily;
        // Keep deals that were drawn for the next day if that day is about to begin. The clock may have been slightly fast when they were
        // drawn, and corrected since.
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
        _game.serverGameState.UpdateGameState(new SetDealsRequest(_game.offers.Daily));
    }

    /// <summary>Returns a deal as the store shows it, or null if its card or ball doesn't exist.</summary>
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

    /// <summary>Schedules <see cref="OnChanged"/> for the next time that a day, a bundle or a sale begins or ends.</summary>
    void ScheduleNextChange()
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
