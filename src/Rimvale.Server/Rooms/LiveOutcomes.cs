using System.Collections.Concurrent;

namespace Rimvale.Server;

/// <summary>How a live match ended for one of its players. What counts for nobody is neither won nor lost.</summary>
enum LiveOutcome { Won, WonEarly, Lost, Void }

/// <summary>The end of a match between two players.</summary>
/// <param name="Room">Where they met.</param>
/// <param name="Number">Which of the room's matches it was, from 0; nothing if an earlier run of the server may have seen others there.</param>
/// <param name="Players">Who was there, and how it ended for them.</param>
sealed record LiveEnd(string Room, int? Number, IReadOnlyList<(string Account, LiveOutcome Outcome)> Players)
{
    /// <summary>When the rooms reported the end.</summary>
    public DateTimeOffset Time { get; init; }

    /// <summary>Whether the match was played to its end: nobody left, and one player has won.</summary>
    public bool IsPlayed => Players.Any(static it => it.Outcome == LiveOutcome.Won);

    public LiveOutcome For(string player) => Players.First(it => it.Account == player).Outcome;

    public string? FindOpponent(string player) => Players.FirstOrDefault(it => it.Account != player).Account;

    public bool IsOf(string match) =>
        Number is { } number
            ? match == RoomProtocol.GetMatchId(Room, number)
            : match == Room || match.StartsWith($"{Room}-", StringComparison.Ordinal);
}

/// <summary>How live matches ended, as the rooms saw it. Any thread may ask.</summary>
sealed class LiveOutcomes(TimeProvider clock)
{
    /// <summary>So long a game may take to tell of its match.</summary>
    static readonly TimeSpan Memory = TimeSpan.FromDays(1);

    /// <summary>So many ends are known of a player. A game tells of each match before it begins the next one, if it can tell anything.</summary>
    const int Most = 20;

    readonly ConcurrentDictionary<string, LiveEnd[]> _known = [];
    readonly DateTimeOffset _start = clock.GetUtcNow();
    DateTimeOffset _tidied = clock.GetUtcNow();

    /// <summary>Lets the rooms decide the match of a player who won't be back, if they haven't yet.</summary>
    public Action<string>? GiveUp { get; set; }

    public void Note(LiveEnd end)
    {
        var now = clock.GetUtcNow();
        end = end with { Time = now };
        foreach (var (player, _) in end.Players) _known[player] = [.. _known.GetValueOrDefault(player, []).TakeLast(Most - 1), end];
        if (now - _tidied < Memory) return;
        _tidied = now;
        foreach (var (player, ends) in _known)
            if (now - ends[^1].Time >= Memory)
                _known.TryRemove(KeyValuePair.Create(player, ends));
    }

    /// <summary>How a player's match ended, or nothing if the rooms don't know.</summary>
    public LiveEnd? Find(string player, string match) => Array.FindLast(_known.GetValueOrDefault(player, []), known => known.IsOf(match));

    /// <summary>Whether the server was away since then, so that its rooms may have forgotten.</summary>
    public bool MayHaveForgotten(long begun) => begun < _start.ToUnixTimeSeconds();

    /// <summary>Whether all is known here that has ended since then. What isn't is still played, then.</summary>
    public bool KnowsAllSince(long begun) => !MayHaveForgotten(begun) && begun >= (clock.GetUtcNow() - Memory).ToUnixTimeSeconds();
}
