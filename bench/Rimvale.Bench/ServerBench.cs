/*
 * Measures how long a server in the same process takes to answer its clients, in two stages. First
 * the players sign in one after another, which gives one time per player and fills the list of
 * ids. Then all those ids send an update at once, in repeated rounds, and both sets of times go to
 * the same report.
 */
using System.Collections.Concurrent;
using System.Diagnostics;
using Rimvale.Server;
using Rimvale.Server.Tests;

namespace Rimvale.Bench;

/// <summary>A benchmark of the server's response times. The clients run on the same machine, and updates are saved to its disk.</summary>
static class ServerBench
{
    const int Times = 20;

    public static async Task Run(int players)
    {
        using var host = new Host(HostOptions.Headless);
        using var server = GameServer.Start(new()
        {
            Data = host.Files.Player.PathOf("server/players.db"), Content = host.Files.Content.Path, NewAccounts = players,
        });
        using var client = new TestClient(server.Address, server.SigningKey);

        Console.WriteLine($"{"time to the response",-40}{"first",10}{"median",13}{"99 of 100",13}");
        var ids = new List<string>();
        var starts = new List<double>();
        for (var i = 0; i < players; i++)
        {
            starts.Add(await Time(async () =>
            {
                await client.Start();
                ids.Add(await client.AddPlayer());
                await client.Ask(ids[^1], TestClient.SessionQuery);
            }));
        }
        // The report takes the first time without a check, so at least one player is needed.
        Report("a new player, from sign-in to session", starts);

        // The sends finish on several threads, so the times are collected in a thread-safe queue,
        // in order of completion.
        var updates = new ConcurrentQueue<double>();
        for (var i = 0; i < Times; i++)
        {
            var query = $"{{updateUserProfile(profilePicColour:{i % 10}){{status,version}}}}";
            // A round starts only after the last answer of the previous one.
            await Task.WhenAll(ids.Select(id => Task.Run(async () => updates.Enqueue(await Time(() => client.Ask(id, query))))));
        }
        Report($"{players} players who send at once", updates);
    }

    static async Task<double> Time(Func<Task> work)
    {
        var start = Stopwatch.GetTimestamp();
        await work();
        return Stopwatch.GetElapsedTime(start).TotalMilliseconds;
    }

    static void Report(string name, IEnumerable<double> times)
    {
        var first = times.First();
        double[] sorted = [.. times.Order()];
        // With 200 times, these are the entries at index 100 and 198 of the sorted ones; with 20,
        // the last is simply the slowest.
        Console.WriteLine($"{name,-40}{first,10:F1} ms{sorted[sorted.Length / 2],10:F1} ms{sorted[sorted.Length * 99 / 100],10:F1} ms");
    }
}
