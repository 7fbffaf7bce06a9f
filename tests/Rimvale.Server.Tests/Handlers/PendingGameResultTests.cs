namespace Rimvale.Server.Tests;

public sealed class PendingGameResultTests : IDisposable
{
    readonly TestServer _server = new();

    public void Dispose() => _server.Dispose();

    [Fact]
    public async Task Who_left_a_match_has_lost_it_once()
    {
        using var client = _server.Connect();
        var player = await client.AddPlayer();
        await _server.Look(player, static state =>
        {
            state.profile.scores.trophies = 10;
            return state.match = new("m1", "o22");
        });

        foreach (var match in (string[])["m0", "m1", "m1"])
            Assert.Equal("""{"status":200}""", (await client.Ask(player, $"{{onPendingGameResult(match_id:\"{match}\"){{status}}}}")).ToJsonString());

        Assert.Equal((8, 1, 2), await _server.Look(player, static state =>
            (state.profile.scores.trophies, state.profile.stats.matches_lost, state.rooms[0].trophies_lost)));
    }
}
