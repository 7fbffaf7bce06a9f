using System.Collections.Concurrent;
using System.Diagnostics;
using System.Net;
using Rimvale.Server;
using Rimvale.Server.Tests;

namespace Rimvale.Bench;

/// <summary>
/// A benchmark of the server under load. It measures how long many players wait for responses, each with a request every two seconds, while
/// a few accounts send the requests that cost the server most. The server runs in its own process on this machine.
/// </summary>
static class LoadBench
{
    const int Players = 1000;

    static readonly TimeSpan Pause = TimeSpan.FromSeconds(2);
    static readonly TimeSpan WarmUp = TimeSpan.FromSeconds(10);
    static readonly TimeSpan Length = TimeSpan.FromSeconds(15);

    const string Unsigned = "{getUserProfile{name}}";

    static readonly (string Name, string Query)[] Requests =
    [
        ("session", TestClient.SessionQuery),
        ("profile", "{getUserProfile{name scores{coins}}}"),
        ("update", "{updateUserProfile(profilePicColour:3){status,version}}"),
        ("update", "{updateUserProfile(name:\"Ännchen\",music:true){status,version}}"),
        ("global leaderboard", "{getGlobalLeaderboard(page:1,limit:100){leaderboardInfo}}"),
        ("league leaderboard", "{getLeagueLeaderboard(page:1,limit:100){leagueLbInfo}}"),
    ];

    /// <summary>
    /// The requests that cost the server most, and how many accounts send each of them as fast as possible. Each account sends ten at a
    /// time.
    /// </summary>
    static readonly (string Name, int Senders, string Query)[] Worst =
    [
        ("nothing", 0, ""),
        ("everything at once", 3,
            $"{TestClient.SessionQuery[..^1]}getGlobalLeaderboard(page:1,limit:100){{leaderboardInfo}}getLeagueLeaderboard(page:1,limit:100){{leagueLbInfo}}}}"),
        ("10,000 friends", 3,
            $"{{getActiveFBFriendsProfile(fbids:\"{string.Join(',', Enumerable.Range(0, 10_000))}\"){{fbFriendsProfile}}}}"),
        ("too many names", 3, $"{{getUserProfile{{{string.Join(' ', Enumerable.Range(0, 8000).Select(static i => $"n{i}"))}}}}}"),
        ("unsigned requests", 3, Unsigned),
        ("the longest texts", 3,
            $"{{updateUserProfile(appVersion:\"{new string('é', 1000)}\",deviceModel:\"{new string('é', 1000)}\",osVersion:\"{new string('é', 1000)}\"){{status}}}}"),
    ];

    public static async Task Run()
    {
        using var host = new Host(HostOptions.Headless);
        var options = new ServerOptions
        {
            Data = host.Files.Player.PathOf("server/players.db"), Content = host.Files.Content.Path, NewAccounts = 2 * Players
        };
        string[] ids;
        string key;
        ConcurrentDictionary<string, string> secrets;
        using (var first = GameServer.Start(options))
        using (var client = new TestClient(first.Address, first.SigningKey))
        {
            ids = await Task.WhenAll(Enumerable.Range(0, Players + 3).Select(_ => client.AddPlayer()));
            (key, secrets) = (first.SigningKey, client.Secrets);
        }

        using var server = Process.Start(new ProcessStartInfo(
            "dotnet",
            [typeof(GameServer).Assembly.Location, "--address", "http://127.0.0.1:0", "--data", options.Data, "--content", options.Content])
        { RedirectStandardOutput = true })!;
        try
        {
            using var client = new TestClient((await server.StandardOutput.ReadLineAsync())!.Split(' ')[^1], key) { Secrets = secrets };
            await Measure(client, ids, Worst[0], WarmUp);
            Console.WriteLine($"{Players} players, each with a request every {Pause.TotalSeconds} s, while a few accounts send");
            Console.WriteLine($"{"",-22}{"responses",10}{"median",10}{"99 of 100",13}{"slowest",12}{"server's work",17}");
            foreach (var worst in Worst)
            {
                var before = server.TotalProcessorTime;
                var times = await Measure(client, ids, worst, Length);
                server.Refresh();
                var work = (server.TotalProcessorTime - before) / Length;
                Console.WriteLine(
                    $"{worst.Name,-22}{times.Length,10}{times[times.Length / 2].Time,7:F1} ms{times[times.Length * 99 / 100].Time,10:F1} ms{times[^1].Time,9:F1} ms"
                    + $"{work,11:F2} cores   slowest: {times[^1].Kind}");
            }
        }
        finally
        {
            server.Kill();
        }
    }

    /// <summary>Lets all players send requests for some time, and returns the response times in milliseconds, the shortest first.</summary>
    static async Task<(string Kind, double Time)[]> Measure(TestClient client, string[] ids,
        (string Name, int Senders, string Query) worst, TimeSpan length)
    {
        using var end = new CancellationTokenSource(length);
        var times = new ConcurrentQueue<(string Kind, double Time)>();
        var senders = ids[Players..].Take(worst.Senders).SelectMany(static id => Enumerable.Repeat(id, 10))
            .Select(id => Flood(client, id, worst.Query, end.Token));
        await Task.WhenAll([.. ids.Take(Players).Select((id, place) => Play(client, id, place, times, end.Token)), .. senders]);
        return [.. times.OrderBy(static one => one.Time)];
    }

    static async Task Play(TestClient client, string id, int place, ConcurrentQueue<(string, double)> times, CancellationToken end)
    {
        try
        {
            await Task.Delay(Pause * place / Players, end);
            for (var i = place; ; i++)
            {
                var (kind, text) = Requests[i % Requests.Length];
                var query = client.Sign(id, text, time: DateTimeOffset.UtcNow);
                var start = Stopwatch.GetTimestamp();
                using (var reply = await client.Send(query)) reply.EnsureSuccessStatusCode();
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

    /// <summary>Sends one request after the other, as fast as the server responds.</summary>
    static async Task Flood(TestClient client, string id, string query, CancellationToken end)
    {
        while (!end.IsCancellationRequested)
            if (await client.GetStatus(id, query, query == Unsigned ? "" : id) >= HttpStatusCode.InternalServerError)
                throw new InvalidOperationException("The server has failed.");
    }
}
