using System.Globalization;
using static Rimvale.Rules.VDConstants;

namespace Rimvale.Game;

// What is bought belongs to the store and not to the screen that asked, which may be gone before the server has answered.
partial class StoreManager
{
    /// <summary>In which coins and gems reach their plates.</summary>
    const float FlightSeconds = 1.1f;

    /// <summary>The real seconds in which the player reads the thanks.</summary>
    const double ThanksSeconds = 3;

    const string NotBought = "Alert_Your_purchase_was_not_successful";

    bool _isBuying;
    bool _isBooking;

    /// <summary>
    /// Does what the button of something says: buys it at the price that it shows, takes it when it is free, or opens a ball's details, where its copies
    /// are sold. Coins are asked about first. What came is the player's and shown by then, and they know why something didn't.
    /// </summary>
    /// <param name="answered">Hears once whether anything was bought or taken.</param>
    /// <param name="from">Where it lies. Coins and gems fly from there to their plates.</param>
    public void Buy(StoreTile tile, Action<bool>? answered = null, SceneObject? from = null)
    {
        answered ??= static _ => { };
        // Who taps twice wants it once.
        if (_isBuying)
        {
            answered(false);
            return;
        }
        var now = Find(tile);
        if (now is null or { IsSoldOut: true } || (now.ItemId, now.Price, now.Amount) != (tile.ItemId, tile.Price, tile.Amount))
        {
            // It was another one when the player saw it.
            _game.CreateAlert(new(now is { IsSoldOut: true } ? RVConstants.Alert_MaxLimitReached : NotBought));
            TellChange();
            answered(false);
        }
        else if (now.Category == BALLS_CATEORY)
        {
            ShowDetails(now, from);
            answered(false);
        }
        else if (now.NeedsVideo)
        {
            _game.adManager.ShowRewardVideo(now.RewardType == SG_REWARD_TYPE.CASH ? AdPlacement.StoreGems : AdPlacement.StoreCoins,
                answered);
        }
        else if (!Session.CanPayOrOpenStore(now.Currency, now.Price))
        {
            answered(false);
        }
        else if (now is { Category: STORE_COINS_CATEGORY })
        {
            AskFirst(now, isSure =>
            {
                if (isSure) Order(now, answered, from);
                else answered(false);
            });
        }
        else
        {
            Order(now, answered, from);
        }
    }

    /// <summary>Opens all about a card, a ball, a box or a bundle. Coins and gems have no details.</summary>
    /// <param name="from">Where it lies.</param>
    public void ShowDetails(StoreTile tile, SceneObject? from = null)
    {
        if (tile.Category == STORE_OFFERS_CATEGORY)
        {
            _game.OpenPanel(new StoreOfferBundleItemInfo(tile, from));
            return;
        }
        // Balls of the shelf sell their copies themselves.
        var deal = tile.Category == BALLS_CATEORY ? null : MakeDeal(tile);
        if (tile.RewardType == SG_REWARD_TYPE.CARD && _game.rgVDDataHolder.GetCardItemWithID(tile.ItemId) is { } card)
            _game.OpenPanel(new CardInfoPanel(card, from) { Deal = deal });
        else if (tile.RewardType == SG_REWARD_TYPE.BALL && _game.rgVDDataHolder.GetBallItemWithID(tile.ItemId) is { } ball)
            _game.OpenPanel(new BallinfoPanel(ball, from: from) { Deal = deal });
        else if (tile.RewardType == SG_REWARD_TYPE.BOX)
            _game.OpenPanel(new BoxInfoUIHandler(tile.ItemId, Session.MaxUnlockedCourt!.ID, from) { Deal = deal });
    }

    /// <summary>Lets a panel sell something at the price that it shows.</summary>
    StoreDeal MakeDeal(StoreTile tile)
    {
        StoreDeal deal = null!;
        deal = new(tile.Currency, tile.Price, tile.Amount, () =>
        {
            if (FindSame() is { IsSoldOut: false } now && now.Price == deal.Cost)
                Buy(now, isBought =>
                {
                    if (isBought) Refresh();
                });
            else Refresh();
        });
        if (tile.IsSoldOut) Refresh();
        return deal;

        // On the next day another thing may have its place.
        StoreTile? FindSame() => Find(tile) is { } now && now.ItemId == tile.ItemId ? now : null;

        void Refresh()
        {
            var now = FindSame();
            deal.Update(now?.Price ?? 0, now?.Amount ?? 0, now is null or { IsSoldOut: true });
        }
    }

    void AskFirst(StoreTile tile, Action<bool> answered) => _game.CreateAlert(new(
        new("Alert_Coins_Purchase_Confirmation", Parameter: tile.Amount),
        [RVConstants.No, new(RVConstants.Yes, Wording.Plain(tile.Price.ToString("N0", CultureInfo.CurrentCulture)), "icons/gem")],
        answer => answered(answer == RVConstants.Yes)));

    void Order(StoreTile tile, Action<bool> answered, SceneObject? from)
    {
        _isBuying = true;
        _game.serverGameState.SendAndWait(MakeRequest(tile), answer => End(Take(tile, answer, from)), () => End(false));

        void End(bool isBought)
        {
            _isBuying = false;
            answered(isBought);
        }
    }

    UpdateRequest<Granted> MakeRequest(StoreTile tile)
    {
        if (tile.Category == STORE_DAILY_CARDS_CATEGORY)
            return new PurchaseDealRequest(tile.Code, tile.Left <= 1, _game.offers.Daily.day, tile.Price);
        var device = _game.RVNativeHelper;
        return new PurchaseItemRequest(
            tile.Category == STORE_OFFERS_CATEGORY ? PurchaseItemRequest.Bundle : PurchaseItemRequest.Item,
            tile.Code,
            $"{Guid.NewGuid()}",
            $"{Guid.NewGuid()}",
            platform: 2,
            tile.Price.ToString(CultureInfo.InvariantCulture),
            device.GameVersion,
            device.DeviceModel,
            device.OSVersion);
    }

    /// <summary>Books what the server sold, and shows it. Answers whether it did.</summary>
    bool Take(StoreTile tile, Granted? answer, SceneObject? from)
    {
        // A deal that was ordered too late is answered with nothing.
        if (answer is not { validationResult: true } || SessionReader.ReadRewards(answer.rewardDetails) is not { } rewards)
        {
            // When both sides disagree on more than this, the player knows already.
            if (!Session.IsToldToReload) _game.CreateAlert(new(NotBought));
            return false;
        }

        _isBooking = true;
        var (label, name, kind) = Describe(tile);
        if (tile.Price > 0)
            Session.UpdateHUDValues(
                tile.Currency == SG_COST_TYPE.COINS ? tile.Price : 0, tile.Currency == SG_COST_TYPE.CASH ? tile.Price : 0, 0,
                isDeduction: true, label, name, kind);
        IReadOnlyList<BoxRewardsInfo> shown = rewards.boxType is ""
            ? Session.AddRewards(rewards, tile.Category == STORE_COINS_CATEGORY ? "purchase_gems" : label, isNotRequiredToUpdateUI: true)
            : _game.rewardBoxes.Give(rewards, tile.Category == STORE_BOXES_CATEGORY ? "Store Purchase" : "Daily offers");
        // Most of it is the same in every league.
        if (tile.Category == STORE_OFFERS_CATEGORY) shown = [.. shown.Select(static reward => reward with { Bonus = 0 })];
        Count(tile);
        _game.questTaskHandler.UpdateQuest(QuestEventType.PURCHASE_ITEM, QuestEventConditionType.STORE_ID, 1, GetQuestCode(tile));
        var sounds = SoundManager.Of(_game.Host);
        sounds.PlayHaptic(sounds.hapticsManager.GetConfigModel().storePurchase);
        _isBooking = false;
        Show(tile, rewards.boxType, shown, from);
        TellChange();
        return true;
    }

    /// <summary>Notes what is left of something.</summary>
    void Count(StoreTile tile)
    {
        if (tile.Category == STORE_OFFERS_CATEGORY
            && Find(STORE_OFFERS_CATEGORY).Find(bundle => bundle.objectCode == tile.Code) is { } bundle)
            _game.offers.End(bundle);
        if (tile.Category != STORE_DAILY_CARDS_CATEGORY
            || _game.offers.Daily.dailyrewards.Find(deal => deal.category_id == tile.Code) is not { } deal)
            return;
        deal.purchase_count += DealRows.Find(row => row.rewardIndexID == deal.category_id)?.Counted ?? 1;
        deal.is_claimed |= tile.Left <= 1;
    }

    void Show(StoreTile tile, string boxType, IReadOnlyList<BoxRewardsInfo> rewards, SceneObject? from)
    {
        var isThanked = tile.Category is STORE_COINS_CATEGORY or STORE_OFFERS_CATEGORY;
        if (boxType is not "")
            BoxRewardsAnimationPanel.Open(_game,
                new(boxType, rewards) { courtID = Session.MaxUnlockedCourt?.ID ?? "", DestroyBoxAction = isThanked ? Thank : null });
        else
        {
            var currencies = rewards.Select(static reward => reward.rewardType)
                .Where(static type => type is SG_REWARD_TYPE.COINS or SG_REWARD_TYPE.CASH).ToList();
            // What lies above the menu has amounts of its own.
            Action<SG_REWARD_TYPE, Vector2>? fly = from.IfAlive()?.FindAbove<StoreOutOfPanelInfo>() is { } panel
                ? panel.AnimateCurrency
                : MainCanvas.Find(_game.Host)?.OnCollected.Tell;
            var isFlying = from.IsAlive() && fly is not null && currencies is not [];
            if (isFlying) currencies.ForEach(currency => fly!(currency, from!.WorldPosition));
            else Session.UpdateHUDUI();
            SoundManager.Of(_game.Host).playSound(SoundId.SOUND_ID_REWARDS_COINS);
            // The player sees them arrive first.
            if (isThanked && isFlying) _game.After(FlightSeconds, Thank);
            else if (isThanked) Thank();
        }

        void Thank() => _game.CreateAlert(new("Alert_Your_Purchase_was_Successful") { Title = "Alert_Thank_You", Seconds = ThanksSeconds });
    }

    /// <summary>What analytics call a purchase, its thing, and the shelf that it lay on.</summary>
    (string Label, string Name, string Kind) Describe(StoreTile tile) => tile.Category switch
    {
        STORE_OFFERS_CATEGORY => ("store_offer_purchase",
            Find(STORE_OFFERS_CATEGORY).Find(bundle => bundle.objectCode == tile.Code)?.nameForAnalytics ?? "", ""),
        STORE_DAILY_CARDS_CATEGORY => tile.RewardType switch
        {
            SG_REWARD_TYPE.CARD => ("card", _game.rgVDDataHolder.GetCardItemWithID(tile.ItemId)?.cardNameForAnalytics ?? "", "daily offer"),
            SG_REWARD_TYPE.BALL => ("ball", _game.rgVDDataHolder.GetBallName(tile.ItemId), "daily offer"),
            SG_REWARD_TYPE.CASH => ("gems", "gems", "daily offer"),
            _ => ("coins", "coins", "daily offer"),
        },
        STORE_BOXES_CATEGORY => ("purchase_box", NameOf(tile), "store boxes"),
        _ => ("purchase_coins", NameOf(tile), ""),
    };

    string NameOf(StoreTile tile) => FindItems(tile.Category).FirstOrDefault(item => item.Code == tile.Code)?.analyticsName ?? "";

    /// <summary>Quests know a deal by its card, ball or currency, and everything else by its place in the store.</summary>
    static string GetQuestCode(StoreTile tile) =>
        tile.Category != STORE_DAILY_CARDS_CATEGORY ? Codes.Qualify(tile.Category, tile.Code) : tile.RewardType switch
        {
            SG_REWARD_TYPE.CARD => Codes.Qualify(CARDS_CATEGORY, tile.ItemId),
            SG_REWARD_TYPE.BALL => Codes.Qualify(BALLS_CATEORY, tile.ItemId),
            SG_REWARD_TYPE.CASH => purpleCoins,
            _ => GoldCoins,
        };
}
