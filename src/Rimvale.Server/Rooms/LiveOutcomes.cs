using System.Collections.Concurrent;

namespace Rimvale.Server;

/// <summary>How a live match ended for one of its players. A void match counts for neither of them.</summary>
enum LiveOutcome { Won, WonEarly, Lost, Void }

/// <summary>How a match between two players ended.</summary>
/// <param name="Room">The room in which it was played.</param>
/// <param name="Number">
/// The match's number in the room, from 0. Null if the server was restarted since the room was opened, and may not know earlier matches.
/// </param>
/// <param name="Players">The players' accounts, and how the match ended for each.</param>
sealed record LiveEnd(string Room, int? Number, IReadOnlyList<(string Account, LiveOutcome Outcome)> Players)
{
    /// <summary>When the rooms reported the end.</summary>
    public DateTimeOffset Time { get; init; }

    /// <summary>
    /// The accounts for which the matchmaker has counted the match. A game can begin and end the same match again, which must not make its
    /// player seem more reliable. Only for use on the thread that changes the data.
    /// </summary>
    public HashSet<string> Counted { get; } = [];

    /// <summary>Whether the match was played to its end: nobody left, and one player has won.</summary>
    public bool IsPlayed => Players.Any(static it => it.Outcome == LiveOutcome.Won);

    public LiveOutcome For(string player) => Players.First(it => it.Account == player).Outcome;

    public string? FindOpponent(string player) => Players.FirstOrDefault(it => it.Account != player).Account;

    public bool IsOf(string match) =>
        Number is { } number
            ? match == RoomProtocol.GetMatchId(Room, number)
            : match == Room || match.StartsWith($"{Room}-", StringComparison.Ordinal);
}

/// <summary>How live matches ended, as the match rooms decided it. Any thread can look this up.</summary>
sealed class LiveOutcomes(TimeProvider clock)
{
    /// <summary>How long the server remembers how a match ended, to check the games' reports.</summary>
    static readonly TimeSpan Memory = TimeSpan.FromDays(1);

    /// <summary>
    /// The maximum number of matches to remember for a player. Few are needed: if a game can report a match at all, it does so before the
    /// next one begins.
    /// </summary>
    const int Max = 20;

    readonly ConcurrentDictionary<string, LiveEnd[]> _known = [];
    readonly DateTimeOffset _start = clock.GetUtcNow();
    DateTimeOffset _tidied = clock.GetUtcNow();

    /// <summary>Ends the match of a player who won't return to it, unless it has ended already. Called with the player's account.</summary>
    public Action<string>? GiveUp { get; set; }

    /// <summary>Called when a match has ended. It must return quickly, because all match rooms wait for it.</summary>
    public Action<LiveEnd>? Ended { get; set; }

    public void Note(LiveEnd end)
    {
        var now = clock.GetUtcNow();
        end = end with { Time = now };
        foreach (var (player, _) in end.Players) _known[player] = [.. _known.GetValueOrDefault(player, []).TakeLast(Max - 1), end];
        Ended?.Invoke(end);
        if (now - _tidied < Memory) return;
        _tidied = now;
        foreach (var (player, ends) in _known)
            if (now - ends[^1].Time >= Memory)
                _known.TryRemove(KeyValuePair.Create(player, ends));
    }

    /// <summary>Returns how a player's match ended, or null if the match rooms don't know.</summary>
    public LiveEnd? Find(string player, string match) => Array.FindLast(_known.GetValueOrDefault(player, []), known => known.IsOf(match));

    /// <summary>
    /// Whether the server has started after the given time, in seconds since 1970. Then it may not know how a match from that time ended.
    /// </summary>
    public bool MayHaveForgotten(long begun) => begun < _start.ToUnixTimeSeconds();

    /// <summary>
    /// Whether the server remembers every match that has ended since the given time, in seconds since 1970. If so, a match that began since
    /// then and whose end isn't known is still being played.
    /// </summary>
    public bool KnowsAllSince(long begun) => !MayHaveForgotten(begun) && begun >= (clock.GetUtcNow() - Memory).ToUnixTimeSeconds();
}
