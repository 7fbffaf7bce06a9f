using System.Text;

namespace Rimvale.Server;

/// <summary>
/// Knows who is at the chat and how they are, tells it to those who follow them, and hands on what two say to each other. It knows no network. A player may
/// be there with several games at a time.
/// </summary>
/// <param name="players">Tells who has an id, and by which one a player goes now.</param>
sealed class ChatKeeper(PublicPlayers players)
{
    /// <summary>Nobody has as many friends.</summary>
    const int MostFollowed = 1000;

    readonly Dictionary<string, Guest> _guests = [];

    /// <summary>Whom each line follows.</summary>
    readonly Dictionary<IVisitor, HashSet<Guest>> _lines = [];

    public void Enter(IVisitor visitor)
    {
        if (!_lines.TryAdd(visitor, [])) return;
        GetGuest(visitor.Account).Lines.Add(visitor, PlayerStatus.Offline);
        visitor.Tell(RoomCall.Welcome);
    }

    public void Leave(IVisitor visitor)
    {
        if (!_lines.Remove(visitor, out var followed)) return;
        foreach (var other in followed)
        {
            other.Followers.Remove(visitor);
            Forget(other);
        }
        var guest = GetGuest(visitor.Account);
        guest.Lines.Remove(visitor);
        // In another window they may still be there.
        SetStatus(guest, guest.Lines.Values.LastOrDefault());
        Forget(guest);
    }

    public void SetStatus(IVisitor visitor, PlayerStatus status)
    {
        if (!_lines.ContainsKey(visitor)) return;
        var guest = GetGuest(visitor.Account);
        SetStatus(guest, guest.Lines[visitor] = status);
    }

    /// <summary>From now on the line hears how these are, and at once how they are by now.</summary>
    public void Follow(IVisitor visitor, IEnumerable<string> ids)
    {
        if (!_lines.TryGetValue(visitor, out var followed)) return;
        foreach (var id in ids.Distinct())
        {
            if (followed.Count == MostFollowed || players.Find(id) is not { } player) continue;
            var guest = GetGuest(player.id);
            // The line hears of each change anyway.
            if (guest.Followers.GetValueOrDefault(visitor) == id) continue;
            followed.Add(guest);
            guest.Followers[visitor] = id;
            Tell(visitor, id, guest.Status);
        }
    }

    /// <summary>Hands a message on, if its receiver is there.</summary>
    public void Pass(IVisitor visitor, ChatMessage message)
    {
        if (!_lines.ContainsKey(visitor) || players.Find(message.Id) is not { } player || !_guests.TryGetValue(player.id, out var receiver)) return;
        var sender = GetGuest(visitor.Account);
        foreach (var line in receiver.Lines.Keys)
        {
            // Who follows the sender knows them by that id, though they may go by another one since.
            if (!sender.Followers.TryGetValue(line, out var id))
            {
                id = players.Find(visitor.Account)?.userID ?? visitor.Account;
                FollowAnew(line, id);
            }
            line.Tell(RoomCall.Say, (message with { Id = id }).Write());
        }
    }

    /// <summary>Lets a line follow the game that somebody's account has now, if it follows the one that it had.</summary>
    void FollowAnew(IVisitor line, string id)
    {
        if (_lines[line].FirstOrDefault(followed => followed.Followers[line] == id) is not { } former) return;
        _lines[line].Remove(former);
        former.Followers.Remove(line);
        Forget(former);
        Follow(line, [id]);
    }

    /// <summary>Tells those of a team's members who are there what was said in it.</summary>
    public void Tell(string team, MessagesDataInfo line)
    {
        var content = new ChatMessage(team, line.Write()).Write();
        foreach (var member in players.Teams.Find(team)?.Team.members ?? [])
            Tell(member.id, RoomCall.TeamLine, content);
    }

    /// <summary>Tells a player that something is new with their team.</summary>
    public void TellNews(string account) => Tell(account, RoomCall.TeamNews, []);

    /// <summary>Hands a friend's message on, and answers whether the player is there.</summary>
    public bool Push(string account, PushMessage message) => Tell(account, RoomCall.Push, message.Write());

    bool Tell(string account, RoomCall call, ReadOnlySpan<byte> content)
    {
        if (!_guests.TryGetValue(account, out var guest)) return false;
        foreach (var line in guest.Lines.Keys) line.Tell(call, content);
        return guest.Lines.Count > 0;
    }

    Guest GetGuest(string account)
    {
        if (!_guests.TryGetValue(account, out var guest)) _guests.Add(account, guest = new(account));
        return guest;
    }

    void SetStatus(Guest guest, PlayerStatus status)
    {
        var seen = status == PlayerStatus.Invisible ? PlayerStatus.Offline : status;
        if (guest.Status == seen) return;
        guest.Status = seen;
        players.SetStatus(guest.Account, seen);
        foreach (var (follower, id) in guest.Followers) Tell(follower, id, seen);
    }

    static void Tell(IVisitor follower, string id, PlayerStatus status) => follower.Tell(RoomCall.Status, [(byte)status, .. Encoding.UTF8.GetBytes(id)]);

    /// <summary>Forgets a player who isn't there, when nobody waits for them.</summary>
    void Forget(Guest guest)
    {
        if (guest is { Lines.Count: 0, Followers.Count: 0 }) _guests.Remove(guest.Account);
    }

    sealed class Guest(string account)
    {
        public string Account => account;

        public PlayerStatus Status { get; set; }

        /// <summary>The lines of the player's windows, and how they are there.</summary>
        public Dictionary<IVisitor, PlayerStatus> Lines { get; } = [];

        /// <summary>The lines that hear how the player is, and the id by which each knows them.</summary>
        public Dictionary<IVisitor, string> Followers { get; } = [];
    }
}
