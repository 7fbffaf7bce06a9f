/*
 * Starts a game server in this process and lets pairs of test players talk through its rooms. Run
 * first calls Cut, which interrupts one pair for 6 and then for 30 seconds, and afterwards
 * connects all pairs and measures the delay of their messages. Each wait goes through
 * RoomPlayer.Run, which gets a condition to wait for and the players concerned.
 */
using System.Diagnostics;
using System.Globalization;
using Rimvale.Game.Tests;
using Rimvale.Server;
using Rimvale.Server.Tests;

namespace Rimvale.Bench;

/// <summary>
/// A benchmark of the match rooms. It measures how long a message takes from one player to the other, and shows whether both can go on
/// after their connection was cut.
/// </summary>
static class RoomBench
{
    const int Messages = 50;

    public static async Task Run(int pairs)
    {
        using var host = new Host(HostOptions.Headless);
        // The limit leaves ten accounts beyond two for each pair, because the two calls of Cut
        // bring in four more players.
        using var server = GameServer.Start(new()
        {
            Data = host.Files.Player.PathOf("server/players.db"), Content = host.Files.Content.Path, NewAccounts = 2 * pairs + 10,
        });
        using var client = new TestClient(server.Address, server.SigningKey);
        var port = new Uri(server.Address).Port;
        foreach (var seconds in new[] { 6, 30 }) await Cut(client, port, seconds);

        var players = new List<RoomPlayer>();
        var ways = new List<double>();
        for (var i = 0; i < pairs; i++)
        {
            var (first, second) = await RoomPlayer.Meet(client, port);
            players.AddRange([first, second]);
        }
        // The text of a message is the time when it was sent. Sender and receiver can compare
        // times because they share one process and its clock.
        foreach (var player in players)
            player.Connection.OnRoomMessageReceived.Add((text, _) =>
                ways.Add(Stopwatch.GetElapsedTime(long.Parse(text, CultureInfo.InvariantCulture)).TotalMilliseconds));
        for (var i = 0; i < Messages; i++)
        {
            // Don't let all players send at the same moment.
            foreach (var group in players.Chunk(20))
            {
                foreach (var player in group) player.Connection.Send($"{Stopwatch.GetTimestamp()}", null, null);
                var next = Stopwatch.GetTimestamp();
                // All players take part in the 5 ms, not just the group that sent. With 200 pairs,
                // 20 groups make a round last at least 100 ms.
                RoomPlayer.Run(() => Stopwatch.GetElapsedTime(next).TotalMilliseconds >= 5, [.. players]);
            }
        }
        // Each message has one receiver, so 200 pairs wait for 50 * 400 = 20,000 delays. Sorted,
        // number 10,000 is the median and number 19,800 the 99th percentile.
        RoomPlayer.Run(() => ways.Count >= Messages * players.Count, [.. players]);
        ways.Sort();
        Console.WriteLine(
            $"{$"message delay, {pairs} pairs at once",-40}{"",13}{ways[ways.Count / 2],10:F1} ms{ways[ways.Count * 99 / 100],10:F1} ms");
        await Task.WhenAll(players.Select(static player => player.Connection.Disconnect()));
    }

    static async Task Cut(TestClient client, int port, int seconds)
    {
        using var relay = new Relay(port);
        // The pair connects through the relay's port instead of the server's, so that the cut hits
        // these two alone.
        var (first, second) = await RoomPlayer.Meet(client, relay.Port);
        relay.IsCut = true;
        var start = Stopwatch.GetTimestamp();
        RoomPlayer.Run(() => Stopwatch.GetElapsedTime(start).TotalSeconds >= seconds, first, second);
        relay.IsCut = false;
        RoomPlayer.Run(() => (first.Connection.IsOtherThere && second.Connection.IsOtherThere)
            || (first.Verdicts.Count > 0 && second.Verdicts.Count > 0), first, second);
        var end = first.Verdicts.Count > 0
            ? $"over: {first.Verdicts[0]?.ToString() ?? "unreachable"}, {second.Verdicts[0]?.ToString() ?? "unreachable"}"
            : "both reconnected";
        // The time counts from the cut, so it includes the seconds without a connection.
        Console.WriteLine($"{$"{seconds} s without a connection",-40}{end} after {Stopwatch.GetElapsedTime(start).TotalSeconds:F1} s");
        await Task.WhenAll(first.Connection.Disconnect(), second.Connection.Disconnect());
    }
}
