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

    /// <summary>So long somebody plays who has spoiled a match, before they meet others again. The best hands need two matches for that.</summary>
    static readonly TimeSpan Amends = TimeSpan.FromSeconds(20);

    readonly ConcurrentDictionary<string, DateTimeOffset> _seen = [];
    readonly List<Waiting> _waiting = [];

    /// <summary>In whose room players are still missing, though somebody was sent there.</summary>
    readonly Dictionary<string, Waiting> _awaited = [];

    /// <summary>Who has spoiled a match with somebody, or was there when it happened, and how long they still have to play first.</summary>
    readonly Dictionary<string, TimeSpan> _parted = [];

    /// <summary>The last match that each player has begun, and when.</summary>
    readonly Dictionary<string, (string Match, DateTimeOffset Time)> _begun = [];
    readonly Lock _gate = new();

    /// <summary>The player is online.</summary>
    public void See(string player, DateTimeOffset now) => _seen[player] = now;

    /// <summary>
    /// Finds who waits on the same court, or has the player wait there. Who is alone online gets nothing. Who has let somebody wait in vain meets nobody before
    /// they have opened a room themselves. Who came, and went before they played, meets nobody before they have played a match with somebody simulated.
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
            if (_parted.ContainsKey(player)) return new(Guid.NewGuid().ToString(), "", now);

            var isAwaited = _awaited.ContainsKey(player);
            if (!isAwaited && _waiting.Find(other => other.Court == court && (other.IsThere || !_awaited.ContainsKey(other.Player))) is { } first)
            {
                _waiting.Remove(first);
                _awaited[player] = first;
                if (!first.IsThere) _awaited[first.Player] = first;
                return first.Search with { Opponent = first.Player };
            }
            var search = new Search(Guid.NewGuid().ToString(), "", now);
            var waiting = new Waiting(player, court, search);
            _waiting.Add(waiting);
            if (isAwaited) _awaited[player] = waiting;
            return search;
        }
    }

    /// <summary>The player has come to a room.</summary>
    public void Come(string player, string room)
    {
        lock (_gate)
        {
            if (_awaited.GetValueOrDefault(player) is { } awaited && awaited.Search.Room == room)
            {
                _awaited.Remove(player);
                if (awaited.Player == player) awaited.IsThere = true;
            }
            if (_waiting.Find(other => other.Player == player && other.Search.Room == room) is { } waiting) waiting.IsThere = true;
        }
    }

    /// <summary>The player came to a room in vain. Who has opened it should still be there.</summary>
    public void Miss(string player, string room, DateTimeOffset now)
    {
        lock (_gate)
            if (_awaited.GetValueOrDefault(player) is { IsThere: true } other && other.Player != player && other.Search.Room == room && now - other.Search.Since < Limit)
                _parted[other.Player] = Amends;
    }

    /// <summary>The player has begun a match, whoever with.</summary>
    public void Begin(string player, string match, DateTimeOffset now)
    {
        lock (_gate) _begun[player] = (match, now);
    }

    /// <summary>The player's match is over.</summary>
    public void Play(string player, string match, DateTimeOffset now)
    {
        lock (_gate)
        {
            if (!_parted.TryGetValue(player, out var left) || !_begun.TryGetValue(player, out var begun) || begun.Match != match) return;
            if (now > begun.Time) left -= now - begun.Time;
            if (left > TimeSpan.Zero) _parted[player] = left;
            else _parted.Remove(player);
        }
    }

    /// <summary>
    /// A match between two is over, or they have parted before both had begun it. Where it counts for neither, or didn't take place, nobody knows whose fault
    /// that was, and who was left has played another one soon.
    /// </summary>
    public void Part(LiveEnd end)
    {
        if (end is not { IsOfEarlierRun: false, Number: { } number }) return;
        var match = RoomLine.NameMatch(end.Room, number);
        lock (_gate)
        {
            var begun = end.Players.Count(it => _begun.GetValueOrDefault(it.Account).Match == match);
            // After their matches two part in peace.
            if (begun == 0 && number > 0) return;
            if (begun == end.Players.Count && end.Players.All(static it => it.Outcome != LiveOutcome.Void)) return;
            foreach (var (player, _) in end.Players) _parted[player] = Amends;
        }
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
