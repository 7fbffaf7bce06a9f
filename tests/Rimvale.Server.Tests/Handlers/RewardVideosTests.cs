namespace Rimvale.Server.Tests;

public sealed class RewardVideosTests : IDisposable
{
    readonly TestServer _server = new();

    public void Dispose() => _server.Dispose();

    [Fact]
    public async Task There_are_some_each_day()
    {
        const string Start = "{startRewardVideoAd{uniqueAdId availableVideoAds}}";
        using var client = _server.Connect();
        var player = await client.AddPlayer();
        await _server.Look(player, static state => state.specialStats.available_video_ads = 0);

        _server.Pass(TimeSpan.FromHours(23));
        Assert.Equal("""{"uniqueAdId":"","availableVideoAds":0}""", (await client.Ask(player, Start)).ToJsonString());

        _server.Pass(TimeSpan.FromHours(1));
        var video = await client.Ask(player, Start);
        Assert.Equal(8, (int)video["availableVideoAds"]!);
        Assert.Equal((string)video["uniqueAdId"]!, await _server.Look(player, static state => state.video_ad));

        // Neither does anybody wait for a day that a wrong clock has begun.
        await _server.Look(player, static state => state.specialStats.available_video_ads = 0);
        _server.Pass(-TimeSpan.FromDays(100));
        Assert.Equal(8, (int)(await client.Ask(player, Start))["availableVideoAds"]!);
    }
}
