using System.Globalization;

namespace Rimvale.Server;

/// <summary>The reward boxes: starting their countdowns, and opening them.</summary>
static class RewardBoxes
{
    /// <summary>The tolerance for differences between the game's clock and the server's, and for the time that a request takes.</summary>
    static readonly TimeSpan Grace = TimeSpan.FromSeconds(2);

    [GameStateQuery]
    static UpdateResult Start(RequestContext context, Player player, StartBoxRequest request)
    {
        var late = (context.Now + Grace).ToUnixTimeSeconds();
        if (player.FindBox(request.slot_id)?.GetStatus(late) != BOX_STATUS.LOCKED
            || player.regularBoxes.Exists(box => box.GetStatus(late) == BOX_STATUS.TIMER_RUNNING)) return UpdateResult.Refused;

        var start = context.Now.ToUnixTimeSeconds().ToString(CultureInfo.InvariantCulture);
        player.FindBox(request.slot_id)!.start_time = start;
        return new BoxStarted(start);
    }

    [GameStateQuery]
    static UpdateResult Open(RequestContext context, Player player, OpenBoxRequest request) => request.reward_type switch
    {
        OpenBoxRequest.Regular => Sell(context, player, player.FindBox(request.slot_id), request.gems),
        OpenBoxRequest.WithoutSlot => Sell(context, player, player.match_box, request.gems),
        OpenBoxRequest.LeftBehind => LeaveBehind(player),
        OpenBoxRequest.Event => SpecialEvents.Take(context, player, request),
        OpenBoxRequest.Free => OpenFree(context, player, request.slot_id - FreeBoxes.FirstSlot),
        OpenBoxRequest.WinStreak => WinStreaks.Claim(context, player),
        OpenBoxRequest.League => OpenLeague(player),
        _ => throw new RequestException($"There are no boxes of type {request.reward_type}."),
    };

    static Granted LeaveBehind(Player player)
    {
        player.match_box = null;
        return new("{}");
    }

    /// <summary>Opens the oldest box from the league. Games also ask when there is none.</summary>
    static Granted OpenLeague(Player player)
    {
        if (player.league_boxes is not [var reward, ..]) return new("");
        player.league_boxes.RemoveAt(0);
        return Rewards.Grant(player, reward);
    }

    /// <param name="seen">The price in gems that the player saw, or null if the game didn't send it.</param>
    static UpdateResult Sell(RequestContext context, Player player, BoxesSessionInfo? box, int? seen)
    {
        if (box is null) return UpdateResult.Refused;
        var isFirst = LessonBoxes.IsFirst(context.Game.RGMasterValues, box);
        // The game has already taken this price from the player, so it counts even if the box has become cheaper since.
        var cost = seen ?? PriceAt(context.Now);
        if (cost < PriceAt(context.Now + Grace) || cost > player.profile.scores.cash) return UpdateResult.Refused;

        player.profile.scores.cash -= cost;
        player.regularBoxes.Remove(box);
        if (isFirst && !player.tutorial.power_card) player.regularBoxes.Add(LessonBoxes.MakeSecond(context.Game));
        if (box == player.match_box) player.match_box = null;
        return Rewards.Grant(player, MatchRewards.Of(box));

        int PriceAt(DateTimeOffset time) =>
            isFirst ? 0 : RewardBoxHelper.GetPrice(context.Game.rewardBoxTypes, box, time.ToUnixTimeSeconds());
    }

    static UpdateResult OpenFree(RequestContext context, Player player, int place)
    {
        player.ApplyDue(context.Game, context.Now + Grace);
        if (player.specialBoxes.ElementAtOrDefault(place) is not { } box
            || FreeBoxes.GetEnd(player.specialBoxes, place) > (context.Now + Grace).ToUnixTimeSeconds())
            return UpdateResult.Refused;

        FreeBoxes.Replace(player.specialBoxes, place, FreeBoxes.New(context.Game), context.Now.ToUnixTimeSeconds());
        player.ApplyDue(context.Game, context.Now);
        return Rewards.Grant(player, MatchRewards.Of(box));
    }
}
