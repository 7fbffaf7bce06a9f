using System.Collections.Concurrent;

namespace Rimvale.Server;

/// <summary>A player's search for an opponent.</summary>
/// <param name="Room">The room in which the two players meet.</param>
/// <param name="Opponent">The player who waits in that room, or an empty text if the searching player opens it.</param>
sealed record Search(string Room, string Opponent = "");

/// <summary>
/// The players who search for an opponent, and the rule by which they meet. It is thread-safe.
/// <para>
/// The rule: a player is sent to an opponent who waits on the same court with an open room. During the first seconds of their search,
/// regulars only meet each other. Regulars are players who have finished a match with another player, and don't keep spoiling matches.
/// </para>
/// <para>
/// Being sent to a room reserves nothing: the waiting player stays available until somebody has entered. So accounts that search and never
/// enter don't take opponents away from others. Accounts that enter and don't play can only meet each other, newcomers, and regulars who
/// have found no other regular.
/// </para>
/// </summary>
sealed class Matchmaker
{
    /// <summary>How long a player waits before the game gives them a bot.</summary>
    public static readonly TimeSpan Limit = TimeSpan.FromSeconds(10);

    /// <summary>
    /// Regulars are players who finish their matches. For this long after the start of their search, they only meet each other.
    /// </summary>
    static readonly TimeSpan RegularsFirst = TimeSpan.FromSeconds(4);

    /// <summary>
    /// Players are only sent to an opponent who will wait at least this much longer, because entering the opponent's room takes time.
    /// </summary>
    static readonly TimeSpan TimeToCome = TimeSpan.FromSeconds(2);

    /// <summary>Players count as online for this long after their last request. A game that only shows its menu sends few.</summary>
    static readonly TimeSpan Presence = TimeSpan.FromMinutes(30);

    /// <summary>
    /// A player who has met this many regulars without finishing a match isn't a regular any more. This stops players who keep spoiling
    /// matches, and forgives those who cancel a few.
    /// </summary>
    const int MeetingsPerMatch = 3;

    readonly ConcurrentDictionary<string, DateTimeOffset> _seen = [];
    readonly List<Waiting> _waiting = [];

    /// <summary>
    /// How many more regulars each player can meet before they must finish a match to stay a regular; 0 for newcomers. Players who go
    /// offline stay in this list. Otherwise, spoiling matches would have no consequences after a pause.
    /// </summary>
    readonly Dictionary<string, int> _meetings = [];
    readonly Lock _gate = new();

    /// <summary>Notes that the player is online.</summary>
    public void MarkOnline(string player, DateTimeOffset now) => _seen[player] = now;

    /// <summary>Finds an opponent for the player, or adds the player to those who wait. Returns null if nobody else is online.</summary>
    /// <param name="room">The room in which the player already waits, when the game asks again. Empty for a new search.</param>
    /// <param name="isKnown">
    /// Whether the player has ever finished a match with another player. If so, the player counts as a regular in their first search since
    /// the server's start. Otherwise, there would be no regulars after a restart.
    /// </param>
    public Search? Search(string player, string court, DateTimeOffset now, string room = "", bool isKnown = false)
    {
        lock (_gate)
        {
            _meetings.TryAdd(player, isKnown ? MeetingsPerMatch : 0);
            _waiting.RemoveAll(other => now - other.Since >= Limit || (other.Player == player && other.Room != room));
            var own = _waiting.Find(other => other.Player == player);
            // The search is over, for example because an opponent has come to the player's room, or a bot is about to step in.
            if (room is not "" && own is null) return new(room);

            if (own is null)
            {
                ForgetAbsentPlayers(now);
                if (_seen.Keys.All(other => other == player)) return null;
                own = new(player, court, Guid.NewGuid().ToString(), now);
                _waiting.Add(own);
            }
            var opponent = _waiting
                .Where(other => other != own && other.Court == own.Court && other.IsThere && now - other.Since < Limit - TimeToCome)
                .Where(other => CanMeet(own, other, now))
                .OrderByDescending(other => IsRegular(other.Player))
                .ThenBy(static other => other.Expected)
                .ThenBy(static other => other.Since)
                .FirstOrDefault();
            if (opponent is null) return new(own.Room);
            opponent.Expected++;
            _waiting.Remove(own);
            return new(opponent.Room, opponent.Player);
        }
    }

    /// <summary>
    /// Notes that a player has entered a room. If it is the player's own room, others can now be sent there. If it is the room of a waiting
    /// opponent, the opponent's search is over.
    /// </summary>
    public void MarkArrived(string player, string room)
    {
        lock (_gate)
        {
            if (_waiting.Find(other => other.Room == room) is not { } waiting) return;
            if (waiting.Player == player)
            {
                waiting.IsThere = true;
                return;
            }
            _waiting.Remove(waiting);
            // Only count meetings between regulars. Otherwise, new accounts could make others lose the status of a regular.
            if (!IsRegular(player) || !IsRegular(waiting.Player)) return;
            _meetings[player]--;
            _meetings[waiting.Player]--;
        }
    }

    /// <summary>Stops sending players to a room that one of them couldn't enter.</summary>
    public void RemoveRoom(string room)
    {
        lock (_gate) _waiting.RemoveAll(other => other.Room == room);
    }

    /// <summary>Notes that the player has finished a match with another player.</summary>
    public void MarkMatchFinished(string player)
    {
        lock (_gate) _meetings[player] = MeetingsPerMatch;
    }

    /// <summary>Ends the player's search.</summary>
    public void CancelSearch(string player)
    {
        lock (_gate) _waiting.RemoveAll(other => other.Player == player);
    }

    bool CanMeet(Waiting one, Waiting other, DateTimeOffset now) =>
        IsRegular(one.Player) == IsRegular(other.Player) || now - (IsRegular(one.Player) ? one : other).Since >= RegularsFirst;

    bool IsRegular(string player) => _meetings.GetValueOrDefault(player) > 0;

    void ForgetAbsentPlayers(DateTimeOffset now)
    {
        foreach (var (player, seen) in _seen)
            if (now - seen > Presence) _seen.TryRemove(KeyValuePair.Create(player, seen));
    }

    /// <param name="Since">When the search began.</param>
    sealed record Waiting(string Player, string Court, string Room, DateTimeOffset Since)
    {
        /// <summary>Whether the player has opened the room.</summary>
        public bool IsThere { get; set; }

        /// <summary>How many players were sent to the room. When several search at once, each should be sent to a different room.</summary>
        public int Expected { get; set; }
    }
}
