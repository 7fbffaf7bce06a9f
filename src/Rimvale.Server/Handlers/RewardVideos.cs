using System.Globalization;

namespace Rimvale.Server;

/// <summary>The rewarded videos. Players can watch a few of them per day.</summary>
static class RewardVideos
{
    /// <summary>The minimum time from a video's start to its reward, in seconds. All videos are longer.</summary>
    const long ShortestVideo = 5;

    [GameStateQuery]
    static VideoStarted Start(RequestContext context, Player player, StartVideoQuestion request)
    {
        player.specialStats = GetToday(context, player);
        player.video_ad = player.specialStats.available_video_ads > 0 ? Guid.NewGuid().ToString() : "";
        player.video_begun = context.Now.ToUnixTimeSeconds();
        return new(player.video_ad, player.specialStats.available_video_ads);
    }

    /// <summary>
    /// Gives the reward for a video that the player has watched. Only then is the video counted, so one that was closed early isn't used
    /// up.
    /// </summary>
    [GameStateQuery]
    static UpdateResult Claim(RequestContext context, Player player, ClaimVideoRequest request)
    {
        if (player.video_ad is "" || request.uniqueAdId != player.video_ad) return UpdateResult.Refused;
        // A negative duration means that the clock was set back since the video's start. The duration can't be checked then.
        if (context.Now.ToUnixTimeSeconds() - player.video_begun is >= 0 and < ShortestVideo) return UpdateResult.Refused;
        var kind = (VideoRewardTypeEnum)request.video_ad_type;
        var stats = GetToday(context, player);
        switch (kind)
        {
            case VideoRewardTypeEnum.NONE:
                stats.has_unused_video = true;
                break;
            case VideoRewardTypeEnum.COINS or VideoRewardTypeEnum.GEMS:
                var (coins, gems) = context.Game.GetVideoReward(kind, player.rooms.Count);
                player.profile.scores.Change(coins, gems, 0, isDeduction: false);
                break;
            case VideoRewardTypeEnum.REWARDBOXTIME when player.FindBox(request.slot_id) is { start_time: not "" } box:
                box.ShortenCountdown(context.Game.RGMasterValues.videoRewardBoxTime);
                break;
            default:
                return UpdateResult.Refused;
        }
        stats.available_video_ads--;
        (player.specialStats, player.video_ad) = (stats, "");
        return new();
    }

    /// <summary>Returns the player's counters as they are today. A new day makes all videos available again.</summary>
    public static SpecialStats GetToday(RequestContext context, Player player)
    {
        var (stats, length) = (player.specialStats, Math.Max(1, context.Game.RGMasterValues.adCountResetTime));
        var start = long.Parse(stats.video_reward_start_time, CultureInfo.InvariantCulture);
        var days = (context.Now.ToUnixTimeSeconds() - start) / length;
        // A negative number of days means that the saved day began while the clock was ahead. That day ends at once.
        return days is 0 ? stats : stats with
        {
            video_reward_start_time = (start + (days * length)).ToString(CultureInfo.InvariantCulture),
            available_video_ads = context.Game.RGMasterValues.maxAdsPerDay,
        };
    }
}
