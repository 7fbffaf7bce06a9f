using System.Globalization;

namespace Rimvale.Server;

/// <summary>Founding, finding, joining and leaving teams, and who may do what in them. Calls to them are about "clans".</summary>
static partial class Teams
{
    const string Folder = RestCallAttribute.Game + "/clans/";

    static readonly object Success = new { status = "success" };

    [RestCall(Folder + "create.json", Changes = true)]
    static object Create(World world, Player player, string name, string description, string imageId, long joiningPoints, int type)
    {
        if (Team.Of(world.Players, player) is not null) throw Refuse("Who is in a team can't found another.");
        if (player.profile.scores.coins < TeamRules.Price) throw Refuse($"A team costs {TeamRules.Price} coins.");
        if (!int.TryParse(imageId, NumberStyles.None, CultureInfo.InvariantCulture, out var badge) || badge is < 1 or > TeamRules.Badges
            || !Enum.IsDefined((TeamType)type) || joiningPoints < 0)
            throw new RequestException("There is no such badge or kind of team.");
        var team = new Team
        {
            key = Guid.NewGuid().ToString("N"),
            name = Clean(name, TeamRules.NameLetters),
            description = Clean(description, TeamRules.MottoLetters),
            imageId = badge.ToString("00", CultureInfo.InvariantCulture),
            type = (TeamType)type,
            joiningPoints = joiningPoints,
        };
        player.profile.scores.coins -= TeamRules.Price;
        team.Add(world.Players, player, world.Now);
        world.Gatherings.Add(team);
        return new { status = "success", clanId = team.key, clanName = team.name, clanImageId = team.imageId, role = Describe(TeamRole.Leader) };
    }

    /// <summary>The teams with these words in their name; without any, those that the player can join or ask, the best first.</summary>
    [RestCall(Folder + "suggestions.json")]
    static object Suggest(World world, PublicPlayer player, int page, int limit, string name = "")
    {
        var (first, words) = (Leaderboards.GetFirst(page, limit, "teams"), name.Trim());
        return List(world.Players.Public.Teams.Find(words is "" ? IsFor : Has, first, limit), first);

        bool Has(PublicTeam it) => it.Team.name.Contains(words, StringComparison.OrdinalIgnoreCase);

        bool IsFor(PublicTeam it) => it.Team is { type: not TeamType.Closed, members.Count: < TeamRules.Capacity } team
            && team.joiningPoints <= player.trophies && !team.banned.Contains(player.id) && team.Find(player.id) is null;
    }

    /// <summary>A team and, if wanted, all who are in it, however few are asked for.</summary>
    [RestCall(Folder + "leaderboard.json", Access = Access.Players)]
    static object GetDetails(World world, string clanId, int usersInfo = 0)
    {
        var (players, teams) = (world.Players.Public, world.Players.Public.Teams);
        var shown = teams.Find(clanId) ?? throw new RequestException("There is no such team any more.", StatusCodes.Status404NotFound);
        var members = usersInfo == 0 ? null : shown.Team.members
            .Select(member => (member.role, Player: players.Find(member.id)))
            .Where(static member => member.Player is not null)
            .OrderByDescending(static member => member.Player!.trophies)
            .Select(static (member, index) => Describe(member.Player!, member.role, index + 1));
        return new { status = "success", clanInfo = shown.Describe(teams.GetRank(shown)), users = members };
    }

    [RestCall(Folder + "globalLB.json", Access = Access.Players)]
    static object GetBest(World world, int page, int limit)
    {
        var first = Leaderboards.GetFirst(page, limit, "teams");
        return List(world.Players.Public.Teams.GetBest(first, limit), first);
    }

    /// <summary>Lets somebody in: the player who asks, if the team is open to them or they are invited, or one who would like to join, if the player may do so.</summary>
    /// <param name="username">Who joins.</param>
    [RestCall(Folder + "join.json", Access = Access.Players, Changes = true)]
    static object Join(World world, Caller caller, Player player, string clanId, int isInvited)
    {
        var team = GetFor(world, player, clanId);
        if (player.id != caller.Id)
        {
            if (team.Find(caller.Id!) is not { } host || !TeamRules.MayInvite(host.role)) throw Refuse("Only who leads the team can let others in.");
            if (!team.asking.Contains(player.id)) throw Refuse($"{player.profile.name} doesn't ask to join.");
        }
        else if (isInvited == 0 || !team.invited.Contains(player.id))
        {
            if (team.type != TeamType.Open) throw Refuse("One must be invited to this team.");
            if (player.profile.scores.trophies < team.joiningPoints) throw Refuse($"One needs {team.joiningPoints} trophies to join.");
            if (TeamLines.IsRestless(world.Players.File, team, player, world.Now))
                throw new RequestException("Wait a while before you come back once more.", StatusCodes.Status429TooManyRequests);
        }
        team.Add(world.Players, player, world.Now);
        return new { status = "success", clanId, clanName = team.name, clanImageId = team.imageId, role = Describe(TeamRole.Member) };
    }

    /// <param name="username">Who leaves: the player who asks, or one whom they remove.</param>
    [RestCall(Folder + "leave.json", Access = Access.Players, Changes = true)]
    static object Leave(World world, Caller caller, Player player, string clanId)
    {
        Take(world, caller, player, clanId);
        return Success;
    }

    [RestCall(Folder + "block.json", Access = Access.Players, Changes = true)]
    static object Ban(World world, Caller caller, Player player, string clanId)
    {
        if (player.id == caller.Id) throw Refuse("Nobody can ban themselves.");
        Take(world, caller, player, clanId).Ban(player.id);
        return Success;
    }

    [RestCall(Folder + "updatePrivilege.json", Access = Access.Players, Changes = true)]
    static object SetRole(World world, Caller caller, Player player, int privilege)
    {
        var (own, other, team) = FindBoth(world, caller, player);
        var isRight = (TeamRole)privilege switch
        {
            TeamRole.Elder => TeamRules.MayPromote(own, other),
            TeamRole.Member => TeamRules.MayDemote(own, other),
            _ => false,
        };
        if (!isRight) throw Refuse("Only the leader can make elders, and members of them.");
        team.SetRole(player.id, (TeamRole)privilege);
        return Success;
    }

    /// <summary>The player's own team by now, with empty texts when there is none, and what was given to them there.</summary>
    [RestCall(RestCallAttribute.Game + "/game-info/latest-version.json")]
    static object GetOwn(World world, Player player)
    {
        var team = world.Players.Public.Teams.FindOf(player.id)?.Team;
        return new
        {
            status = "success",
            clanId = team?.key ?? "",
            clanName = team?.name ?? "",
            clanImageId = team?.imageId ?? "",
            role = team is null ? "" : Describe(team.Find(player.id)!.role),
            donatedCardsList = player.donations,
        };
    }

    /// <summary>Who of a team is at the chat now, and the social ids of those who have one. Only its members hear it.</summary>
    [RestCall(Folder + "activeUsers.json", Access = Access.Players)]
    static object GetActive(World world, Caller caller, string clanId)
    {
        var players = world.Players.Public;
        if (players.Teams.FindOf(caller.Id!) is not { Team: var team } || team.key != clanId) throw Refuse("Only a team's members know who is there.");
        var members = team.members.Select(member => players.Find(member.id)).OfType<PublicPlayer>().ToList();
        return new
        {
            status = "success",
            data = new
            {
                activeUsers = members.Where(member => players.GetStatus(member.id) != PlayerStatus.Offline).Select(static member => member.userID),
                fbIdsdict = members.Where(static member => member.facebook_id is not "").ToDictionary(static member => member.userID, static member => member.facebook_id),
            },
        };
    }

    /// <summary>Lets somebody know that a link invites them, so that it lets them in.</summary>
    /// <param name="invited">Whom.</param>
    [RestCall(Folder + "invite.json", Changes = true)]
    static object Invite(World world, Player player, string invited)
    {
        Invite(world, player, world.Players.Public.Get(invited));
        return Success;
    }

    /// <summary>From now on somebody may join the player's team, whoever else may.</summary>
    public static Team Invite(World world, Player player, PublicPlayer invited)
    {
        if (Team.Of(world.Players, player) is not { } team || !TeamRules.MayInvite(team.Find(player.id)!.role)) throw Refuse("Only who leads a team can invite others.");
        if (team.banned.Contains(invited.id)) throw Refuse($"{invited.name} was banned from this team.");
        if (team.Find(invited.id) is not null) throw Refuse($"{invited.name} is in your team.");
        team.Invite(invited.id);
        return team;
    }

    public static string Describe(TeamRole role) => Numbers.Write((int)role);

    static object Describe(PublicPlayer player, TeamRole role, int rank) => new
    {
        un = player.userID,
        profileName = player.name,
        name = player.name,
        deviceName = player.device_name,
        role = Describe(role),
        rank = Numbers.Write(rank),
        trophies = Numbers.Write(player.trophies),
        win_cnt = Numbers.Write(player.matches_won),
        loss_cnt = Numbers.Write(player.matches_lost),
        goldCoins = Numbers.Write(player.coins),
        winStreak = Numbers.Write(player.streak_win_count),
        player.colour,
    };

    static object List(IEnumerable<PublicTeam> teams, int first) => new { status = "success", clans = teams.Select((team, index) => team.Describe(first + index + 1)) };

    /// <summary>A team that the player could join, if it lets them in.</summary>
    static Team GetFor(World world, Player player, string clanId)
    {
        var team = world.Gatherings.Find<Team>(clanId) ?? throw new RequestException("There is no such team any more.", StatusCodes.Status404NotFound);
        if (team.banned.Contains(player.id)) throw Refuse($"{player.profile.name} was banned from this team.");
        if (Team.Of(world.Players, player) is not null) throw Refuse($"{player.profile.name} is in a team.");
        return team.members.Count < TeamRules.Capacity ? team : throw Refuse("The team is full.");
    }

    /// <summary>Takes somebody out of their team. Only who stands above them can do that to others.</summary>
    static Team Take(World world, Caller caller, Player player, string clanId)
    {
        var (own, other, team) = FindBoth(world, caller, player);
        if (team.key != clanId) throw Refuse($"{player.profile.name} isn't in this team.");
        if (player.id != caller.Id && !TeamRules.MayRemove(own, other)) throw Refuse("Only who stands above somebody can remove them.");
        team.Remove(world.Players, player, world.Now);
        return team;
    }

    static (TeamRole Own, TeamRole Other, Team Team) FindBoth(World world, Caller caller, Player player) =>
        Team.Of(world.Players, player) is { } team && team.Find(caller.Id!) is { } own
            ? (own.role, team.Find(player.id)!.role, team)
            : throw Refuse($"{player.profile.name} isn't in your team.");

    static string Clean(string text, int letters) => TeamRules.Clean(text, letters) is { Length: > 0 } clean
        ? clean
        : throw new RequestException($"A text is missing, or has more than {letters} letters.");

    static RequestException Refuse(string why) => new(why, StatusCodes.Status403Forbidden);
}
