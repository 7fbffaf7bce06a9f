using System.Collections.Concurrent;
using System.Diagnostics;
using System.Net;
using Rimvale.Server;
using Rimvale.Server.Tests;

namespace Rimvale.Bench;

/// <summary>
/// Measures how long players wait while many are there, each with a request every two seconds, and what somebody can do to them who sends the
/// worst that is allowed. The server is a process of its own on this machine.
/// </summary>
static class LoadBench
{
    const int Players = 1000;

    static readonly TimeSpan Pause = TimeSpan.FromSeconds(2);
    static readonly TimeSpan Length = TimeSpan.FromSeconds(20);

    static readonly (string Name, string Query)[] Requests =
    [
        ("session", TestClient.SessionQuery),
        ("profile", "{getUserProfile{name scores{coins}}}"),
        ("update", "{updateUserProfile(profilePicColour:3){status,version}}"),
        ("update", "{updateUserProfile(name:\"Ännchen\",music:true){status,version}}"),
        ("all the best", "{getGlobalLeaderboard(page:1,limit:100){leaderboardInfo}}"),
        ("the league", "{getLeagueLeaderboard(page:1,limit:100){leagueLbInfo}}"),
    ];

    /// <summary>What takes the server the longest of all that it takes.</summary>
    static readonly (string Name, Func<string> Query)[] Worst =
    [
        ("nothing", static () => ""),
        ("everything at once", static () => $"{TestClient.SessionQuery[..^1]}getGlobalLeaderboard(page:1,limit:100){{leaderboardInfo}}getLeagueLeaderboard(page:1,limit:100){{leagueLbInfo}}}}"),
        ("30,000 friends", static () => $"{{getActiveFBFriendsProfile(fbids:\"{string.Join(',', Enumerable.Range(0, 60_000 / 6).Select(static i => $"{i:D5}"))}\"){{fbFriendsProfile}}}}"),
        ("too many names", static () => $"{{getUserProfile{{{string.Join(' ', Enumerable.Range(0, 8000).Select(static i => $"n{i}"))}}}}}"),
        ("the longest texts", static () => $"{{updateUserProfile(name:\"{new string('é', 1000)}\",deviceModel:\"{new string('é', 1000)}\",osVersion:\"{new string('é', 1000)}\"){{status}}}}"),
    ];

    public static async Task Run()
    {
        using var host = new Host(HostOptions.Headless);
        using var server = GameServer.Start(new()
        {
            Data = host.Files.Player.PathOf("server/players.db"), Content = host.Files.Content.Path, NewAccounts = 2 * Players,
        });
        using var client = new TestClient(server.Address, server.SigningKey);
        var ids = await Task.WhenAll(Enumerable.Range(0, Players).Select(_ => client.AddPlayer()));
        var villains = await Task.WhenAll(Enumerable.Range(0, 3).Select(_ => client.AddPlayer()));

        Console.WriteLine($"{Players} players, each with a request every {Pause.TotalSeconds} s; meanwhile somebody sends");
        Console.WriteLine($"{"",-24}{"answers",9}{"median",10}{"99 of 100",12}{"slowest",10}   slowest kind");
        foreach (var (name, makeQuery) in Worst)
        {
            using var end = new CancellationTokenSource(Length);
            var query = makeQuery();
            var attack = query is "" ? Task.CompletedTask : Task.WhenAll(villains.SelectMany(villain => Enumerable.Repeat(villain, 20)).Select(villain => Attack(client, villain, query, end.Token)));
            var times = new ConcurrentQueue<(string Kind, double Time)>();
            await Task.WhenAll(ids.Select((id, place) => Play(client, id, place, times, end.Token)));
            await attack;

            var sorted = times.OrderBy(static one => one.Time).ToArray();
            Console.WriteLine(
                $"{name,-24}{sorted.Length,9}{sorted[sorted.Length / 2].Time,7:F1} ms{sorted[sorted.Length * 99 / 100].Time,9:F1} ms{sorted[^1].Time,7:F1} ms   {sorted[^1].Kind}");
        }
    }

    static async Task Play(TestClient client, string id, int place, ConcurrentQueue<(string, double)> times, CancellationToken end)
    {
        try
        {
            await Task.Delay(Pause * place / Players, end);
            for (var i = place; ; i++)
            {
                var (kind, query) = Requests[i % Requests.Length];
                var start = Stopwatch.GetTimestamp();
                await client.Ask(id, query);
                var time = Stopwatch.GetElapsedTime(start);
                times.Enqueue((kind, time.TotalMilliseconds));
                await Task.Delay(time < Pause ? Pause - time : TimeSpan.Zero, end);
            }
        }
        catch (OperationCanceledException)
        {
            // The time is over.
        }
    }

    /// <summary>Sends one after the other, as fast as the server lets them.</summary>
    static async Task Attack(TestClient client, string id, string query, CancellationToken end)
    {
        while (!end.IsCancellationRequested)
            if (await client.GetStatus(id, query) >= HttpStatusCode.InternalServerError)
                throw new InvalidOperationException("The server has failed.");
    }
}
