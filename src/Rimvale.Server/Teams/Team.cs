namespace Rimvale.Server;

/// <summary>
/// A team with those who are in it. Its lists are replaced when something changes, so that those who have read them can go on. Who is in it also names it
/// (<see cref="Player.team"/>), and only both together count.
/// </summary>
sealed record Team : SharedRecord
{
    /// <summary>So many may be invited, ask or be banned at a time. The oldest are forgotten first.</summary>
    const int MostNoted = 200;

    public required string name { get; init; }
    public required string imageId { get; init; }
    public string description { get; init; } = "";
    public TeamType type { get; init; }

    /// <summary>The trophies that one needs to join.</summary>
    public long joiningPoints { get; init; }

    /// <summary>In the order in which they came.</summary>
    public IReadOnlyList<TeamMember> members { get; set; } = [];

    /// <summary>Who was invited and hasn't come yet.</summary>
    public IReadOnlyList<string> invited { get; set; } = [];

    /// <summary>Who would like to join.</summary>
    public IReadOnlyList<string> asking { get; set; } = [];

    /// <summary>Who of them was refused since they asked last. Whoever else may decide about them can still let them in.</summary>
    public IReadOnlyList<string> refused { get; set; } = [];

    public IReadOnlyList<string> banned { get; set; } = [];

    /// <summary>The player's team, if they are in one.</summary>
    public static Team? Of(Players players, Player player) =>
        player.team is not "" && players.SharedRecords.Find<Team>(player.team) is { } team && team.Find(player.id) is not null
            ? team
            : null;

    /// <summary>Gives a player's seat and role to their other game, unless that has a team of its own or may not come.</summary>
    public static void MoveSeat(Players players, Player from, Player to)
    {
        if (Of(players, from) is not { } team || Of(players, to) is not null || team.banned.Contains(to.id)) return;
        team.members = [.. team.members.Select(member => member.id == from.id ? member with { id = to.id } : member)];
        (from.team, to.team) = ("", team.key);
        TeamLines.Move(players.File, team, from, to);
    }

    public TeamMember? Find(string player) => members.FirstOrDefault(member => member.id == player);

    /// <summary>Takes a player in who may come. The first one leads the team.</summary>
    public void Add(Players players, Player player, DateTimeOffset now)
    {
        var isFirst = members is [];
        members = [.. members, new(player.id, isFirst ? TeamRole.Leader : TeamRole.Member)];
        (invited, asking, refused) = (Without(invited, player.id), Without(asking, player.id), Without(refused, player.id));
        // Whichever way they came.
        Messages.ForgetInvitation(players.File, player.id, this);
        player.team = key;
        if (!isFirst) TeamLines.Announce(players, this, player, ChatMessageType.JOIN_TEAM, now);
    }

    /// <summary>
    /// Lets somebody go. When that is the leader, the elder who has been there for longest takes the lead, or else whoever has. A team without anybody ends.
    /// </summary>
    public void Remove(Players players, Player player, DateTimeOffset now)
    {
        TeamLines.Announce(players, this, player, ChatMessageType.LEFT_TEAM, now);
        player.team = "";
        Keep(players, member => member.id != player.id);
    }

    public void SetRole(string player, TeamRole role) =>
        members = [.. members.Select(member => member.id == player ? member with { role = role } : member)];

    /// <summary>Lets somebody join. Whoever was banned may come back with that.</summary>
    public void Invite(string player) => (banned, invited) = (Without(banned, player), Note(invited, player));

    public void HearAsking(string player) => (asking, refused) = (Note(asking, player), Without(refused, player));

    public void Refuse(string player) => refused = Note(refused, player);

    public void Ban(string player) => (banned, invited, asking) = (Note(banned, player), Without(invited, player), Without(asking, player));

    /// <summary>Nothing happens by itself. But when damaged data were saved, some members may be missing.</summary>
    public override void ApplyDue(RequestContext context)
    {
        due = long.MaxValue;
        if (members.Any(IsMissing)) Keep(context.Players, member => !IsMissing(member));

        bool IsMissing(TeamMember member) => context.Players.Public.Find(member.id) is null;
    }

    void Keep(Players players, Func<TeamMember, bool> stays)
    {
        members = [.. members.Where(stays)];
        if (members is [])
        {
            players.SharedRecords.Remove(this);
            TeamLines.End(players.File, this);
        }
        else if (members.MaxBy(static member => member.role) is { role: not TeamRole.Leader } next) SetRole(next.id, TeamRole.Leader);
    }

    static IReadOnlyList<string> Note(IReadOnlyList<string> list, string player) =>
        [.. Without(list, player).TakeLast(MostNoted - 1), player];

    static IReadOnlyList<string> Without(IReadOnlyList<string> list, string player) => [.. list.Where(id => id != player)];
}

/// <param name="id">The player's lasting id.</param>
sealed record TeamMember(string id, TeamRole role);
