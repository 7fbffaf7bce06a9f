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
    readonly List<Waiting> _waiting = [];

    /// <summary>The rooms to which players haven't come yet, though somebody else was sent there.</summary>
    readonly Dictionary<string, string> _awaited = [];

    /// <summary>Who has parted from somebody before they played, and has begun no match since.</summary>
    readonly HashSet<string> _parted = [];

    /// <summary>The last match that each player has begun.</summary>
    readonly Dictionary<string, string> _begun = [];
    readonly Lock _gate = new();

    /// <summary>The player is online.</summary>
    public void See(string player, DateTimeOffset now) => _seen[player] = now;

    /// <summary>
    /// Finds who waits on the same court, or has the player wait there. Who is alone online gets nothing. Who has let somebody wait in vain meets nobody before
    /// they have opened a room themselves. Who came, and went before they played, meets nobody before they have begun a match with somebody simulated.
    /// </summary>
    public Search? Search(string player, string court, DateTimeOffset now)
    {
        lock (_gate)
        {
            _waiting.RemoveAll(other => other.Player == player || now - other.Search.Since > Limit - Way);
            foreach (var (other, seen) in _seen)
                if (now - seen > Presence && _seen.TryRemove(KeyValuePair.Create(other, seen)))
                {
                    _awaited.Remove(other);
                    _parted.Remove(other);
                    _begun.Remove(other);
                }
            if (_seen.Keys.All(other => other == player)) return null;
            if (_parted.Contains(player)) return new(Guid.NewGuid().ToString(), "", now);

            var isAwaited = _awaited.ContainsKey(player);
            if (!isAwaited && _waiting.Find(other => other.Court == court && (other.IsThere || !_awaited.ContainsKey(other.Player))) is { } first)
            {
                _waiting.Remove(first);
                _awaited[player] = first.Search.Room;
                if (!first.IsThere) _awaited[first.Player] = first.Search.Room;
                return first.Search with { Opponent = first.Player };
            }
            var search = new Search(Guid.NewGuid().ToString(), "", now);
            _waiting.Add(new(player, court, search));
            if (isAwaited) _awaited[player] = search.Room;
            return search;
        }
    }

    /// <summary>The player has come to a room.</summary>
    public void Come(string player, string room)
    {
        lock (_gate)
        {
            if (_awaited.GetValueOrDefault(player) == room) _awaited.Remove(player);
            if (_waiting.Find(other => other.Player == player && other.Search.Room == room) is { } waiting) waiting.IsThere = true;
        }
    }

    /// <summary>The player has begun a match, whoever with.</summary>
    public void Begin(string player, string match)
    {
        lock (_gate)
        {
            _begun[player] = match;
            _parted.Remove(player);
        }
    }

    /// <summary>A match is over, or two have parted before it began. Nobody knows whose fault that was, and who was left has begun another one soon.</summary>
    public void Part(LiveEnd end)
    {
        if (end.Number is not 0 || end.Players.All(static it => it.Outcome != LiveOutcome.WonEarly)) return;
        lock (_gate)
            foreach (var (player, _) in end.Players)
                if (_begun.GetValueOrDefault(player) != end.Room)
                    _parted.Add(player);
    }

    public void End(string player)
    {
        lock (_gate) _waiting.RemoveAll(other => other.Player == player);
    }

    sealed record Waiting(string Player, string Court, Search Search)
    {
        /// <summary>Whether they have opened their room.</summary>
        public bool IsThere { get; set; }
    }
}
