using System.Globalization;
using static Rimvale.Rules.VDConstants;

namespace Rimvale.Server;

/// <summary>The store, which sells bundles, boxes, coins and the player's daily deals.</summary>
static class Store
{
    static readonly TimeSpan Grace = TimeSpan.FromSeconds(StoreDay.Grace);

    [GameStateQuery]
    static UpdateResult Buy(RequestContext context, Player player, PurchaseItemRequest request) => request.type switch
    {
        PurchaseItemRequest.Item => SellItem(context, player, request),
        PurchaseItemRequest.Bundle => SellBundle(context, player, request),
        _ => throw new RequestException($"There are no purchases of type {request.type}."),
    };

    [GameStateQuery]
    static UpdateResult BuyDeal(RequestContext context, Player player, PurchaseDealRequest request)
    {
        // The deal's day is over, and there are other deals now.
        if (request.day != player.deals.day) return new Granted("");
        if (player.deals.dailyrewards.Find(deal => deal.category_id == request.category_id) is not { } deal
            || FindRow(context, deal.category_id) is not { } row
            || deal.purchase_count >= row.Limit
            || (request.price ?? row.GetCost(deal.purchase_count)) != row.GetCost(deal.purchase_count)
            || !TryPay(player, row.costType, row.GetCost(deal.purchase_count))) return UpdateResult.Refused;

        deal.purchase_count += row.Counted;
        deal.is_claimed = deal.purchase_count >= row.Limit;
        var copies = $"o{Codes.GetNumber(deal.entity_id)}-{row.Units}";
        player.deeds.Add(QuestEventType.PURCHASE_ITEM);
        return Rewards.Grant(player, row.rewardType switch
        {
            SG_REWARD_TYPE.COINS => new() { coins = context.Game.GetStoreCount(row.rewardType, row.Units, player.rooms.Count) },
            SG_REWARD_TYPE.CASH => new() { gems = row.Units },
            SG_REWARD_TYPE.CARD => new() { cards = copies },
            _ => new() { balls = copies },
        });
    }

    /// <summary>
    /// Saves the deals that the game has picked at random for the player. The server accepts them once a day, and only if the configuration
    /// allows them.
    /// </summary>
    [GameStateQuery]
    static UpdateResult SetDeals(RequestContext context, Player player, SetDealsRequest request)
    {
        var deals = request.rewards_obj;
        // The deals were picked on a day that is over.
        if (deals.day < GetDay(context.Now - Grace)) return new();
        var last = GetDay(context.Now + Grace);
        // Around the beginning of a day, the deals of both the old and the new day are accepted. But once the new day's deals are saved,
        // the old day's can't replace them. Saved deals of a future day come from a time when the clock was ahead, and can be replaced.
        var isTaken = player.deals.dailyrewards is not [] && player.deals.day <= last && deals.day <= player.deals.day;
        if (isTaken || deals.day > last || !IsAllowed(context, player, deals)) return UpdateResult.Refused;

        player.deals = new([.. deals.dailyrewards.Select(static deal =>
            new DailyRewardsSessionItem { entity_id = deal.entity_id, category_id = deal.category_id })])
        {
            day = deals.day,
        };
        return new();

        int GetDay(DateTimeOffset time) => StoreDay.Of(player.installed / 1000, time.ToUnixTimeSeconds());
    }

    [GameStateQuery]
    static UpdateResult EndBundle(RequestContext context, Player player, EndBundleRequest request)
    {
        if (FindBundle(context, request.entity_id) is { } bundle) End(player, bundle);
        return new();
    }

    static UpdateResult SellItem(RequestContext context, Player player, PurchaseItemRequest request)
    {
        var item = new[] { STORE_COINS_CATEGORY, STORE_BOXES_CATEGORY }
            .SelectMany(category => context.Game.storeItemsHashTable[category])
            .SelectMany(static shelf => shelf.StoreInfo ?? [])
            .FirstOrDefault(item => item.Code == request.entity_id);
        // Items without a price are rewards for videos, and not for sale.
        if (item is not { CostAmount: > 0 and var cost } || request.amount != Write((int)cost)
            || !TryPay(player, SG_COST_TYPE.CASH, (int)cost))
            return UpdateResult.Refused;
        player.deeds.Add(QuestEventType.PURCHASE_ITEM);
        return Rewards.Grant(player, item.rewardType == SG_REWARD_TYPE.BOX
            ? player.OpenBox(context.Game, item.ProductType!)
            : new() { coins = context.Game.GetStoreCount(item.rewardType, item.Amount, player.rooms.Count) });
    }

    static UpdateResult SellBundle(RequestContext context, Player player, PurchaseItemRequest request)
    {
        if (FindBundle(context, request.entity_id) is not { } bundle
            || player.offer.Contains(MarkOf(bundle))
            || !bundle.IsOpen(player.rooms.Count, (context.Now - Grace).ToUnixTimeSeconds())
                && !bundle.IsOpen(player.rooms.Count, (context.Now + Grace).ToUnixTimeSeconds())
            || request.amount != Write(bundle.OfferCost)
            || !TryPay(player, bundle.costType, bundle.OfferCost)) return UpdateResult.Refused;

        End(player, bundle);
        player.deeds.Add(QuestEventType.PURCHASE_ITEM);
        return Rewards.Grant(player, player.Unpack(context.Game, string.Join(',', (bundle.storeOffersInfo ?? []).Select(
            line =>
                $"{line.packRewardID}-{context.Game.GetStoreCount(line.rewardType, int.Parse(line.count, CultureInfo.InvariantCulture), player.rooms.Count)}"))));
    }

    static bool TryPay(Player player, SG_COST_TYPE currency, int cost)
    {
        var (coins, gems) = currency switch
        {
            SG_COST_TYPE.COINS => (cost, 0),
            SG_COST_TYPE.CASH => (0, cost),
            _ => (0, 0),
        };
        var scores = player.profile.scores;
        if (scores.coins < coins || scores.cash < gems) return false;
        scores.Change(coins, gems, 0, isDeduction: true);
        return true;
    }

    static void End(Player player, StoreItemCategories bundle)
    {
        if (!player.offer.Contains(MarkOf(bundle))) player.offer.Add(MarkOf(bundle));
    }

    static BoughtOffer MarkOf(StoreItemCategories bundle) => new(bundle.objectCode, bundle.Run);

    static StoreItemCategories? FindBundle(RequestContext context, string code) =>
        context.Game.storeItemsHashTable[STORE_OFFERS_CATEGORY].Find(bundle => bundle.objectCode == code);

    static List<DailyRewardsContent> GetRows(RequestContext context) =>
        context.Game.storeItemsHashTable[STORE_DAILY_CARDS_CATEGORY] is [{ dailyRewards: { } rows }, ..] ? rows : [];

    internal static DailyRewardsContent? FindRow(RequestContext context, string id) =>
        GetRows(context).Find(row => row.rewardIndexID == id);

    /// <summary>
    /// Whether the configuration allows these deals for their day: up to three that cost something, with at most one ball among them, and
    /// the gift of that day.
    /// </summary>
    static bool IsAllowed(RequestContext context, Player player, DailyRewardsModel deals)
    {
        var rows = deals.dailyrewards.ConvertAll(deal => FindRow(context, deal.category_id));
        if (rows.Contains(null) || rows.Distinct().Count() < rows.Count) return false;
        var (gifts, paid) = (rows.FindAll(static row => row!.IsGift), rows.FindAll(static row => !row!.IsGift));
        var planned = GetRows(context)
            .Where(static row => row.dailyRewardsTableType == DailyRewardsTableType.SCHEDULED_FREE_REWARDS).ToList();
        return paid.Count <= 3
            && paid.Count(static row => row!.rewardType == SG_REWARD_TYPE.BALL) <= 1
            && paid.TrueForAll(row => player.FindRoom(row!.courtID ?? "") is not null)
            && gifts.Count <= 1
            && gifts.TrueForAll(gift => deals.day < planned.Count
                ? gift == planned[deals.day]
                : gift!.dailyRewardsTableType == DailyRewardsTableType.RANDOMIZED_REWARD)
            && deals.dailyrewards.Zip(rows).All(deal => Fits(context, player, deal.First.entity_id, deal.Second!));
    }

    /// <summary>Whether a row of the configuration can offer this item to the player.</summary>
    static bool Fits(RequestContext context, Player player, string thing, DailyRewardsContent row)
    {
        var number = thing.Split('-') is [_, var last] ? $"o{last}" : "";
        switch (row.rewardType)
        {
            case SG_REWARD_TYPE.CARD:
                var courts = context.Game.itemListInfo;
                var reached = row.IsGift ? player.rooms.Count : courts.FindIndex(court => court.ID == row.courtID) + 1;
                return thing == $"{CARDS_CATEGORY}-{number.TrimStart('o')}"
                    && context.Game.GetCardItemWithID(number) is { } card
                    && card.cardCattagoryType == row.cardBallType
                    && courts.Take(reached).Any(court => court.QualifiedCode == card.roomUnlock)
                    // A card that the player doesn't have must be a gift, or come from a row that offers new cards.
                    && (row.IsGift || row.isNew || player.cards.Exists(owned => owned.card_id == number));
            case SG_REWARD_TYPE.BALL:
                return thing == $"{BALLS_CATEORY}-{number.TrimStart('o')}"
                    && context.Game.ballsListInfo.Exists(ball =>
                        ball.BallID == number && ball.type == row.cardBallType && !ball.iseventball);
            default:
                return thing == row.cardBallType;
        }
    }

    static string Write(int price) => price.ToString(CultureInfo.InvariantCulture);
}
