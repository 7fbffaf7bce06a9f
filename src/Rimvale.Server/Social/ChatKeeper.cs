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

    readonly Dictionary<string, Participant> _participants = [];

    /// <summary>Whom each line follows.</summary>
    readonly Dictionary<IClientConnection, HashSet<Participant>> _followed = [];

    public void Enter(IClientConnection connection)
    {
        if (!_followed.TryAdd(connection, [])) return;
        GetOrAddParticipant(connection.Account).Connections.Add(connection, PlayerStatus.Offline);
        connection.Tell(RoomMessageType.Welcome);
    }

    public void Leave(IClientConnection connection)
    {
        if (!_followed.Remove(connection, out var followed)) return;
        foreach (var other in followed)
        {
            other.Followers.Remove(connection);
            Forget(other);
        }
        var participant = GetOrAddParticipant(connection.Account);
        participant.Connections.Remove(connection);
        // In another window they may still be there.
        SetStatus(participant, participant.Connections.Values.LastOrDefault());
        Forget(participant);
    }

    public void SetStatus(IClientConnection connection, PlayerStatus status)
    {
        if (!_followed.ContainsKey(connection)) return;
        var participant = GetOrAddParticipant(connection.Account);
        SetStatus(participant, participant.Connections[connection] = status);
    }

    /// <summary>From now on the line hears how these are, and at once how they are by now.</summary>
    public void Follow(IClientConnection connection, IEnumerable<string> ids)
    {
        if (!_followed.TryGetValue(connection, out var followed)) return;
        foreach (var id in ids.Distinct())
        {
            if (followed.Count == MostFollowed || players.Find(id) is not { } player) continue;
            var participant = GetOrAddParticipant(player.id);
            // The line hears of each change anyway.
            if (participant.Followers.GetValueOrDefault(connection) == id) continue;
            followed.Add(participant);
            participant.Followers[connection] = id;
            Tell(connection, id, participant.Status);
        }
    }

    /// <summary>Hands a message on, if its receiver is there.</summary>
    public void Relay(IClientConnection connection, ChatMessage message)
    {
        if (!_followed.ContainsKey(connection) || players.Find(message.Id) is not { } player
            || !_participants.TryGetValue(player.id, out var receiver))
            return;
        var sender = GetOrAddParticipant(connection.Account);
        foreach (var target in receiver.Connections.Keys)
        {
            // Who follows the sender knows them by that id, though they may go by another one since.
            if (!sender.Followers.TryGetValue(target, out var id))
            {
                id = players.Find(connection.Account)?.userID ?? connection.Account;
                FollowAnew(target, id);
            }
            target.Tell(RoomMessageType.Say, (message with { Id = id }).Write());
        }
    }

    /// <summary>Lets a line follow the game that somebody's account has now, if it follows the one that it had.</summary>
    void FollowAnew(IClientConnection connection, string id)
    {
        if (_followed[connection].FirstOrDefault(followed => followed.Followers[connection] == id) is not { } former) return;
        _followed[connection].Remove(former);
        former.Followers.Remove(connection);
        Forget(former);
        Follow(connection, [id]);
    }

    /// <summary>Tells those of a team's members who are there what was said in it.</summary>
    public void Tell(string team, MessagesDataInfo line)
    {
        var content = new ChatMessage(team, line.Write()).Write();
        foreach (var member in players.Teams.Find(team)?.Team.members ?? [])
            Tell(member.id, RoomMessageType.TeamLine, content);
    }

    /// <summary>Tells a player that something is new with their team.</summary>
    public void TellNews(string account) => Tell(account, RoomMessageType.TeamNews, []);

    /// <summary>Hands a friend's message on, and answers whether the player is there.</summary>
    public bool Push(string account, PushMessage message) => Tell(account, RoomMessageType.Push, message.Write());

    bool Tell(string account, RoomMessageType call, ReadOnlySpan<byte> content)
    {
        if (!_participants.TryGetValue(account, out var participant)) return false;
        foreach (var target in participant.Connections.Keys) target.Tell(call, content);
        return participant.Connections.Count > 0;
    }

    Participant GetOrAddParticipant(string account)
    {
        if (!_participants.TryGetValue(account, out var participant)) _participants.Add(account, participant = new(account));
        return participant;
    }

    void SetStatus(Participant participant, PlayerStatus status)
    {
        var seen = status == PlayerStatus.Invisible ? PlayerStatus.Offline : status;
        if (participant.Status == seen) return;
        participant.Status = seen;
        players.SetStatus(participant.Account, seen);
        foreach (var (follower, id) in participant.Followers) Tell(follower, id, seen);
    }

    static void Tell(IClientConnection follower, string id, PlayerStatus status) =>
        follower.Tell(RoomMessageType.Status, [(byte)status, .. Encoding.UTF8.GetBytes(id)]);

    /// <summary>Forgets a player who isn't there, when nobody waits for them.</summary>
    void Forget(Participant participant)
    {
        if (participant is { Connections.Count: 0, Followers.Count: 0 }) _participants.Remove(participant.Account);
    }

    sealed class Participant(string account)
    {
        public string Account => account;

        public PlayerStatus Status { get; set; }

        /// <summary>The lines of the player's windows, and how they are there.</summary>
        public Dictionary<IClientConnection, PlayerStatus> Connections { get; } = [];

        /// <summary>The lines that hear how the player is, and the id by which each knows them.</summary>
        public Dictionary<IClientConnection, string> Followers { get; } = [];
    }
}
