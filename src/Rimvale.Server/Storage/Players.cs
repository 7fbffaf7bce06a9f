using System.Text.Encodings.Web;
using System.Text.Json;

namespace Rimvale.Server;

/// <summary>
/// The players in the database, for use on one thread. A request changes the players that it gets here directly. <see cref="Save"/> writes
/// the changes; without it, they are lost.
/// </summary>
sealed class Players(DataFile file, PublicPlayers publicPlayers)
{
    /// <summary>
    /// The maximum number of players to keep in memory after their requests, because parsing a player's document is slow.
    /// </summary>
    const int MaxRemembered = 1000;

    static readonly PlayerFormat Format = new(new() { Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping });

    readonly Dictionary<string, Known> _remembered = [];

    /// <summary>The players that the current request has loaded.</summary>
    readonly Dictionary<string, Known> _found = [];

    public DataFile File => file;

    /// <summary>The public data of all players.</summary>
    public PublicPlayers Public => publicPlayers;

    /// <summary>The records that belong to several players, such as teams. They are saved or discarded together with the players.</summary>
    public SharedRecords SharedRecords { get; } = new(file, publicPlayers.Teams);

    /// <summary>
    /// Returns the player with this id, or else the player whose saved game is linked to the social account with this id.
    /// </summary>
    public Player? Find(string id) =>
        _found.Values.FirstOrDefault(known => known.Player.id == id || known.Player.profile.facebook_id == id)?.Player
        ?? FindBy("id", id)
        ?? FindBy("social_id", id);

    /// <exception cref="RequestException">There is no such player.</exception>
    public Player Get(string id) => Find(id) ?? throw Missing(id);

    /// <exception cref="RequestException">There is no such player.</exception>
    public Player GetByCurrentOrLostId(string id, Caller caller) => FindByCurrentOrLostId(id, caller) ?? throw Missing(id);

    /// <summary>
    /// Returns the player whom the caller means by an id. When a social account is linked to another saved game, the game of its former
    /// player still uses the account's id for that player until it restarts.
    /// </summary>
    public Player? FindByCurrentOrLostId(string id, Caller caller) =>
        caller.Id is { } own && own != id && Find(own) is { } player && player.lost_accounts.Contains(id) ? player : Find(id);

    /// <summary>Returns the ids of the players with due changes, the longest due first.</summary>
    public List<string> FindDue(DateTimeOffset now) =>
        [.. file.Read("SELECT id FROM players WHERE due <= $0 ORDER BY due", static row => row.GetString(0), now.ToUnixTimeSeconds())];

    /// <summary>
    /// Marks players as due if they have unclaimed quests that the configuration no longer contains. They then get the rewards of those
    /// that they have finished, and a quest that asks to complete all others gets a new goal.
    /// </summary>
    /// <param name="known">The ids of all quests in the configuration.</param>
    /// <returns>The number of players that were marked.</returns>
    public int WakeForRemovedQuests(IEnumerable<string> known) => file.Execute(
        """
        UPDATE players SET state = json_set(state, '$.due', 0) WHERE EXISTS (
            SELECT 1 FROM json_each(state, '$.quests.quest')
            WHERE NOT value ->> '$.claim_status' AND value ->> '$.quest_id' NOT IN (SELECT value FROM json_each($0)))
        """,
        JsonSerializer.Serialize(known));

    /// <summary>
    /// Returns the ids of the players who have a countdown, day or streak that begins in the future, because the server's clock was ahead.
    /// </summary>
    public List<string> FindAhead(DateTimeOffset now) =>
    [
        .. file.Read(
            """
            SELECT id FROM players WHERE
                cast(state ->> '$.specialStats.main_win_streak_start_time' AS INTEGER) > $0
                OR state ->> '$.quests.daily_end' > $0 + 86460
                OR cast(state ->> '$.specialBoxes[0].start_time' AS INTEGER) > $0
                OR EXISTS (SELECT 1 FROM json_each(state, '$.regularBoxes') WHERE cast(value ->> '$.start_time' AS INTEGER) > $0)
            """,
            static row => row.GetString(0), now.ToUnixTimeSeconds()),
    ];

    public void Add(Player player)
    {
        var state = Write(player);
        file.Execute("INSERT INTO players (id, state) VALUES ($0, $1)", player.id, state);
        _found.Add(player.id, new(player, state, state));
        Show(player);
    }

    public void Remove(Player player, DateTimeOffset now)
    {
        Team.Of(this, player)?.Remove(this, player, now);
        file.Execute("DELETE FROM players WHERE id = $0", player.id);
        file.Execute("DELETE FROM mail WHERE player = $0", player.id);
        file.Execute("DELETE FROM friends WHERE (player, friend) IN (SELECT friend, player FROM friends WHERE player = $0)", player.id);
        file.Execute("DELETE FROM friends WHERE player = $0", player.id);
        _found.Remove(player.id);
        file.AfterCommit.Add(() => publicPlayers.Remove(player.id));
    }

    /// <summary>Writes all changes to players and shared records.</summary>
    public void Save()
    {
        if (_remembered.Count > MaxRemembered) _remembered.Clear();
        // If a social account moves to another player, its former player must be saved first, because two can't have the same account.
        foreach (var (id, (player, stored, before)) in _found.OrderBy(static known => known.Value.Player.profile.facebook_id is not ""))
        {
            var state = Write(player);
            if (state != before)
            {
                file.Execute("UPDATE players SET state = $1 WHERE id = $0", id, state);
                Show(player);
            }
            _remembered[id] = new(player, state == before ? stored : state, state);
        }
        _found.Clear();
        SharedRecords.Save();
    }

    /// <summary>
    /// Undoes everything that the current request has changed: players, shared records, other tables, and the actions that it has planned
    /// for after the commit. The request can go on, for example to save its response.
    /// </summary>
    public void RollBack()
    {
        DiscardChanges();
        file.RollBackToSavepoint();
    }

    /// <summary>Discards the changes to players and shared records that weren't saved.</summary>
    public void DiscardChanges()
    {
        _found.Clear();
        SharedRecords.DiscardChanges();
    }

    static RequestException Missing(string id) => new($"There is no player \"{id}\".", StatusCodes.Status404NotFound);

    static string Write(Player player) => JsonSerializer.Serialize(player, Format.Player);

    public static Player Parse(string state) => JsonSerializer.Deserialize(state, Format.Player)!;

    Player? FindBy(string column, string value)
    {
        if (file.Read($"SELECT id, state FROM players WHERE {column} = $0",
            static row => (Id: row.GetString(0), State: row.GetString(1)), value)
            is not [var (id, state)]) return null;
        // If a request loads a player twice, it gets the same object, with all changes so far.
        if (!_found.TryGetValue(id, out var known))
        {
            // Use the remembered player only if the stored document is still the same. Remove it for now: if the request fails halfway, the
            // object contains changes that were never saved. Otherwise, Save adds it again.
            if (!_remembered.Remove(id, out known!) || known.Stored != state)
            {
                var player = Parse(state);
                known = new(player, state, Write(player));
            }
            _found.Add(id, known);
        }
        return known.Player;
    }

    void Show(Player player)
    {
        var shown = PublicPlayer.Of(player);
        file.AfterCommit.Add(() => publicPlayers.AddOrUpdate(shown));
    }

    /// <summary>A player, the stored document, and the document as this server would write it if nothing had changed.</summary>
    /// <param name="Written">It differs from the stored document if an earlier version of the server wrote that.</param>
    sealed record Known(Player Player, string Stored, string Written);
}
