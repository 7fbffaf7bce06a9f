namespace Rimvale.Server;

/// <summary>What is said in the teams. The last lines of each are kept, and each new one goes at once to those of its members who are at the chat.</summary>
static class TeamLines
{
    /// <summary>So many lines of a team are kept.</summary>
    const int Most = 100;

    // Who says more in such a time has to wait.
    const int MostAtOnce = 10;
    static readonly TimeSpan Once = TimeSpan.FromSeconds(10);

    /// <summary>Writes what somebody says, or what has happened to them. Time, name and role are the server's affair.</summary>
    /// <returns>The line's number.</returns>
    public static long Add(Players players, Team team, Player player, ChatMessageType type, string message, DateTimeOffset now)
    {
        var (file, role) = (players.File, team.Find(player.id)?.role ?? TeamRole.Member);
        var number = 1 + (file.Read("SELECT max(number) FROM team_lines WHERE team = $0", static row => row.IsDBNull(0) ? 0 : row.GetInt64(0), team.key)[0]);
        file.Execute(
            "INSERT INTO team_lines (team, number, player, name, message, type, role, time) VALUES ($0, $1, $2, $3, $4, $5, $6, $7)",
            team.key, number, player.id, player.profile.name, message, (int)type, (int)role, now.ToUnixTimeSeconds());
        file.Execute("DELETE FROM team_lines WHERE team = $0 AND number <= $1", team.key, number - Most);
        var line = new MessagesDataInfo(player.userID, player.profile.name, message, type, role, now.ToUnixTimeSeconds(), number);
        file.WhenKept.Add(() => players.Public.Teams.Said?.Invoke(team.key, line));
        return number;
    }

    public static void Announce(Players players, Team team, Player player, ChatMessageType type, DateTimeOffset now) =>
        Add(players, team, player, type, MessagesDataInfo.Announce(player.profile.name, type), now);

    /// <summary>What was said, the oldest first.</summary>
    public static IEnumerable<MessagesDataInfo> Read(Players players, string team) => players.File.Read(
        "SELECT player, name, message, type, role, time, number FROM team_lines WHERE team = $0 ORDER BY number",
        row => new MessagesDataInfo(
            // Players may go by another id since.
            players.Public.Find(row.GetString(0))?.userID ?? row.GetString(0),
            row.GetString(1), row.GetString(2), (ChatMessageType)row.GetInt32(3), (TeamRole)row.GetInt32(4), row.GetInt64(5), row.GetInt64(6)),
        team);

    /// <summary>Whether somebody has said so much just now that the others couldn't follow.</summary>
    public static bool IsFlooding(DataFile file, Team team, Player player, DateTimeOffset now) => file.Read(
        "SELECT count(*) FROM team_lines WHERE team = $0 AND player = $1 AND type IN ($2, $3) AND time > $4 AND time <= $5", static row => row.GetInt32(0),
        team.key, player.id, (int)ChatMessageType.GENERAL_CHAT, (int)ChatMessageType.REQUEST_CARD, (now - Once).ToUnixTimeSeconds(), now.ToUnixTimeSeconds())[0]
        >= MostAtOnce;

    /// <summary>Whether somebody's wish to join can still be read and is of today.</summary>
    public static bool Asks(DataFile file, Team team, Player player, DateTimeOffset now) => file.Read(
        "SELECT 1 FROM team_lines WHERE team = $0 AND player = $1 AND type = $2 AND time > $3", static _ => true,
        team.key, player.id, (int)ChatMessageType.JOIN_TEAM_REQUEST, now.AddDays(-1).ToUnixTimeSeconds()) is not [];

    /// <summary>Notes that somebody gives a copy for a wish that stands in the chat. Everybody can do so once for each.</summary>
    /// <returns>The wish; nothing when there is none that this player can still fulfil.</returns>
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
}
