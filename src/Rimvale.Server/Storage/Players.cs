using System.Text.Encodings.Web;
using System.Text.Json;

namespace Rimvale.Server;

/// <summary>
/// All players, for the thread that has the file. A request changes those whom it has found as it likes; <see cref="Save"/> writes what has
/// changed, and nothing else is kept.
/// </summary>
sealed class Players(DataFile file, PublicPlayers publicPlayers)
{
    /// <summary>Reading a player's document takes longer than all else, so those who were here lately are kept beside it.</summary>
    const int MostRemembered = 1000;

    static readonly PlayerFormat Format = new(new() { Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping });

    readonly Dictionary<string, Known> _remembered = [];

    /// <summary>Those whom the request at work has found.</summary>
    readonly Dictionary<string, Known> _found = [];

    public DataFile File => file;

    /// <summary>What everybody may see of them.</summary>
    public PublicPlayers Public => publicPlayers;

    /// <summary>What they have in common. It is written and forgotten together with them.</summary>
    public SharedRecords SharedRecords { get; } = new(file, publicPlayers.Teams);

    /// <summary>The player with the id, or else the one whose account is linked to that social id.</summary>
    public Player? Find(string id) =>
        _found.Values.FirstOrDefault(known => known.Player.id == id || known.Player.profile.facebook_id == id)?.Player
        ?? FindBy("id", id)
        ?? FindBy("social_id", id);

    /// <exception cref="RequestException">There is none.</exception>
    public Player Get(string id) => Find(id) ?? throw Missing(id);

    /// <exception cref="RequestException">There is none.</exception>
    public Player GetByCurrentOrLostId(string id, Caller caller) => FindByCurrentOrLostId(id, caller) ?? throw Missing(id);

    /// <summary>
    /// The player whose own game names them so. One that has lost its account, or has another one, may not know that before it starts again, and means itself.
    /// </summary>
    public Player? FindByCurrentOrLostId(string id, Caller caller) =>
        caller.Id is { } own && own != id && Find(own) is { } player && player.lost_accounts.Contains(id) ? player : Find(id);

    /// <summary>Those to whom something happens by now, the longest due first.</summary>
    public List<string> FindDue(DateTimeOffset now) =>
        [.. file.Read("SELECT id FROM players WHERE due <= $0 ORDER BY due", static row => row.GetString(0), now.ToUnixTimeSeconds())];

    /// <summary>Makes players due who have quests that the configuration no longer has: other quests may ask for these.</summary>
    /// <param name="known">The ids of all quests of the configuration.</param>
    /// <returns>The number of these players.</returns>
    public int WakeForRemovedQuests(IEnumerable<string> known) => file.Execute(
        """
        UPDATE players SET state = json_set(state, '$.due', 0) WHERE EXISTS (
            SELECT 1 FROM json_each(state, '$.quests.quest')
            WHERE NOT value ->> '$.claim_status' AND value ->> '$.quest_id' NOT IN (SELECT value FROM json_each($0)))
        """,
        JsonSerializer.Serialize(known));

    /// <summary>Those for whom something began in the future, because the clock was ahead.</summary>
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

    /// <summary>Writes what has changed.</summary>
    public void Save()
    {
        if (_remembered.Count > MostRemembered) _remembered.Clear();
        // An account that changes its game has to be free first.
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

    /// <summary>Drops what has changed since the last time it was written.</summary>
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
        // Who is asked for twice is the same, with all that was changed so far.
        if (!_found.TryGetValue(id, out var known))
        {
            // A memory counts only while the document is still the same. Taken out, it is lost with the request if that fails.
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

    /// <summary>A player with the document that they were read from, and how they would be written had nothing changed since.</summary>
    /// <param name="Written">Another than the stored one when that is of an earlier version of the server.</param>
    sealed record Known(Player Player, string Stored, string Written);
}
