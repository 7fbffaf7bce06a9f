namespace Rimvale.Server;

/// <summary>A player's line to the rooms.</summary>
interface IVisitor
{
    string Account { get; }

    void Tell(RoomCall call, params ReadOnlySpan<byte> content);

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
    static readonly TimeSpan LongestAbsence = 3 * RoomLine.Wait;

    /// <summary>Games that play say something each second. After a longer pause somebody has begun to talk anew.</summary>
    static readonly TimeSpan LongestPause = TimeSpan.FromSeconds(3);

    readonly Dictionary<string, Room> _rooms = [];
    readonly Dictionary<IVisitor, (Room Room, Seat Seat)> _places = [];

    public int Count => _rooms.Count;

    public void Create(IVisitor visitor, RoomSeat wanted, TimeSpan now)
    {
        Leave(visitor, now);
        var room = new Room(wanted.Room);
        if (!_rooms.TryAdd(wanted.Room, room))
        {
            visitor.Tell(RoomCall.CreateFailed);
            return;
        }
        visitor.Tell(RoomCall.Created);
        Sit(visitor, room, Add(room, visitor, wanted), now);
    }

    public void Join(IVisitor visitor, RoomSeat wanted, TimeSpan now)
    {
        Leave(visitor, now);
        if (_rooms.GetValueOrDefault(wanted.Room) is { IsOver: false } room && room.HasPlaceFor(visitor)) Sit(visitor, room, Add(room, visitor, wanted), now);
        else visitor.Tell(RoomCall.JoinFailed);
    }

    public void Return(IVisitor visitor, RoomSeat wanted, TimeSpan now)
    {
        if (!_rooms.TryGetValue(wanted.Room, out var room) && now < Restart) _rooms[wanted.Room] = room = new(wanted.Room) { IsRestored = true, IsOfEarlierRun = true, Since = now };
        var seat = room?.Seats.Find(seat => seat.Account == visitor.Account && seat.Session == wanted.Session);
        if (seat is null && room is { IsRestored: true, IsOver: false } && room.HasPlaceFor(visitor)) seat = Add(room, visitor, wanted);
        if (seat is null)
        {
            visitor.Tell(RoomCall.JoinFailed);
            return;
        }
        if (room!.IsOver)
        {
            if (room.ScoresFor(seat) is { } scores) visitor.Tell(RoomCall.Finished, scores.Write());
            visitor.Tell(RoomCall.Decided, (byte)room.VerdictFor(seat));
            return;
        }
        if (seat.Visitor is { } old)
        {
            // The player noticed before the server did that the old line is dead. What it carried is lost, and the other one must know.
            Lose(old, now);
            old.End();
        }
        Sit(visitor, room, seat, now);
    }

    /// <summary>Hands on what is for the other player, if they are there. Nothing is kept for who isn't.</summary>
    public void Pass(IVisitor visitor, RoomCall call, ReadOnlySpan<byte> content, TimeSpan now)
    {
        var other = _places.TryGetValue(visitor, out var place) ? place.Room.Other(place.Seat) : null;
        other?.Visitor?.Tell(call, content);
        if (call != RoomCall.Message) return;
        visitor.Tell(RoomCall.Passed, other?.Visitor is null ? (byte)0 : (byte)1);
        if (other is null) return;
        if (now - place.Seat.Spoke > LongestPause) other.Unanswering = null;
        other.Unanswering ??= now;
        (place.Seat.Spoke, place.Seat.Unanswering) = (now, null);
    }

    /// <summary>The player turns away, or is back. Their line is still there, so nothing gets lost.</summary>
    public void TurnAway(IVisitor visitor, bool isAway, TimeSpan now)
    {
        if (!_places.TryGetValue(visitor, out var place) || place.Seat.IsAway == isAway) return;
        place.Seat.IsAway = isAway;
        if (isAway) place.Seat.Left = now;
        else place.Seat.CountAbsence(now);
        place.Room.Since = now;
        place.Room.Other(place.Seat)?.Visitor?.Tell(isAway ? RoomCall.OtherLost : RoomCall.OtherCame);
    }

    /// <summary>
    /// Takes down how a match ended. Who tells that they lost is believed at once. A win counts when the other one tells the same, isn't there, or
    /// hasn't objected for a while. That nobody has won counts when both tell it.
    /// </summary>
    public void Finish(IVisitor visitor, MatchScores scores, TimeSpan now)
    {
        if (!_places.TryGetValue(visitor, out var place) || place.Room is not { IsFull: true } room) return;
        var seat = place.Seat;
        seat.Tie = scores.Own == scores.Other ? scores : null;
        if (seat.Tie is { } tie)
        {
            if (room.Other(seat)!.Tie == tie) Decide(room, null, now);
            return;
        }
        if (room.Scores?.Match == scores.Match) TellScores(room, seat);
        else if (scores.Match != room.NextMatch && (room.Scores is not null || !room.IsOfEarlierRun))
        {
            // No game says this, unless the other one has misled a server that had just started.
            if (room.IsOfEarlierRun) Decide(room, null, now);
        }
        else if (scores.Own < scores.Other) Settle(room, room.Claim is { } known && known.Seat != seat && known.Scores.Match == scores.Match ? known : new(seat, scores, now));
        else if (room.Claim is { } claim)
        {
            // Both can't have won.
            if (claim.Seat != seat) Decide(room, null, now);
        }
        else
        {
            room.Claim = new(seat, scores, now);
            if (room.Other(seat)!.Visitor is null) Settle(room, room.Claim);
            else TellClaim(room, room.Other(seat)!);
        }
    }

    /// <summary>The player's game knows nothing of the win that the other one tells of. Nobody can say who is right, so it counts for neither.</summary>
    public void Object(IVisitor visitor, TimeSpan now)
    {
        if (_places.TryGetValue(visitor, out var place) && place.Room.Claim is { } claim && claim.Seat != place.Seat) Decide(place.Room, null, now);
    }

    /// <summary>The player goes and won't be back. Whoever stays is told at once.</summary>
    public void Leave(IVisitor visitor, TimeSpan now)
    {
        if (!_places.TryGetValue(visitor, out var place)) return;
        Lose(visitor, now);
        if (place.Room.Seats.Count == 1) _rooms.Remove(place.Room.Name);
        else Decide(place.Room, place.Seat, now);
    }

    /// <summary>The player's game has begun anew, and won't be back. Whoever waits for it is told at once.</summary>
    public void GiveUp(string account, TimeSpan now)
    {
        foreach (var room in _rooms.Values)
        {
            if (room is not { IsOver: false, IsFull: true } || room.Seats.Find(seat => seat.Account == account) is not { } seat) continue;
            if (seat.Visitor is { } visitor) Leave(visitor, now);
            else Decide(room, seat, now);
        }
    }

    /// <summary>The player's line was lost. Their seat waits for them.</summary>
    /// <param name="lastHeard">When they were certainly still there.</param>
    public void Lose(IVisitor visitor, TimeSpan lastHeard)
    {
        if (!_places.Remove(visitor, out var place)) return;
        if (place.Seat.IsThere) place.Seat.Left = lastHeard;
        place.Seat.Visitor = null;
        if (place.Room.IsOver) return;
        place.Room.Since = lastHeard > place.Room.Since ? lastHeard : place.Room.Since;
        place.Room.Other(place.Seat)?.Visitor?.Tell(RoomCall.OtherLost);
        if (place.Room.Claim is { } claim && claim.Seat != place.Seat) Settle(place.Room, claim);
    }

    /// <summary>Decides what has been waited for long enough. To be called now and then.</summary>
    public void Turn(TimeSpan now)
    {
        foreach (var room in _rooms.Values)
        {
            var away = now - room.Since;
            if (room.IsOver)
            {
                if (away >= Memory) _rooms.Remove(room.Name);
                continue;
            }
            // Who is away has the whole time when they are back.
            if (room.Claim is { } claim && room.Seats.TrueForAll(static seat => seat.IsThere) && now - claim.Since >= TimeToObject && away >= TimeToObject) Settle(room, claim);
            if (room.FindMute(now) is { } mute)
            {
                Decide(room, mute, now);
                continue;
            }
            var isWaitedFor = room.Seats.Exists(static seat => seat.IsThere);
            // Who created the room and has met nobody yet, waits as long as they like.
            if (isWaitedFor && (room.IsFull ? room.Seats.TrueForAll(static seat => seat.IsThere) : !room.IsRestored)) continue;
            var missing = isWaitedFor && !room.IsRestored ? room.Seats.Find(static seat => !seat.IsThere) : null;
            if (away < (missing is null ? RoomLine.Hold : RoomLine.Wait) && !(missing?.Absence + away >= LongestAbsence)) continue;
            Decide(room, missing, now);
        }
    }

    static Seat Add(Room room, IVisitor visitor, RoomSeat wanted)
    {
        var seat = new Seat(visitor.Account, wanted.Session);
        room.Seats.Add(seat);
        return seat;
    }

    void Sit(IVisitor visitor, Room room, Seat seat, TimeSpan now)
    {
        seat.CountAbsence(now);
        (seat.Visitor, seat.IsAway) = (visitor, false);
        _places[visitor] = (room, seat);
        var other = room.Other(seat) is { IsThere: true } there ? there.Visitor : null;
        // Whoever is back first has the whole wait before them: perhaps it was the server that nobody could reach.
        if (!room.IsRestored || other is not null) room.Since = now;
        if (other is not null) room.IsRestored = false;
        visitor.Tell(RoomCall.Joined, other is null ? (byte)0 : (byte)1);
        other?.Tell(RoomCall.OtherCame);
        // They may have missed it.
        TellScores(room, seat);
        TellClaim(room, seat);
    }

    static void TellClaim(Room room, Seat seat)
    {
        if (room.Claim is { } claim && claim.Seat != seat) seat.Visitor?.Tell(RoomCall.Claimed, claim.Scores.GetReversed().Write());
    }

    /// <summary>The match is over, and both hear the same of it. The room stays for another one.</summary>
    void Settle(Room room, Claim end)
    {
        (room.Scores, room.Finisher, room.Claim) = (end.Scores, end.Seat, null);
        Tell(room, end.Scores.Match, seat => room.ScoresFor(seat) is { } it && it.Own > it.Other ? LiveOutcome.Won : LiveOutcome.Lost);
        foreach (var seat in room.Seats)
        {
            seat.Absence = default;
            TellScores(room, seat);
        }
    }

    static void TellScores(Room room, Seat seat)
    {
        if (room.ScoresFor(seat) is { } scores) seat.Visitor?.Tell(RoomCall.Finished, scores.Write());
    }

    void Decide(Room room, Seat? gone, TimeSpan now)
    {
        (room.IsOver, room.Gone, room.Since, room.Claim) = (true, gone, now, null);
        Tell(room, room.IsOfEarlierRun && room.Scores is null ? null : room.NextMatch, seat => gone is null ? LiveOutcome.Void : gone == seat ? LiveOutcome.Lost : LiveOutcome.WonEarly);
        foreach (var seat in room.Seats)
        {
            if (seat.Visitor is not { } visitor) continue;
            _places.Remove(visitor);
            visitor.Tell(RoomCall.Decided, (byte)room.VerdictFor(seat));
        }
    }

    void Tell(Room room, int? match, Func<Seat, LiveOutcome> find) =>
        ended(new(room.Name, match, [.. room.Seats.Select(seat => (seat.Account, find(seat)))]));

    sealed class Seat(string account, Guid session)
    {
        public string Account => account;

        public Guid Session => session;

        /// <summary>The player's line, while there is one.</summary>
        public IVisitor? Visitor { get; set; }

        /// <summary>Whether they have turned away from their game.</summary>
        public bool IsAway { get; set; }

        public bool IsThere => Visitor is not null && !IsAway;

        /// <summary>When they went last.</summary>
        public TimeSpan Left { get; set; }

        /// <summary>How long they were away in this match, until they came back last.</summary>
        public TimeSpan Absence { get; set; }

        /// <summary>The match that is over without a winner, by what their game said last.</summary>
        public MatchScores? Tie { get; set; }

        public void CountAbsence(TimeSpan now)
        {
            if (Left > default(TimeSpan)) Absence += now - Left;
            (Left, Unanswering) = (default, null);
        }

        /// <summary>When they said something last.</summary>
        public TimeSpan Spoke { get; set; }

        /// <summary>Since when the other one talks to them and hears nothing.</summary>
        public TimeSpan? Unanswering { get; set; }
    }

    /// <summary>What somebody says of a match's end, and since when.</summary>
    sealed record Claim(Seat Seat, MatchScores Scores, TimeSpan Since);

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

        /// <summary>How the last match ended that was played to its end, as the one saw it who told it.</summary>
        public MatchScores? Scores { get; set; }
        public Seat? Finisher { get; set; }

        public int NextMatch => Scores is { } last ? last.Match + 1 : 0;

        /// <summary>A win that the other one hasn't confirmed yet.</summary>
        public Claim? Claim { get; set; }

        public MatchScores? ScoresFor(Seat seat) => seat == Finisher ? Scores : Scores?.GetReversed();

        /// <summary>Who is there and says nothing, while the other one plays. Their game hangs, or it wants to be waited for until the other one gives up.</summary>
        public Seat? FindMute(TimeSpan now) =>
            Seats.Find(seat => seat.IsThere && now - seat.Unanswering >= RoomLine.Wait && Other(seat) is { IsThere: true } other && now - other.Spoke <= LongestPause);

        public Seat? Other(Seat seat) => Seats.Find(other => other != seat);

        public bool HasPlaceFor(IVisitor visitor) => !IsFull && !Seats.Exists(seat => seat.Account == visitor.Account);

        public RoomVerdict VerdictFor(Seat seat) => Gone is null ? RoomVerdict.Nobody : Gone == seat ? RoomVerdict.YouAreGone : RoomVerdict.OtherIsGone;
    }
}
