namespace Rimvale.Server;

/// <summary>
/// The chat messages of the teams. The latest of each team are saved, and each new one is sent at once to the members who are connected to
/// the chat.
/// </summary>
static class TeamLines
{
    /// <summary>The maximum number of messages saved for each team.</summary>
    const int Max = 100;

    /// <summary>
    /// Once a player has written this many of the saved messages, each new one replaces one of their own. Otherwise, one member could push
    /// everybody else's messages out of the chat. A lower limit would tear holes into a conversation between two.
    /// </summary>
    const int MaxOfOnePlayer = Max / 2;

    // A player can write at most MaxAtOnce messages within the duration Once.
    const int MaxAtOnce = 10;
    static readonly TimeSpan Once = TimeSpan.FromSeconds(10);

    // Without an invitation, a player can join the same team at most MaxReturns times within the duration ReturnsPeriod.
    const int MaxReturns = 5;
    static readonly TimeSpan ReturnsPeriod = TimeSpan.FromHours(1);

    /// <summary>The maximum number of a player's requests to join that a team gets per day.</summary>
    const int MaxWishes = 3;

    /// <summary>
    /// Adds a message that a player has written, or one about the player. The server sets time, name and role, so that nobody can fake
    /// them.
    /// </summary>
    /// <returns>The message's number.</returns>
    public static long Add(Players players, Team team, Player player, ChatMessageType type, string message, DateTimeOffset now)
    {
        var (file, role) = (players.File, team.Find(player.id)?.role ?? TeamRole.Member);
        var number = 1
            + (file.Read("SELECT max(number) FROM team_lines WHERE team = $0",
                static row => row.IsDBNull(0) ? 0 : row.GetInt64(0), team.key)[0]);
        file.Execute(
            "INSERT INTO team_lines (team, number, player, name, message, type, role, time) VALUES ($0, $1, $2, $3, $4, $5, $6, $7)",
            team.key, number, player.id, player.profile.name, message, (int)type, (int)role, now.ToUnixTimeSeconds());
        MakeRoom(file, team, player, number, now);
        var line = new MessagesDataInfo(player.userID, player.profile.name, message, type, role, now.ToUnixTimeSeconds(), number);
        file.AfterCommit.Add(() => players.Public.Teams.Said?.Invoke(team.key, line));
        return number;
    }

    public static void Announce(Players players, Team team, Player player, ChatMessageType type, DateTimeOffset now) =>
        Add(players, team, player, type, MessagesDataInfo.Announce(player.profile.name, type), now);

    /// <summary>Returns the saved messages, the oldest first.</summary>
    public static IEnumerable<MessagesDataInfo> Read(Players players, string team) => players.File.Read(
        "SELECT player, name, message, type, role, time, number FROM team_lines WHERE team = $0 ORDER BY number",
        row => new MessagesDataInfo(
            // Return the player's present user id, which may have changed since the message was written.
            players.Public.Find(row.GetString(0))?.userID ?? row.GetString(0),
            row.GetString(1), row.GetString(2), (ChatMessageType)row.GetInt32(3), (TeamRole)row.GetInt32(4),
            row.GetInt64(5), row.GetInt64(6)),
        team);

    /// <summary>Whether the player has written so many messages just now that the other members couldn't follow.</summary>
    public static bool IsFlooding(DataFile file, Team team, Player player, DateTimeOffset now) =>
        Count(file, team, player, ChatMessageType.GENERAL_CHAT, now - Once, now)
        + Count(file, team, player, ChatMessageType.REQUEST_CARD, now - Once, now) >= MaxAtOnce;

    /// <summary>
    /// Whether the player has joined the team so often lately that the messages about it would push everything else out of the chat.
    /// </summary>
    public static bool HasJoinedTooOften(DataFile file, Team team, Player player, DateTimeOffset now) =>
        Count(file, team, player, ChatMessageType.JOIN_TEAM, now - ReturnsPeriod, now) >= MaxReturns;

    /// <summary>
    /// Whether the player's request to join is still in the chat, is less than a day old, and the player hasn't joined since.
    /// </summary>
    public static bool Asks(DataFile file, Team team, string player, DateTimeOffset now) => file.Read(
        "SELECT type, time FROM team_lines WHERE team = $0 AND player = $1 AND type IN ($2, $3, $4) ORDER BY number DESC LIMIT 1",
        static row => ((ChatMessageType)row.GetInt32(0), row.GetInt64(1)),
        team.key, player, (int)ChatMessageType.JOIN_TEAM, (int)ChatMessageType.LEFT_TEAM, (int)ChatMessageType.JOIN_TEAM_REQUEST)
        is [(ChatMessageType.JOIN_TEAM_REQUEST, var time)] && time > now.AddDays(-1).ToUnixTimeSeconds();

    /// <summary>
    /// Whether the player has asked to join so often within a day that the team shouldn't get another request. Requests from before the
    /// player last joined don't count.
    /// </summary>
    public static bool HasAskedTooOften(DataFile file, Team team, Player player, DateTimeOffset now)
    {
        var joined = file.Read(
            "SELECT max(time) FROM team_lines WHERE team = $0 AND player = $1 AND type = $2",
            static row => row.IsDBNull(0) ? 0 : row.GetInt64(0),
            team.key, player.id, (int)ChatMessageType.JOIN_TEAM)[0];
        var since = DateTimeOffset.FromUnixTimeSeconds(Math.Max(joined, now.AddDays(-1).ToUnixTimeSeconds()));
        return Count(file, team, player, ChatMessageType.JOIN_TEAM_REQUEST, since, now) >= MaxWishes;
    }

    /// <summary>
    /// Moves a player's messages to another account of the same person, which can then be given the cards that the messages ask for.
    /// </summary>
    public static void Move(DataFile file, Team team, Player from, Player to) =>
        file.Execute("UPDATE team_lines SET player = $2 WHERE team = $0 AND player = $1", team.key, from.id, to.id);

    /// <summary>
    /// Marks the receiver's latest open request for a card or ball as answered by the giver. Each member can give one copy per request.
    /// </summary>
    /// <returns>The request, or null if there is none that the giver can still answer.</returns>
    public static CardWish? Give(DataFile file, Team team, Player giver, Player receiver, string id)
    {
        foreach (var (number, message, givers) in file.Read(
            "SELECT number, message, givers FROM team_lines WHERE team = $0 AND player = $1 AND type = $2 ORDER BY number DESC",
            static row => (row.GetInt64(0), row.GetString(1), row.GetString(2)), team.key, receiver.id, (int)ChatMessageType.REQUEST_CARD))
        {
            if (CardWish.Read(message) is not { } wish || wish.id != id || givers.Contains(giver.id, StringComparison.Ordinal)) continue;
            file.Execute("UPDATE team_lines SET givers = givers || $2 || ' ' WHERE team = $0 AND number = $1", team.key, number, giver.id);
            return wish;
        }
        return null;
    }

    public static void End(DataFile file, Team team) => file.Execute("DELETE FROM team_lines WHERE team = $0", team.key);

    /// <summary>
    /// If there are too many messages, deletes the oldest one, or the player's own oldest if they have written too many. Cards and balls
    /// that somebody has asked for within a day go last: the other members may not have seen the request yet.
    /// </summary>
    /// <param name="newest">The number of the message that the player has just written.</param>
    static void MakeRoom(DataFile file, Team team, Player player, long newest, DateTimeOffset now)
    {
        var (all, own) = file.Read("SELECT count(*), sum(player = $1) FROM team_lines WHERE team = $0",
            static row => (row.GetInt32(0), row.GetInt32(1)), team.key, player.id)[0];
        if (all <= Max) return;
        file.Execute("""
            DELETE FROM team_lines WHERE team = $0 AND number = (
                SELECT number FROM team_lines WHERE team = $0 AND number < $1 AND ($2 = '' OR player = $2)
                    ORDER BY type = $3 AND time > $4, number LIMIT 1)
            """,
            team.key, newest, own > MaxOfOnePlayer ? player.id : "", (int)ChatMessageType.REQUEST_CARD,
            now.AddDays(-1).ToUnixTimeSeconds());
    }

    static int Count(DataFile file, Team team, Player player, ChatMessageType type, DateTimeOffset since, DateTimeOffset now) => file.Read(
        "SELECT count(*) FROM team_lines WHERE team = $0 AND player = $1 AND type = $2 AND time > $3 AND time <= $4",
        static row => row.GetInt32(0),
        team.key, player.id, (int)type, since.ToUnixTimeSeconds(), now.ToUnixTimeSeconds())[0];
}
