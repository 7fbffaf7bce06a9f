/*
 * Times the steps of a game start, each repeated on one host, and prints a row per step. The two
 * configuration steps work on files alone, while the last one runs a real sign-in against a local
 * server. That server keeps its database in the host's player folder, so it is declared after the
 * host and thereby disposed before it.
 */
using System.Diagnostics;
using Rimvale.Game;
using Rimvale.Game.Tests;
using Rimvale.Rules.Catalogue;
using Rimvale.Server;

namespace Rimvale.Bench;

/// <summary>A benchmark of what a player waits for while the game starts. It needs no window.</summary>
static class StartBench
{
    const int Times = 20;

    public static void Run()
    {
        Console.WriteLine($"{"to start the game",-40}{"first",10}{"median",13}{"slowest",13}");
        using var host = new Host(HostOptions.Headless);
        var files = new GameInfoFiles(new(host.Files.Player));
        var archive = GameCatalogue.Load(host.Files.Content.PathOf("config")).ToArchive().Zip;
        Measure("reading the downloaded configuration", () => files.RefineGameInfo(archive));
        Measure("reading the refined configuration", () => files.LoadSavedData());

        using var server = GameServer.Start(new()
        {
            Data = host.Files.Player.PathOf("server/players.db"), Content = host.Files.Content.Path
        });
        var servers = new ServerSettings(server.Address, server.GameStateAddress, server.SigningKey);
        Measure("signing in and loading the session", () =>
        {
            var game = MainGameHandler.Open(host, servers);
            // The launch advances only while frames run, so the loop drives them without pausing
            // until the game reports completion.
            game.InitVDOperations();
            while (!game.runTimeInfoHandler.launchOperationsCompleted) host.Frame(0.001f);
            // Each repetition opens its own game, so the previous one must be gone from the shared
            // host.
            game.Object.DestroyNow();
        });

        void Measure(string name, Action work)
        {
            var times = new double[Times];
            for (var i = 0; i < Times; i++)
            {
                var start = Stopwatch.GetTimestamp();
                work();
                times[i] = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
            }
            // Sorting moves the first run, usually slowed by just-in-time compilation, so keep it
            // beforehand.
            var first = times[0];
            Array.Sort(times);
            Console.WriteLine($"{name,-40}{first,10:F1} ms{times[Times / 2],10:F1} ms{times[^1],10:F1} ms");
        }
    }
}
