using System.Text.Json;

namespace Rimvale.Server;

/// <summary>
/// All players. A request changes those whom it has found as it likes; <see cref="Save"/> writes what has changed, and nothing else is kept.
/// </summary>
sealed class Players(DataFile file)
{
    /// <summary>Reading a player's document takes longer than all else, so those who were here lately are kept beside it.</summary>
    const int MostRemembered = 1000;

    readonly Dictionary<string, Known> _remembered = [];

    /// <summary>Those whom the request at work has found.</summary>
    readonly Dictionary<string, Known> _found = [];

    /// <summary>The player with the id, or else the one whose account is linked to that social id.</summary>
    public Player? Find(string id) => FindBy("id", id) ?? FindBy("social_id", id);

    /// <exception cref="RequestException">There is none.</exception>
    public Player Get(string id) => Find(id) ?? throw new RequestException($"There is no player \"{id}\".", StatusCodes.Status404NotFound);

    public void Add(Player player)
    {
        var state = Write(player);
        file.Execute("INSERT INTO players (id, state) VALUES ($0, $1)", player.id, state);
        _found.Add(player.id, new(player, state));
    }

    public void Remove(Player player)
    {
        file.Execute("DELETE FROM players WHERE id = $0", player.id);
        _found.Remove(player.id);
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
        if (_remembered.Count > MostRemembered) _remembered.Clear();
        foreach (var (id, (player, stored)) in _found)
        {
            var state = Write(player);
            if (state != stored) file.Execute("UPDATE players SET state = $1 WHERE id = $0", id, state);
            _remembered[id] = new(player, state);
        }
        _found.Clear();
    }

    /// <summary>Drops what has changed since the last time it was written.</summary>
    public void Forget() => _found.Clear();

    static string Write(Player player) => JsonSerializer.Serialize(player, PlayerFormat.Default.Player);

    static Player Parse(string state) => JsonSerializer.Deserialize(state, PlayerFormat.Default.Player)!;

    Player? FindBy(string column, string value)
    {
        if (file.Read($"SELECT id, state FROM players WHERE {column} = $0", static row => (Id: row.GetString(0), State: row.GetString(1)), value)
            is not [var (id, state)]) return null;
        // Who is asked for twice is the same, with all that was changed so far.
        if (!_found.TryGetValue(id, out var known))
        {
            // A memory counts only while the document is still the same. Taken out, it is lost with the request if that fails.
            if (!_remembered.Remove(id, out known!) || known.State != state) known = new(Parse(state), state);
            _found.Add(id, known);
        }
        return known.Player;
    }

    List<Player> Read(string which, params ReadOnlySpan<object> values) =>
        file.Read($"SELECT state FROM players {which}", static row => Parse(row.GetString(0)), values);

    /// <summary>A player with the document that they were read from.</summary>
    sealed record Known(Player Player, string State);
}
