using System.IO.Compression;
using System.Net;
using System.Net.Sockets;
using Rimvale.Rules;
using Rimvale.Rules.Catalogue;

namespace Rimvale.Server.Tests;

public sealed class GameServerTests : IDisposable
{
    readonly TestServer _server = new();

    public void Dispose() => _server.Dispose();

    [Theory]
    [InlineData("/ping.json", "a1b2-3", "a1b2-3")]
    [InlineData("/no-such-thing.json", "a1b2-3", "a1b2-3")]
    [InlineData("/ping.json", "<a nonce>", null)]
    public async Task Responses_return_the_nonce_so_that_games_recognise_them(string path, string nonce, string? returned)
    {
        using var client = _server.Connect();
        using var response = await client.GetAbsolute(path, nonce: nonce);
        Assert.Equal(returned, response.Headers.TryGetValues("nonce", out var values) ? Assert.Single(values) : null);
    }

    [Fact]
    public async Task A_players_progress_is_the_same_after_a_restart()
    {
        using var first = _server.Connect();
        var start = await first.Start();
        Assert.False((bool)start["isLogin"]!);
        var player = await first.AddPlayer();

        using (var download = await first.Get($"game-info/download.json?username={player}&language=en"))
        using (var archive = new ZipArchive(await download.Content.ReadAsStreamAsync()))
            Assert.NotNull(archive.GetEntry("GameInfo.json"));

        var session = await first.Ask(player, TestClient.SessionQuery);
        Assert.Equal(TestClient.SessionParts.Count, session.AsObject().Count);
        Assert.Equal("o22", (string)session["getRoomsInfo"]!["rooms"]![0]!["room_id"]!);
        Assert.True((bool)session["getTutorialInfo"]!["scoring"]!);
        Assert.Equal(500, (int)session["getUserProfile"]!["scores"]!["coins"]!);

        await _server.Look(player, static state => state.cards.Find(static card => card.card_id == "o50")!.cards_count = 100);
        var upgrade = await first.Ask(player, "{upgradeCardLevel(type:1,entity_id:50){status,validationResult,version}}");
        Assert.Equal("""{"status":200,"validationResult":true,"version":1}""", upgrade.ToJsonString());
        var before = await first.Ask(player, TestClient.SessionQuery);
        Assert.Equal(2, (int)before["getCardsInfo"]!["cards"]![0]!["level"]!);

        _server.Restart();
        using var second = _server.Connect();
        start = await second.Start(player);
        Assert.True((bool)start["isLogin"]!);
        Assert.Equal(before.ToJsonString(), (await second.Ask(player, TestClient.SessionQuery)).ToJsonString());
        Assert.Empty(_server.Log);
    }

    [Fact]
    public async Task The_connections_from_one_network_are_limited()
    {
        var connections = new List<TcpClient>();
        try
        {
            for (var i = 0; i < 1200; i++) connections.Add(new(_server.Address.Host, _server.Address.Port));
            Assert.Equal(0, await connections[^1].GetStream().ReadAsync(new byte[1]));
        }
        finally
        {
            connections.ForEach(static connection => connection.Dispose());
        }
        using var client = _server.Connect();
        while (true)
        {
            try
            {
                Assert.False((bool)(await client.Start())["isLogin"]!);
                return;
            }
            catch (HttpRequestException)
            {
                // The server needs a moment to notice that the 1200 connections are closed.
                await Task.Delay(10);
            }
        }
    }

    [Fact]
    public void The_server_does_not_start_if_its_port_is_taken_for_UDP()
    {
        var port = LastingPort.Find();
        using var other = new UdpClient(new IPEndPoint(IPAddress.Loopback, port));
        var error = Assert.Throws<IOException>(() => GameServer.Start(new()
        {
            Address = $"http://127.0.0.1:{port}", Data = Path.Combine(Path.GetDirectoryName(_server.Data)!, "other.db"),
            Content = Content.Root,
        }));
        Assert.Contains($"port {port} for UDP", error.Message);
        Assert.Empty(_server.Log);
        // The failed start must have released the port for TCP.
        using var listener = new TcpListener(IPAddress.Loopback, port);
        listener.Start();
    }

    [Fact]
    public void The_server_does_not_start_with_mistakes_in_its_content_and_lists_them()
    {
        var folder = Directory.CreateTempSubdirectory("rimvale-content-");
        try
        {
            ContentCopy.Make(Content.Root, folder.FullName);
            File.Delete(PathOf("config/leagues.json"));
            File.Delete(PathOf("pages/terms.html"));
            File.Delete(PathOf("news/summer-fair.svg"));
            File.AppendAllText(PathOf("pages/help.html"), "{icons/no-such-picture} {no_such_text}");
            Change("DataFiles/Localization/es.json", "\"help_page_title\"", "\"help_page_titel\"");
            Change("DataFiles/Localization/pt-br.json", "\"pt-br\",", "\"pt-br\"");
            Directory.CreateDirectory(PathOf("downloads"));
            File.WriteAllText(PathOf("downloads/harbour.zip"), "no archive");

            var error = Assert.Throws<CatalogueException>(() => GameServer.Start(new() { Data = _server.Data, Content = folder.FullName }));

            Assert.Equal(
            [
                "leagues.json: ",
                "DataFiles/Localization/pt-br.json: line 3",
                "DataFiles/Localization/es.json: help_page_title",
                "pages/help.html: icons/no-such-picture",
                "DataFiles/Localization/en.json: no_such_text",
                "DataFiles/Localization/es-mx.json: no_such_text",
                "DataFiles/Localization/es.json: no_such_text",
                "pages/terms.html: ",
                "news.json: summer-fair",
                "downloads/harbour.zip: ",
            ], error.Faults.Select(static fault => $"{fault.File}: {fault.Entry}"));
        }
        finally
        {
            folder.Delete(recursive: true);
        }

        string PathOf(string file) => Path.Combine(folder.FullName, file);

        void Change(string file, string from, string to)
        {
            var text = File.ReadAllText(PathOf(file));
            Assert.Contains(from, text);
            File.WriteAllText(PathOf(file), text.Replace(from, to, StringComparison.Ordinal));
        }
    }

    [Theory]
    [InlineData("http://127.0.0.l:0")]
    [InlineData("http://loopback.:0")]
    [InlineData("http://*:0")]
    [InlineData("127.0.0.1:0")]
    public void The_server_does_not_start_with_a_mistyped_address(string address) =>
        Assert.Throws<FormatException>(() => GameServer.Start(new() { Address = address, Data = _server.Data, Content = Content.Root }));

    [Fact]
    public void A_device_file_such_as_dev_null_cannot_be_the_data_file()
    {
        if (OperatingSystem.IsWindows()) return;
        Assert.Throws<IOException>(() => GameServer.Start(new() { Data = "/dev/null", Content = Content.Root }));
        Assert.True(File.Exists("/dev/null"));
    }

    [Fact]
    public void A_folder_cannot_be_the_data_file()
    {
        var folder = Path.GetDirectoryName(Path.GetFullPath(_server.Data))!;
        var error = Assert.Throws<IOException>(() => GameServer.Start(new() { Data = folder, Content = Content.Root }));
        Assert.Contains(Path.Combine(folder, "players.db"), error.Message);
    }

    [Fact]
    public async Task Games_can_sign_with_the_key_that_the_server_made_and_with_the_chosen_one()
    {
        _server.Restart(static options => options with { SigningKey = "chosen" });
        using var client = _server.Connect();
        var player = await client.AddPlayer();
        await client.Ask(player, TestClient.SessionQuery);
        using var friend = new TestClient(_server.Address.OriginalString, "chosen") { Secrets = client.Secrets };
        await friend.Ask(player, TestClient.SessionQuery);
        using var stranger = new TestClient(_server.Address.OriginalString, "guessed") { Secrets = client.Secrets };
        var refusal = await Assert.ThrowsAsync<InvalidOperationException>(() => stranger.Ask(player, TestClient.SessionQuery));
        Assert.Contains(QueryData.WrongSignature, refusal.Message);
    }

    [Fact]
    public void The_signing_key_is_kept_in_a_private_file()
    {
        var key = _server.SigningKey;
        _server.Restart();

        Assert.Equal(key, _server.SigningKey);
        if (!OperatingSystem.IsWindows())
            Assert.Equal(UnixFileMode.UserRead | UnixFileMode.UserWrite, File.GetUnixFileMode(Path.ChangeExtension(_server.Data, ".key")));
    }
}
