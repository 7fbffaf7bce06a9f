using System.Net;
using System.Text;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Rimvale.Server.Tests;

public sealed class UserProfileTests : IDisposable
{
    readonly TestServer _server = new();

    public void Dispose() => _server.Dispose();

    [Theory]
    [InlineData("\"Ann\" \\ {}")]
    [InlineData("'; DROP TABLE p;")]
    [InlineData("Ünal Ağça <b>")]
    public async Task Names_with_special_characters_are_returned_unchanged(string name)
    {
        using var client = _server.Connect();
        var player = await client.AddPlayer();

        await client.Ask(player, $"{{updateUserProfile(name:{JsonSerializer.Serialize(name)}){{status,version}}}}");

        Assert.Equal(name, (string)(await client.Ask(player, "{getUserProfile{name}}"))["name"]!);
        Assert.Equal(name, (string)(await client.Start(player))["vdName"]!);
    }

    [Fact]
    public async Task A_profile_update_only_changes_the_values_that_it_contains()
    {
        using var client = _server.Connect();
        var player = await client.AddPlayer();
        var device = Convert.ToBase64String(Encoding.UTF8.GetBytes("Ännchens Rechner"));

        await client.Ask(player, $"{{updateUserProfile(device_name:\"{device}\",deviceModel:\"PC\"){{status,version}}}}");
        await client.Ask(player, "{updateUserProfile(music:false){status,version}}");
        await client.Ask(player, "{updateUserProfile(profilePicColour:9){status,version}}");
        Assert.Equal(HttpStatusCode.BadRequest, await client.GetStatus(player, "{updateUserProfile(profilePicColour:10){status}}"));
        foreach (var name in (string[])[" ", "\u200B", "Ann\u202E", "Ann\nBen", "日本", new('n', 17)])
            Assert.Equal(HttpStatusCode.BadRequest,
                await client.GetStatus(player, $"{{updateUserProfile(name:{JsonSerializer.Serialize(name)}){{status}}}}"));

        var profile = await client.Ask(player, "{getUserProfile{device_name music sounds profile_pic_colour}}");
        Assert.Equal(
            ("Ännchens Rechner", false, true, 9),
            ((string)profile["device_name"]!, (bool)profile["music"]!, (bool)profile["sounds"]!, (int)profile["profile_pic_colour"]!));
    }

    [Fact]
    public async Task Players_can_keep_a_name_that_is_longer_than_allowed_now()
    {
        var name = new string('n', 40);
        using var client = _server.Connect();
        var player = await client.AddPlayer();
        await _server.Look(player, state => state.profile.name = name);

        await client.Ask(player, $"{{updateUserProfile(name:\"{name}\",music:false){{status}}}}");

        var profile = await client.Ask(player, "{getUserProfile{name music}}");
        Assert.Equal((name, false), ((string)profile["name"]!, (bool)profile["music"]!));
    }

    [Fact]
    public async Task A_player_who_starts_over_gets_the_starting_items_and_keeps_their_name()
    {
        using var client = _server.Connect();
        var player = await client.AddPlayer();
        await client.Ask(player, "{updateUserProfile(name:\"Ann\"){status}}");
        await _server.Change(context =>
        {
            var state = context.Players.Get(player);
            state.tutorial.sling_shot = true;
            state.cards.Add(new() { card_id = "o9999" });
            state.profile.scores.coins = 9;
            state.BeginAnew(context.Game, context.Now);
            return true;
        });

        Assert.Equal(("Ann", 500, 3, false, 0), await _server.Look(player, static state =>
            (state.profile.name, state.profile.scores.coins, state.cards.Count, state.tutorial.sling_shot,
                state.profile.stats.matches_won)));
    }
}
