namespace Rimvale.Server;

/// <summary>A player's line to the rooms.</summary>
interface IClientConnection
{
    string Account { get; }

    void Tell(RoomMessageType call, params ReadOnlySpan<byte> content);

    /// <summary>Ends a line whose player has come back over another one.</summary>
    void End();
}

/// <summary>
/// Keeps the rooms in which two players meet: who sits where, what goes from one to the other, and who is gone for good. It knows no network, and
/// gets the time since the server's start with each call.
/// </summary>
/// <param name="ended">Hears how each match ended.</param>
sealed class RoomKeeper(Action<LiveEnd> ended)
{
    /// <summary>So long after its start a server believes those who return to rooms that it doesn't know: it was another run that did.</summary>
    static readonly TimeSpan Restart = TimeSpan.FromSeconds(60);

    /// <summary>So long an ended room still tells latecomers how.</summary>
    static readonly TimeSpan Memory = TimeSpan.FromSeconds(60);

    /// <summary>So long one may object to the other's win. Both games see the end within a second or two.</summary>
    static readonly TimeSpan TimeToObject = TimeSpan.FromSeconds(6);

    /// <summary>So long somebody may be away in one match, however often they come back.</summary>
    static readonly TimeSpan LongestAbsence = 3 * RoomProtocol.OpponentTimeout;

    /// <summary>As what the shortest absence counts. Each one takes the other's ball out of their hand, so nobody may come and go all the time.</summary>
    static readonly TimeSpan ShortestAbsence = RoomProtocol.ConnectionTimeout;

    /// <summary>Games that play say something each second. After a longer pause somebody has begun to talk anew.</summary>
    static readonly TimeSpan LongestPause = TimeSpan.FromSeconds(3);

    readonly Dictionary<string, Room> _rooms = [];
    readonly Dictionary<IClientConnection, (Room Room, Seat Seat)> _places = [];

    public int Count => _rooms.Count;

    /// <summary>Opens a room for the player. Returns false if there already is one with that name.</summary>
    public bool Create(IClientConnection connection, RoomSeat wanted, TimeSpan now)
    {
        Leave(connection, now);
        var room = new Room(wanted.Room);
        if (!_rooms.TryAdd(wanted.Room, room))
        {
            connection.Tell(RoomMessageType.CreateFailed);
            return false;
        }
        connection.Tell(RoomMessageType.Created);
        Sit(connection, room, Add(room, connection, wanted), now);
        return true;
    }

    /// <returns>Whether there was a place for them.</returns>
    public bool Join(IClientConnection connection, RoomSeat wanted, TimeSpan now)
    {
        Leave(connection, now);
        if (_rooms.GetValueOrDefault(wanted.Room) is { IsOver: false } room && room.HasPlaceFor(connection))
        {
            Sit(connection, room, Add(room, connection, wanted), now);
            return true;
        }
        connection.Tell(RoomMessageType.JoinFailed);
        return false;
    }

    public void Return(IClientConnection connection, RoomSeat wanted, TimeSpan now)
    {
        Leave(connection, now);
        if (!_rooms.TryGetValue(wanted.Room, out var room) && now < Restart)
            _rooms[wanted.Room] = room = new(wanted.Room) { IsRestored = true, IsOfEarlierRun = true, Since = now };
        var seat = room?.Seats.Find(seat => seat.Account == connection.Account && seat.Session == wanted.Session);
        if (seat is null && room is { IsRestored: true, IsOver: false } && room.HasPlaceFor(connection))
            seat = Add(room, connection, wanted);
        if (seat is null)
        {
            connection.Tell(RoomMessageType.JoinFailed);
            return;
        }
        if (room!.IsOver)
        {
            if (room.ScoresFor(seat) is { } scores) connection.Tell(RoomMessageType.Finished, scores.Write());
            connection.Tell(RoomMessageType.Decided, (byte)room.VerdictFor(seat));
            return;
        }
        if (seat.Connection is { } old)
        {
            // The player noticed before the server did that the old line is dead. What it carried is lost, and the other one must know.
            Disconnect(old, now);
            old.End();
        }
        Sit(connection, room, seat, now);
    }

    /// <summary>Hands on what is for the other player, if they are there. Nothing is kept for who isn't.</summary>
    public void Relay(IClientConnection connection, RoomMessageType call, ReadOnlySpan<byte> content, TimeSpan now)
    {
        var other = _places.TryGetValue(connection, out var place) ? place.Room.Other(place.Seat) : null;
        other?.Connection?.Tell(call, content);
        if (call != RoomMessageType.Message) return;
        connection.Tell(RoomMessageType.Relayed, other?.Connection is null ? (byte)0 : (byte)1);
        if (other is null) return;
        // Nobody is answered who isn't there.
        if (now - place.Seat.Spoke > LongestPause || !place.Seat.IsThere) other.Unanswering = null;
        other.Unanswering ??= now;
        (place.Seat.Spoke, place.Seat.Unanswering) = (now, null);
    }

    /// <summary>The player turns away, or is back. Their line is still there, so nothing gets lost.</summary>
    public void SetAway(IClientConnection connection, bool isAway, TimeSpan now)
    {
        if (!_places.TryGetValue(connection, out var place) || place.Seat.IsAway == isAway) return;
        place.Seat.IsAway = isAway;
        if (isAway) place.Seat.LeftAt = now;
        else Welcome(place.Room, place.Seat, now);
        place.Room.Since = now;
        place.Room.Other(place.Seat)?.Connection?.Tell(isAway ? RoomMessageType.OtherLost : RoomMessageType.OtherCame);
    }

    /// <summary>
    /// Takes down how a match ended. Who tells that they lost is believed at once. A win counts when the other one tells the same, is gone for good, or
    /// has been there for a while without an objection. That nobody has won counts when both tell it.
    /// </summary>
    public void Finish(IClientConnection connection, MatchScores scores, TimeSpan now)
    {
        if (!_places.TryGetValue(connection, out var place)) return;
        var (room, seat) = place;
        // Who has won may have gone before the server began anew, and won't be back.
        if (!room.IsFull && !(room.IsRestored && scores.Own < scores.Other)) return;
        seat.Tie = scores.Own == scores.Other ? scores : null;
        if (seat.Tie is { } tie)
        {
            if (room.Other(seat)!.Tie == tie) Decide(room, null, now);
            return;
        }
        if (room.Ends.GetValueOrDefault(scores.Match) is { } end) connection.Tell(RoomMessageType.Finished, end.ScoresFor(seat).Write());
        else if (scores.Match != room.NextMatch && (room.Scores is not null || !room.IsOfEarlierRun))
        {
            // No game says this, unless the other one has misled a server that had just started.
            if (room.IsOfEarlierRun) Decide(room, null, now);
        }
        else if (scores.Own < scores.Other)
        {
            if (room.Claim is { } known && known.Seat != seat && known.Scores.Match == scores.Match) Settle(room, known, now);
            // Nobody loses another match to who has said nothing since the last one.
            else if (room.Scores is null || room.Other(seat) is not { } other || other.Spoke > room.Settled)
                Settle(room, new(seat, scores, now), now);
        }
        else if (room.Claim is { } claim)
        {
            // Both can't have won.
            if (claim.Seat != seat) Decide(room, null, now);
        }
        else
        {
            room.Claim = new(seat, scores, now);
            TellClaim(room, room.Other(seat)!);
        }
    }

    /// <summary>The player's game knows nothing of the win that the other one tells of. Nobody can say who is right, so it counts for neither.</summary>
    public void DisputeEnd(IClientConnection connection, TimeSpan now)
    {
        if (_places.TryGetValue(connection, out var place) && place.Room.Claim is { } claim && claim.Seat != place.Seat)
            Decide(place.Room, null, now);
    }

    /// <summary>The player goes and won't be back. Whoever stays is told at once.</summary>
    public void Leave(IClientConnection connection, TimeSpan now)
    {
        if (!_places.TryGetValue(connection, out var place)) return;
        Disconnect(connection, now);
        if (!place.Room.IsFull)
        {
            // Who has won may still come back, and hears it then.
            if (place.Room.Scores is null) _rooms.Remove(place.Room.Name);
        }
        // What they have won is won, unless the other one objects.
        else if (place.Room.Claim?.Seat == place.Seat) place.Seat.HasLeft = true;
        else Decide(place.Room, place.Seat, now);
    }

    /// <summary>The player's game has begun anew, and won't be back. Whoever waits for it is told at once.</summary>
    public void GiveUp(string account, TimeSpan now)
    {
        foreach (var room in _rooms.Values)
        {
            if (room is not { IsOver: false, IsFull: true } || room.Seats.Find(seat => seat.Account == account) is not { } seat) continue;
            if (seat.Connection is { } connection) Disconnect(connection, now);
            // Who had won, and didn't wait for the other one's word, has lost nothing by that.
            Decide(room, room.Claim?.Seat == seat ? null : seat, now);
        }
    }

    /// <summary>The player's line was lost. Their seat waits for them.</summary>
    /// <param name="lastHeard">When they were certainly still there.</param>
    public void Disconnect(IClientConnection connection, TimeSpan lastHeard)
    {
        if (!_places.Remove(connection, out var place)) return;
        if (place.Seat.IsThere) place.Seat.LeftAt = lastHeard;
        place.Seat.Connection = null;
        if (place.Room.IsOver) return;
        place.Room.Since = lastHeard > place.Room.Since ? lastHeard : place.Room.Since;
        place.Room.Other(place.Seat)?.Connection?.Tell(RoomMessageType.OtherLost);
    }

    /// <summary>Decides what has been waited for long enough. To be called now and then.</summary>
    public void ApplyTimeouts(TimeSpan now)
    {
        foreach (var room in _rooms.Values)
        {
            var away = now - room.Since;
            if (room.IsOver)
            {
                if (away >= Memory) _rooms.Remove(room.Name);
                continue;
            }
            if (room.Claim is { } claim && !room.Other(claim.Seat)!.MayObject(claim, now)) Settle(room, claim, now);
            if ((room.FindMute(now) ?? room.FindRestless() ?? room.FindLeaver()) is { } gone)
            {
                Decide(room, gone, now);
                continue;
            }
            var isWaitedFor = !room.Seats.TrueForAll(room.IsMissing);
            // Who created the room and has met nobody yet, waits as long as they like.
            if (isWaitedFor && (room.IsFull ? !room.Seats.Exists(room.IsMissing) : !room.IsRestored)) continue;
            var missing = isWaitedFor && !room.IsRestored ? room.Seats.Find(room.IsMissing) : null;
            if (away < (missing is null ? RoomProtocol.SeatTimeout : RoomProtocol.OpponentTimeout)
                && !(missing?.Absence + away >= LongestAbsence))
                continue;
            Decide(room, missing, now);
        }
    }

    static Seat Add(Room room, IClientConnection connection, RoomSeat wanted)
    {
        var seat = new Seat(connection.Account, wanted.Session);
        room.Seats.Add(seat);
        return seat;
    }

    void Sit(IClientConnection connection, Room room, Seat seat, TimeSpan now)
    {
        Welcome(room, seat, now);
        (seat.Connection, seat.IsAway, seat.HasLeft) = (connection, false, false);
        _places[connection] = (room, seat);
        var other = room.Other(seat) is { IsThere: true } there ? there.Connection : null;
        // Whoever is back first has the whole wait before them: perhaps it was the server that nobody could reach.
        if (!room.IsRestored || other is not null) room.Since = now;
        if (other is not null) room.IsRestored = false;
        connection.Tell(RoomMessageType.Joined, other is null ? (byte)0 : (byte)1);
        other?.Tell(RoomMessageType.OtherCame);
        // They may have missed it.
        TellScores(room, seat);
        TellClaim(room, seat);
    }

    /// <summary>Somebody is there again. Both have time to say something.</summary>
    static void Welcome(Room room, Seat seat, TimeSpan now)
    {
        if (seat.LeftAt > default(TimeSpan)) seat.Absence += now - seat.LeftAt > ShortestAbsence ? now - seat.LeftAt : ShortestAbsence;
        (seat.LeftAt, seat.Came, seat.Unanswering) = (default, now, null);
        room.Other(seat)?.Unanswering = null;
    }

    static void TellClaim(Room room, Seat seat)
    {
        if (room.Claim is { } claim && claim.Seat != seat)
            seat.Connection?.Tell(RoomMessageType.Claimed, claim.Scores.GetReversed().Write());
    }

    /// <summary>The match is over, and both hear the same of it. The room stays for another one.</summary>
    void Settle(Room room, Claim end, TimeSpan now)
    {
        // What the games still knew from an earlier run was settled long ago.
        if (!room.IsOfEarlierRun || room.Last is not null) room.Settled = now;
        (room.Last, room.Claim, room.Ends[end.Scores.Match]) = (end, null, end);
        Tell(room, end.Scores.Match, seat => room.ScoresFor(seat) is { } it && it.Own > it.Other ? LiveOutcome.Won : LiveOutcome.Lost);
        foreach (var seat in room.Seats)
        {
            seat.Absence = default;
            TellScores(room, seat);
        }
    }

    static void TellScores(Room room, Seat seat)
    {
        if (room.ScoresFor(seat) is { } scores) seat.Connection?.Tell(RoomMessageType.Finished, scores.Write());
    }

    /// <summary>The room is over, and with it the match that is played there.</summary>
    /// <param name="room">The room.</param>
    /// <param name="gone">Who has lost it by that, if anybody has.</param>
    /// <param name="now">The time.</param>
    void Decide(Room room, Seat? gone, TimeSpan now)
    {
        // Who is gone objects to nothing any more.
        if (gone is not null && room.Claim is { } claim && claim.Seat != gone) Settle(room, claim, now);
        (room.IsOver, room.Gone, room.Since, room.Claim) = (true, gone, now, null);
        Tell(room, room.IsOfEarlierRun && room.Scores is null ? null : room.NextMatch, seat => gone is null ? LiveOutcome.Void
            : gone == seat ? LiveOutcome.Lost
            : LiveOutcome.WonEarly);
        foreach (var seat in room.Seats)
        {
            if (seat.Connection is not { } connection) continue;
            _places.Remove(connection);
            connection.Tell(RoomMessageType.Decided, (byte)room.VerdictFor(seat));
        }
    }

    void Tell(Room room, int? match, Func<Seat, LiveOutcome> find) =>
        ended(new(room.Name, match, [.. room.Seats.Select(seat => (seat.Account, find(seat)))]));

    sealed class Seat(string account, Guid session)
    {
        public string Account => account;

        public Guid Session => session;

        /// <summary>The player's line, while there is one.</summary>
        public IClientConnection? Connection { get; set; }

        /// <summary>Whether they have turned away from their game.</summary>
        public bool IsAway { get; set; }

        public bool IsThere => Connection is not null && !IsAway;

        /// <summary>When they came last.</summary>
        public TimeSpan Came { get; set; }

        /// <summary>When they went, if they are away.</summary>
        public TimeSpan LeftAt { get; set; }

        /// <summary>How long they were away in this match, until they came back last.</summary>
        public TimeSpan Absence { get; set; }

        /// <summary>The match that is over without a winner, by what their game said last.</summary>
        public MatchScores? Tie { get; set; }

        /// <summary>Whether they have gone for good after they had won.</summary>
        public bool HasLeft { get; set; }

        /// <summary>Whether they may still object to the other one's win. It takes a game that is there and hears it, for it may hang or be slow.</summary>
        public bool MayObject(Claim claim, TimeSpan now)
        {
            var since = claim.Since > Came ? claim.Since : Came;
            return !IsThere || (Spoke - since < TimeToObject && now - since < RoomProtocol.OpponentTimeout);
        }

        /// <summary>When they said something last.</summary>
        public TimeSpan Spoke { get; set; }

        /// <summary>Since when the other one talks to them and hears nothing.</summary>
        public TimeSpan? Unanswering { get; set; }
    }

    /// <summary>What somebody says of a match's end, and since when.</summary>
    sealed record Claim(Seat Seat, MatchScores Scores, TimeSpan Since)
    {
        public MatchScores ScoresFor(Seat seat) => seat == Seat ? Scores : Scores.GetReversed();
    }

    sealed class Room(string name)
    {
        public string Name => name;

        public List<Seat> Seats { get; } = new(2);

        public bool IsFull => Seats.Count == 2;

        /// <summary>Whether the room is from an earlier run of the server, and not both players are back yet.</summary>
        public bool IsRestored { get; set; }

        /// <summary>Whether it was opened by an earlier run of the server, so that nobody here knows how many matches were played in it.</summary>
        public bool IsOfEarlierRun { get; init; }

        /// <summary>When somebody came or went last, or how long the room is over.</summary>
        public TimeSpan Since { get; set; }

        public bool IsOver { get; set; }

        public Seat? Gone { get; set; }

        /// <summary>How the matches ended that were played to their end. Who has missed one may still ask, for the other one may have lost others ahead.</summary>
        public Dictionary<int, Claim> Ends { get; } = [];

        /// <summary>The last of them.</summary>
        public Claim? Last { get; set; }

        public MatchScores? Scores => Last?.Scores;

        /// <summary>When that was settled.</summary>
        public TimeSpan Settled { get; set; } = TimeSpan.FromTicks(-1);

        public int NextMatch => Scores is { } last ? last.Match + 1 : 0;

        /// <summary>A win that the other one hasn't confirmed yet.</summary>
        public Claim? Claim { get; set; }

        public MatchScores? ScoresFor(Seat seat) => Last?.ScoresFor(seat);

        /// <summary>Who is there and says nothing, while the other one plays. Their game hangs, or it wants to be waited for until the other one gives up.</summary>
        public Seat? FindMute(TimeSpan now) =>
            Seats.Find(seat => seat.IsThere && now - seat.Unanswering >= RoomProtocol.OpponentTimeout
                && Other(seat) is { IsThere: true } other && now - other.Spoke <= LongestPause);

        /// <summary>Who comes and goes all the time, so that the other one can't play.</summary>
        public Seat? FindRestless() => IsFull ? Seats.Find(static seat => seat.Absence >= LongestAbsence) : null;

        /// <summary>Who has won and left, once that is settled.</summary>
        public Seat? FindLeaver() => Seats.Find(seat => seat.HasLeft && seat != Claim?.Seat);

        /// <summary>Whether somebody is away who still has to play.</summary>
        public bool IsMissing(Seat seat) => !seat.IsThere && seat != Claim?.Seat;

        public Seat? Other(Seat seat) => Seats.Find(other => other != seat);

        public bool HasPlaceFor(IClientConnection connection) => !IsFull && !Seats.Exists(seat => seat.Account == connection.Account);

        public RoomVerdict VerdictFor(Seat seat) =>
            Gone is null ? RoomVerdict.Nobody : Gone == seat ? RoomVerdict.YouAreGone : RoomVerdict.OtherIsGone;
    }
}
