using System.Text.Json;

namespace Rimvale.Server;

/// <summary>All players, as one request sees them. It changes them as it likes; <see cref="Save"/> writes what has changed.</summary>
sealed class Players(DataFile file)
{
    readonly Dictionary<string, (Player Player, string Stored)> _known = [];

    /// <summary>A player is one document. What others are found or ranked by is drawn from it into columns with an index.</summary>
    public static void Prepare(DataFile file)
    {
        file.Execute("""
            CREATE TABLE IF NOT EXISTS players (
                id TEXT PRIMARY KEY,
                state TEXT NOT NULL,
                social_id TEXT AS (nullif(state ->> '$.profile.facebook_id', '')),
                trophies INTEGER AS (state ->> '$.profile.scores.trophies'),
                league TEXT AS (state ->> '$.specialStats.leagueId'),
                league_points INTEGER AS (state ->> '$.league_points'))
            """);
        file.Execute("CREATE UNIQUE INDEX IF NOT EXISTS players_by_social_id ON players (social_id)");
        file.Execute("CREATE INDEX IF NOT EXISTS players_by_trophies ON players (trophies DESC, id)");
        file.Execute("CREATE INDEX IF NOT EXISTS players_by_league ON players (league, league_points DESC, id)");
    }

    /// <summary>The player with the id, or else the one whose account is linked to that social id.</summary>
    public Player? Find(string id) => FindBy("id", id) ?? FindBy("social_id", id);

    /// <exception cref="RequestException">There is none.</exception>
    public Player Get(string id) => Find(id) ?? throw new RequestException($"There is no player \"{id}\".", StatusCodes.Status404NotFound);

    public void Add(Player player)
    {
        var state = Write(player);
        file.Execute("INSERT INTO players (id, state) VALUES ($0, $1)", player.id, state);
        _known.Add(player.id, (player, state));
    }

    public void Remove(Player player)
    {
        file.Execute("DELETE FROM players WHERE id = $0", player.id);
        _known.Remove(player.id);
    }

    /// <summary>The players with the most trophies, from a place on. They are only to look at.</summary>
    public IReadOnlyList<Player> GetBest(int skip, int count) => Read("ORDER BY trophies DESC, id LIMIT $1 OFFSET $0", skip, count);

    /// <summary>The player's place among all by trophies, from 1.</summary>
    public int GetRank(Player player) => file.Read(
        """
        SELECT 1 + (SELECT count(*) FROM players WHERE trophies > $0)
                 + (SELECT count(*) FROM players WHERE trophies = $0 AND id < $1)
        """,
        static row => row.GetInt32(0), player.profile.scores.trophies, player.id)[0];

    /// <summary>The best players of a league, from a place on. They are only to look at.</summary>
    public IReadOnlyList<Player> GetLeague(string league, int skip, int count) =>
        Read("WHERE league = $0 ORDER BY league_points DESC, id LIMIT $2 OFFSET $1", league, skip, count);

    /// <summary>Writes what has changed.</summary>
    public void Save()
    {
        foreach (var (player, stored) in _known.Values)
            if (Write(player) is var state && state != stored)
                file.Execute("UPDATE players SET state = $1 WHERE id = $0", player.id, state);
        Forget();
    }

    /// <summary>Drops what has changed since the last time it was written.</summary>
    public void Forget() => _known.Clear();

    static string Write(Player player) => JsonSerializer.Serialize(player, PlayerFormat.Default.Player);

    static Player Parse(string state) => JsonSerializer.Deserialize(state, PlayerFormat.Default.Player)!;

    Player? FindBy(string column, string value)
    {
        if (file.Read($"SELECT id, state FROM players WHERE {column} = $0", static row => (Id: row.GetString(0), State: row.GetString(1)), value)
            is not [var (id, state)]) return null;
        // Who is asked for twice is the same, with all that was changed so far.
        if (!_known.TryGetValue(id, out var known)) _known.Add(id, known = (Parse(state), state));
        return known.Player;
    }

    List<Player> Read(string which, params ReadOnlySpan<object> values) =>
        file.Read($"SELECT state FROM players {which}", static row => Parse(row.GetString(0)), values);
}
