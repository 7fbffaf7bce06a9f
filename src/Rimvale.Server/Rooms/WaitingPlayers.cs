using System.Collections.Concurrent;

namespace Rimvale.Server;

/// <summary>A player's search for another one.</summary>
/// <param name="Room">Where they meet.</param>
/// <param name="Opponent">Who waits there already. Without one, the player opens the room.</param>
/// <param name="Since">When the one who opens the room came.</param>
sealed record Search(string Room, string Opponent, DateTimeOffset Since);

/// <summary>Who waits for an opponent, and whom they meet. Any thread may ask.</summary>
sealed class WaitingPlayers
{
    /// <summary>So long a player waits before a simulated opponent comes.</summary>
    public static readonly TimeSpan Limit = TimeSpan.FromSeconds(10);

    /// <summary>So much of the wait must be left for another one to get there.</summary>
    static readonly TimeSpan Way = TimeSpan.FromSeconds(3);

    /// <summary>So long after their last request players count as online. A game that only shows its menu asks for nothing.</summary>
    static readonly TimeSpan Presence = TimeSpan.FromMinutes(30);

    readonly ConcurrentDictionary<string, DateTimeOffset> _seen = [];
    readonly Dictionary<string, (string Player, Search Search)> _waiting = [];
    readonly Lock _gate = new();

    /// <summary>The player is online.</summary>
    public void See(string player, DateTimeOffset now) => _seen[player] = now;

    /// <summary>Finds who waits on the same court, or has the player wait there. Who is alone online gets nothing.</summary>
    public Search? Search(string player, string court, DateTimeOffset now)
    {
        lock (_gate)
        {
            Remove(player);
            foreach (var (other, seen) in _seen)
                if (now - seen > Presence)
                    _seen.TryRemove(KeyValuePair.Create(other, seen));
            if (_seen.Keys.All(other => other == player)) return null;

            if (_waiting.Remove(court, out var first) && now - first.Search.Since <= Limit - Way) return first.Search with { Opponent = first.Player };
            var search = new Search(Guid.NewGuid().ToString(), "", now);
            _waiting[court] = (player, search);
            return search;
        }
    }

    public void End(string player)
    {
        lock (_gate) Remove(player);
    }

    void Remove(string player)
    {
        foreach (var (court, first) in _waiting)
            if (first.Player == player)
                _waiting.Remove(court);
    }
}
