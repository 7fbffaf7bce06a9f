using System.Globalization;

namespace Rimvale.Server;

/// <summary>Starts the countdowns of boxes, and opens boxes.</summary>
static class RewardBoxes
{
    /// <summary>The game's clock may be that much ahead or behind, and a request takes its time.</summary>
    static readonly TimeSpan Grace = TimeSpan.FromSeconds(2);

    [GameStateQuery]
    static UpdateResult Start(World world, Player player, StartBoxRequest request)
    {
        var late = (world.Now + Grace).ToUnixTimeSeconds();
        if (player.FindBox(request.slot_id)?.GetStatus(late) != BOX_STATUS.LOCKED
            || player.regularBoxes.Exists(box => box.GetStatus(late) == BOX_STATUS.TIMER_RUNNING)) return UpdateResult.Refused;

        var start = world.Now.ToUnixTimeSeconds().ToString(CultureInfo.InvariantCulture);
        player.FindBox(request.slot_id)!.start_time = start;
        return new BoxStarted(start);
    }

    [GameStateQuery]
    static UpdateResult Open(World world, Player player, OpenBoxRequest request) => request.reward_type switch
    {
        OpenBoxRequest.Regular => Sell(world, player, player.FindBox(request.slot_id), request.gems),
        OpenBoxRequest.WithoutSlot => Sell(world, player, player.match_box, request.gems),
        OpenBoxRequest.LeftBehind => LeaveBehind(player),
        OpenBoxRequest.Event => SpecialEvents.Take(world, player, request),
        OpenBoxRequest.Free => OpenFree(world, player, request.slot_id - FreeBoxes.FirstSlot),
        OpenBoxRequest.WinStreak => WinStreaks.Claim(world, player),
        OpenBoxRequest.League => OpenLeague(player),
        _ => throw new RequestException($"There are no boxes of the kind {request.reward_type}."),
    };

    static Granted LeaveBehind(Player player)
    {
        player.match_box = null;
        return new("{}");
    }

    /// <summary>The box of the first week that ended. A player who wins none asks all the same.</summary>
    static Granted OpenLeague(Player player)
    {
        if (player.league_boxes is not [var reward, ..]) return new("");
        player.league_boxes.RemoveAt(0);
        return Rewards.Grant(player, reward);
    }

    /// <param name="seen">The price that the player saw.</param>
    static UpdateResult Sell(World world, Player player, BoxesSessionInfo? box, int? seen)
    {
        if (box is null) return UpdateResult.Refused;
        var isFirst = LessonBoxes.IsFirst(world.Game.RGMasterValues, box);
        // The player has paid it already, so it holds even if the box has become cheaper since.
        var cost = seen ?? PriceAt(world.Now);
        if (cost < PriceAt(world.Now + Grace) || cost > player.profile.scores.cash) return UpdateResult.Refused;

        player.profile.scores.cash -= cost;
        player.regularBoxes.Remove(box);
        if (isFirst && !player.tutorial.power_card) player.regularBoxes.Add(LessonBoxes.MakeSecond(world.Game));
        if (box == player.match_box) player.match_box = null;
        return Rewards.Grant(player, MatchRewards.Of(box));

        int PriceAt(DateTimeOffset time) => isFirst ? 0 : RewardBoxHelper.GetPrice(world.Game.rewardBoxTypes, box, time.ToUnixTimeSeconds());
    }

    static UpdateResult OpenFree(World world, Player player, int place)
    {
        player.Turn(world.Game, world.Now + Grace);
        if (player.specialBoxes.ElementAtOrDefault(place) is not { } box || FreeBoxes.GetEnd(player.specialBoxes, place) > (world.Now + Grace).ToUnixTimeSeconds())
            return UpdateResult.Refused;

        FreeBoxes.Replace(player.specialBoxes, place, FreeBoxes.New(world.Game), world.Now.ToUnixTimeSeconds());
        player.Turn(world.Game, world.Now);
        return Rewards.Grant(player, MatchRewards.Of(box));
    }
}
