using System.Globalization;

namespace Rimvale.Server;

/// <summary>Videos that are rewarded, a few a day.</summary>
static class RewardVideos
{
    /// <summary>Notes that a video begins. Only with its id the reward can be claimed.</summary>
    [GameStateQuery("startRewardVideoAd")]
    static object Start(World world, Player player)
    {
        BeginDay(world, player);
        player.video_ad = player.specialStats.available_video_ads > 0 ? Guid.NewGuid().ToString() : "";
        return new { uniqueAdId = player.video_ad, availableVideoAds = player.specialStats.available_video_ads };
    }

    /// <summary>Gives the player all videos again when their day is over.</summary>
    public static void BeginDay(World world, Player player)
    {
        var (stats, now) = (player.specialStats, world.Now.ToUnixTimeSeconds());
        if (now - long.Parse(stats.video_reward_start_time, CultureInfo.InvariantCulture) < world.Game.RGMasterValues.adCountResetTime) return;
        stats.video_reward_start_time = now.ToString(CultureInfo.InvariantCulture);
        stats.available_video_ads = world.Game.RGMasterValues.maxAdsPerDay;
    }
}
