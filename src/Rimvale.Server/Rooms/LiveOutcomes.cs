using System.Collections.Concurrent;

namespace Rimvale.Server;

/// <summary>How a live match ended for one of its players. What counts for nobody is neither won nor lost.</summary>
enum LiveOutcome { Won, WonEarly, Lost, Void }

/// <summary>How live matches ended, as the rooms saw it. Any thread may ask.</summary>
sealed class LiveOutcomes(TimeProvider clock)
{
    /// <summary>So long a game may take to tell of its match.</summary>
    static readonly TimeSpan Memory = TimeSpan.FromDays(1);

    /// <summary>So much later than the rooms the server may hear that a match has begun: who sees it begin may leave at once. Nobody is in the next one as soon.</summary>
    static readonly TimeSpan Way = TimeSpan.FromSeconds(3);

    readonly ConcurrentDictionary<string, Known[]> _known = [];
    readonly DateTimeOffset _start = clock.GetUtcNow();
    DateTimeOffset _tidied = clock.GetUtcNow();

    /// <summary>Lets the rooms decide the match of a player who won't be back, if they haven't yet.</summary>
    public Action<string>? GiveUp { get; set; }

    /// <param name="player">The player.</param>
    /// <param name="outcome">How it ended for them.</param>
    /// <param name="ago">When they were last in the match. They may have begun another one since.</param>
    public void Note(string player, LiveOutcome outcome, TimeSpan ago = default)
    {
        var now = clock.GetUtcNow();
        _known[player] = [.. _known.GetValueOrDefault(player, []).Where(known => now - known.Time < Memory), new(outcome, now - ago)];
        if (now - _tidied < Memory) return;
        _tidied = now;
        foreach (var (other, outcomes) in _known)
            if (now - outcomes[^1].Time >= Memory)
                _known.TryRemove(KeyValuePair.Create(other, outcomes));
    }

    /// <summary>How the match ended that a player began at a moment, or nothing if the rooms don't know.</summary>
    /// <param name="player">The player.</param>
    /// <param name="begun">Seconds since 1970.</param>
    public LiveOutcome? Find(string player, long begun)
    {
        foreach (var known in _known.GetValueOrDefault(player, []))
            if ((known.Time + Way).ToUnixTimeSeconds() >= begun)
                return known.Outcome;
        return null;
    }

    /// <summary>Whether the server was away since then, so that its rooms may have forgotten.</summary>
    public bool MayHaveForgotten(long begun) => begun < _start.ToUnixTimeSeconds();

    readonly record struct Known(LiveOutcome Outcome, DateTimeOffset Time);
}
