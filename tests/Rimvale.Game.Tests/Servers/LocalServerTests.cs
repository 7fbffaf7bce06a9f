/*
 * Tests how games move between the server inside their own process and a separate server that uses
 * the same data file. A SeparateServer claims the data, StartSeparate starts a server under that
 * claim and announces its address, and the game shows in RestHost which server it uses. AskUntil
 * keeps sending queries during a move, so a single failed request fails the test.
 */
using Rimvale.Server;

namespace Rimvale.Game.Tests;

public sealed class LocalServerTests : IDisposable
{
    /// <summary>
    /// The doubled braces become one literal pair around the inserted query, as GraphQL requires.
    /// </summary>
    static readonly string Question = $"{{{SessionPartAttribute.GetQuestion(typeof(TutorialProgress))}}}";

    readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("rimvale-local-");

    /// <summary>
    /// StartSeparate opens this file, and the claim is made for the same path, so both must use
    /// this property.
    /// </summary>
    string Data => Path.Combine(_folder.FullName, "Server", "players.db");

    public void Dispose() => _folder.Delete(recursive: true);

    [Fact]
    public async Task An_open_game_goes_on_when_a_separate_server_takes_over_its_data_and_when_that_server_ends()
    {
        using var local = Open();
        using var game = await Start(local);
        string separate;
        using (var claim = new SeparateServer(Data))
        {
            // The start runs on another thread because the game must keep asking on this one while
            // its data change hands.
            var starting = Task.Run(() => StartSeparate(claim));
            AskUntil(game, () => starting.IsCompleted);
            using var server = await starting;
            separate = server.Address;
            AskUntil(game, () => game.Root.Servers.RestHost == separate);
        }
        // The server and then the claim have been disposed here, so the game must have found
        // another address.
        AskUntil(game, () => game.Root.Servers.RestHost != separate);
    }

    [Fact]
    public async Task A_game_that_starts_beside_a_separate_server_opens_with_its_player()
    {
        string player;
        using (var local = Open())
        using (var game = await Start(local))
            player = game.Root.PlayerIdentity.Account;

        using var claim = new SeparateServer(Data);
        using var server = StartSeparate(claim);
        using var beside = Open();
        using var next = await Start(beside);
        // The settings came from this game's own LocalServer, yet they lead to the separate
        // server, where the player from the first game is known.
        Assert.Equal((server.Address, player), (next.Root.Servers.RestHost, next.Root.PlayerIdentity.Account));
    }

    [Fact]
    public async Task An_open_game_finds_a_separate_server_that_restarts_at_once_at_another_address()
    {
        using var local = Open();
        // Declared outside the using blocks, because the game must outlive the first separate
        // server and meet the second one.
        TestGame game;
        using (var claim = new SeparateServer(Data))
        using (StartSeparate(claim))
            game = await Start(local);
        using (game)
        using (var claim = new SeparateServer(Data))
        using (var server = StartSeparate(claim))
            AskUntil(game, () => game.Root.Servers.RestHost == server.Address);
    }

    LocalServer Open() => new(_folder.FullName, HostOptions.Headless.ContentFolder,
        static (address, key) => new(address, $"{address}/graphql", key));

    async Task<TestGame> Start(LocalServer local)
    {
        var game = new TestGame(await local.GetSettings(), _folder.FullName);
        game.Root.InitVDOperations();
        // The launch goes on over several frames, and the tests need its results, such as the
        // player's account.
        game.RunUntil(() => game.Root.runTimeInfoHandler.launchOperationsCompleted);
        return game;
    }

    /// <summary>Starts a server as its program does, with a key for games on other machines.</summary>
    GameServer StartSeparate(SeparateServer claim)
    {
        var server = GameServer.Start(new() { Data = Data, Content = HostOptions.Headless.ContentFolder, SigningKey = "for friends" });
        // The address is known only once the server runs, so the announcement must follow the
        // start.
        claim.Announce(server.Address);
        return server;
    }

    /// <summary>Sends signed queries until a condition is met. None of them may fail.</summary>
    static void AskUntil(TestGame game, Func<bool> condition)
    {
        // The condition is checked after the query, so at least one query is sent even if the
        // condition already holds.
        do
        {
            var answer = game.Ask<WebRequestInfo>(answer => game.Root.Run(
                game.Root.webRequestHandler.Request(WEB_REQUEST_TYPE.GRAPH_QUERY, null, "test", answer, query: Question)));
            Assert.True(answer.isSuccess, answer.errorDescription);
        }
        while (!condition());
    }
}
