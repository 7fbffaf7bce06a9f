using System.Globalization;

namespace Rimvale.Server;

/// <summary>A league group, in which players compete for a week. Bots take the places that are left.</summary>
sealed record LeagueGroup : SharedRecord
{
    /// <summary>
    /// How much earlier a week ends on the server than in games. A game's clock may be ahead, and its first request for the next group
    /// should already succeed.
    /// </summary>
    public static readonly TimeSpan Lead = TimeSpan.FromSeconds(3);

    static readonly TimeSpan Week = TimeSpan.FromDays(7);

    /// <summary>
    /// A group whose week begins this far in the future, or further, was created while the server's clock was ahead. Smaller corrections of
    /// the clock don't matter.
    /// </summary>
    static readonly TimeSpan Tolerance = TimeSpan.FromDays(1);

    /// <summary>The first Monday after 1 January 1970, which was a Thursday. Weeks are counted from here.</summary>
    static readonly DateTimeOffset FirstMonday = DateTimeOffset.UnixEpoch.AddDays(4);

    public required string league { get; init; }

    /// <summary>The week's end that games show, in seconds since 1970. On the server, it ends earlier, by <see cref="Lead"/>.</summary>
    public required long expiry { get; init; }

    /// <summary>The seed from which the bots are generated.</summary>
    public required int seed { get; init; }

    /// <summary>The ids of the players, in the order in which they joined. Some may have left since.</summary>
    public List<string> members { get; init; } = [];

    /// <summary>Ends the week of the player's group if it is due, and puts a player without a group into one.</summary>
    public static void EnsureGroup(RequestContext context, string id)
    {
        if (context.Players.Find(id) is not { } player) return;
        context.SharedRecords.Find<LeagueGroup>(player.league_group)?.ApplyDue(context);
        if (context.SharedRecords.Find<LeagueGroup>(player.league_group) is null) Join(context, player);
    }

    /// <summary>Puts a player into a group of their league, with 0 points.</summary>
    static void Join(RequestContext context, Player player)
    {
        var league = context.Game.leaguesModel.Find(player.specialStats.leagueId) ?? context.Game.leaguesModel.leaguesInfo[0];
        player.specialStats.leagueId = league.League_Id;
        var expiry = FirstMonday + Week * (1 + Math.Floor((context.Now + Lead - FirstMonday) / Week));
        var places = Read(league.Total_Players) - Read(league.Bot_Players);
        var keys = string.Create(CultureInfo.InvariantCulture, $"{expiry:yyyy-MM-dd}-{league.League_Id}-");
        var group = context.SharedRecords.FindOrAddOpen<LeagueGroup>(keys, group => group.members.Count >= places, key => new()
        {
            key = key,
            league = league.League_Id,
            expiry = expiry.ToUnixTimeSeconds(),
            seed = Random.Shared.Next(),
            due = (expiry - Lead).ToUnixTimeSeconds(),
        });
        // The player can be a member already: after damaged data were restored, their own state may be older than the group's.
        if (!group.members.Contains(player.id)) group.members.Add(player.id);
        (player.league_group, player.league_points) = (group.key, 0);
    }

    /// <summary>
    /// Ends the week if it is over. Players with points join a group for the next week at once, in the league that they have reached.
    /// </summary>
    public override void ApplyDue(RequestContext context)
    {
        var end = DateTimeOffset.FromUnixTimeSeconds(due);
        var isAhead = context.Now <= end - Week - Tolerance;
        if (context.Now < end && !isAhead) return;

        context.SharedRecords.Remove(this);
        var players = members.Select(context.Players.Find).OfType<Player>().Where(player => player.league_group == key).ToList();
        if (isAhead)
        {
            // The week only began because the clock was ahead. It ends without results, and the players keep their points.
            foreach (var player in players) MoveToPresent(context, player);
            return;
        }
        foreach (var (index, row) in GetRows(context.Game, players, static player => player.league_points, end).Index())
            if (row.Player is { } player)
                Release(context, player, index + 1);
    }

    /// <summary>
    /// Returns all players and bots in the group, from the first place to the last. With equal points, players come before bots.
    /// </summary>
    /// <param name="players">The players who are still in the group.</param>
    public IEnumerable<(T? Player, Rival? Rival, long Points)> GetRows<T>(RG_VDDataHolder game, IReadOnlyCollection<T> players,
        Func<T, long> getPoints, DateTimeOffset now)
        where T : class
    {
        var info = game.leaguesModel.Find(league) ?? game.leaguesModel.leaguesInfo[0];
        var court = game.leaguesModel.leaguesInfo.IndexOf(info);
        var (end, count) = (DateTimeOffset.FromUnixTimeSeconds(due), Read(info.Total_Players) - players.Count);
        var rivals = Rival.Generate(game, seed, count).Select((rival, place) =>
        {
            // Bots play on the league's own court, or on the one before or after it.
            var own = Math.Clamp(court - 1 + (int)(3 * rival.GetLuck(0)), 0, game.itemListInfo.Count - 1);
            var each = game.itemListInfo[own].rewards[0].WinTrophys;
            return ((T?)null, (Rival?)rival, rival.GetPoints(GetGoal(info, place, each), each, end - Week, end, now));
        });
        return players.Select(player => ((T?)player, (Rival?)null, getPoints(player))).Concat(rivals)
            .OrderByDescending(static row => row.Item3);
    }

    /// <summary>
    /// Returns a bot's points at the end of the week. The first three bots have fixed scores. The others get fewer points the later they
    /// come in the list.
    /// </summary>
    /// <param name="each">The points for a won match.</param>
    static long GetGoal(LeaguesInfo league, int place, long each)
    {
        var (low, high) = (Read(league.Bot_Score_Min), Read(league.Bot_Score_Max));
        return place switch
        {
            0 => Read(league.Rank1_Score),
            1 => Read(league.Rank2_Score),
            2 => Read(league.Rank3_Score),
            // If the league's minimum isn't 0, every bot wins at least one match.
            _ => Math.Max(low > 0 ? each : 0, (high - (high - low) * (place - 3) / (Read(league.Total_Players) - 4)) / each * each),
        };
    }

    static void MoveToPresent(RequestContext context, Player player)
    {
        var points = player.league_points;
        Join(context, player);
        player.league_points = points;
    }

    void Release(RequestContext context, Player player, int place)
    {
        var leagues = context.Game.leaguesModel;
        var wasThere = player.league_points > 0;
        if (leagues.Find(league) is { } info)
        {
            if (wasThere) player.league_ended = new(key, place, Read(info.Total_Players));
            var zones = leagues.GetZones(info);
            if (zones.BringsPrize(place, player.league_points))
                player.league_boxes.Add(player.OpenBox(context.Game, info.Rank_Prize[place - 1]));
            var step = zones.MovesUp(place, player.league_points) ? 1 : zones.MovesDown(place) ? -1 : 0;
            player.specialStats.leagueId = leagues.leaguesInfo[leagues.leaguesInfo.IndexOf(info) + step].League_Id;
        }
        (player.league_group, player.league_points) = ("", 0);
        // Players without points join their next group when they return to the game. Until then, they don't drop to even lower leagues.
        if (wasThere) Join(context, player);
    }

    static int Read(string number) => int.Parse(number, CultureInfo.InvariantCulture);
}
