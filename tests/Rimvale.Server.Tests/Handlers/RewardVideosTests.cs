using Rimvale.Rules;

namespace Rimvale.Server.Tests;

public sealed class RewardVideosTests : IDisposable
{
    const string Start = "{startRewardVideoAd{uniqueAdId availableVideoAds}}";

    readonly TestServer _server = new();

    public void Dispose() => _server.Dispose();

    [Fact]
    public async Task New_videos_are_available_each_day()
    {
        using var client = _server.Connect();
        var player = await client.AddPlayer();
        await _server.Look(player, static state => state.specialStats.available_video_ads = 0);

        _server.Pass(TimeSpan.FromHours(23));
        Assert.Equal("""{"uniqueAdId":"","availableVideoAds":0}""", (await client.Ask(player, Start)).ToJsonString());

        _server.Pass(TimeSpan.FromHours(1));
        var video = await client.Ask(player, Start);
        Assert.Equal(8, (int)video["availableVideoAds"]!);
        Assert.Equal((string)video["uniqueAdId"]!, await _server.Look(player, static state => state.video_ad));

        // If the day began while the clock was ahead, players don't have to wait for its end.
        await _server.Look(player, static state => state.specialStats.available_video_ads = 0);
        _server.Pass(-TimeSpan.FromDays(20));
        Assert.Equal(8, (int)(await client.Ask(player, Start))["availableVideoAds"]!);
    }

    [Theory]
    [InlineData(VideoRewardTypeEnum.COINS, 0, "600 20 1000 False 7")]
    [InlineData(VideoRewardTypeEnum.GEMS, 0, "500 22 1000 False 7")]
    [InlineData(VideoRewardTypeEnum.REWARDBOXTIME, 1, "500 20 -800 False 7")]
    [InlineData(VideoRewardTypeEnum.NONE, 0, "500 20 1000 True 7")]
    [InlineData(VideoRewardTypeEnum.REWARDBOXTIME, 2, null)]
    [InlineData((VideoRewardTypeEnum)9, 0, null)]
    public async Task A_watched_video_is_rewarded_once(VideoRewardTypeEnum kind, int slot, string? expected)
    {
        using var client = _server.Connect();
        var player = await client.AddPlayer();
        await _server.Look(player, static state => state.regularBoxes =
            [new() { slot_number = "1", unlock_duration = "7200", start_time = "1000" },
                new() { slot_number = "2", unlock_duration = "7200" }]);
        var before = await Describe();
        var id = (string)(await client.Ask(player, Start))["uniqueAdId"]!;

        // No time has passed in which the video could have been watched.
        Assert.False(await Claim(id));
        _server.Pass(TimeSpan.FromSeconds(7));
        Assert.False(await Claim("another"));
        Assert.Equal(before, await Describe());
        Assert.Equal(expected is not null, await Claim(id));
        Assert.Equal(expected ?? before, await Describe());
        Assert.False(await Claim(expected is null ? "" : id));
        Assert.Equal(expected ?? before, await Describe());

        async Task<bool> Claim(string video) => (bool)(await client.Ask(player,
            $"{{processVideoAdRewards(uniqueAdId:\"{video}\",video_ad_type:{(int)kind},slot_id:{slot},reward_amount:0){{status,validationResult}}}}"))["validationResult"]!;

        async Task<string> Describe() => await _server.Look(player, static state =>
            $"{state.profile.scores.coins} {state.profile.scores.cash} {state.regularBoxes[0].start_time} {state.specialStats.has_unused_video} {state.specialStats.available_video_ads}");
    }
}
