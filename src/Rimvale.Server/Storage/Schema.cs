namespace Rimvale.Server;

/// <summary>
/// The tables of the database. To change them, add a step at the end and leave the others as they are. Data from an older server go through
/// all steps that they lack.
/// </summary>
static class Schema
{
    static readonly string[] Steps =
    [
        // A player is stored as one JSON document. Values for searching and sorting are computed from it, and have an index. The tables may
        // exist already, because the first servers created them without setting a version.
        """
        CREATE TABLE IF NOT EXISTS players (
            id TEXT PRIMARY KEY,
            state TEXT NOT NULL,
            social_id TEXT AS (nullif(state ->> '$.profile.facebook_id', '')),
            trophies INTEGER AS (state ->> '$.profile.scores.trophies'),
            league TEXT AS (state ->> '$.specialStats.leagueId'),
            league_points INTEGER AS (state ->> '$.league_points'));
        CREATE UNIQUE INDEX IF NOT EXISTS players_by_social_id ON players (social_id);
        CREATE INDEX IF NOT EXISTS players_by_trophies ON players (trophies DESC, id);
        CREATE INDEX IF NOT EXISTS players_by_league ON players (league, league_points DESC, id);
        CREATE TABLE IF NOT EXISTS nonces (seconds TEXT, guid TEXT, seen INTEGER NOT NULL, PRIMARY KEY (seconds, guid)) WITHOUT ROWID;
        """,

        // The secrets with which players prove who they are.
        """
        CREATE TABLE accounts (id TEXT PRIMARY KEY, secret TEXT NOT NULL, login TEXT NOT NULL UNIQUE) WITHOUT ROWID;
        """,

        // Store the responses to updates, instead of the nonces of all requests. Leaderboards are now made in memory. Mail gets a table of
        // its own, because it made the players' documents too long.
        """
        DROP TABLE nonces;
        DROP INDEX players_by_trophies;
        DROP INDEX players_by_league;
        ALTER TABLE players DROP COLUMN trophies;
        ALTER TABLE players DROP COLUMN league;
        ALTER TABLE players DROP COLUMN league_points;
        ALTER TABLE accounts ADD COLUMN forgotten INTEGER NOT NULL DEFAULT 0;
        CREATE TABLE answers (account TEXT, time INTEGER, proof TEXT, answer BLOB NOT NULL, PRIMARY KEY (account, time, proof)) WITHOUT ROWID;
        CREATE TABLE mail (number INTEGER PRIMARY KEY, player TEXT NOT NULL, id TEXT NOT NULL, message TEXT NOT NULL, message_type INTEGER NOT NULL);
        CREATE INDEX mail_by_player ON mail (player);
        INSERT INTO mail (player, id, message, message_type)
            SELECT players.id, one.value ->> '$.id', one.value ->> '$.message', one.value ->> '$.message_type' FROM players, json_each(state, '$.mail') AS one;
        UPDATE players SET state = json_remove(state, '$.mail');
        """,

        // The time of a player's next change that happens without a request, such as the end of a quest.
        """
        ALTER TABLE players ADD COLUMN due INTEGER AS (coalesce(state ->> '$.due', 0));
        CREATE INDEX players_by_due ON players (due);
        """,

        // Records that belong to several players, such as the groups of the leagues.
        """
        CREATE TABLE gatherings (
            kind TEXT NOT NULL,
            key TEXT NOT NULL,
            state TEXT NOT NULL,
            due INTEGER AS (state ->> '$.due'),
            PRIMARY KEY (kind, key)) WITHOUT ROWID;
        CREATE INDEX gatherings_by_due ON gatherings (due);
        """,

        // Make all players due, so that they get quests.
        """
        UPDATE players SET state = json_set(state, '$.due', 0);
        """,

        // The accounts of the social network that this server provides, and the tokens of those who are signed in.
        """
        CREATE TABLE social_accounts (
            id TEXT PRIMARY KEY,
            name TEXT NOT NULL,
            sign_in_name TEXT NOT NULL UNIQUE,
            face TEXT NOT NULL,
            salt BLOB NOT NULL,
            rounds INTEGER NOT NULL,
            password BLOB NOT NULL) WITHOUT ROWID;
        CREATE TABLE social_tokens (hash TEXT PRIMARY KEY, account TEXT NOT NULL) WITHOUT ROWID;
        """,

        // Friendships. Each has two rows, one for either player. The ids are the players' own, not those of social accounts.
        """
        CREATE TABLE friends (player TEXT, friend TEXT, PRIMARY KEY (player, friend)) WITHOUT ROWID;
        """,

        // The lines of the team chats. Each new line of a team has the next number.
        """
        CREATE TABLE team_lines (
            team TEXT,
            number INTEGER,
            player TEXT NOT NULL,
            name TEXT NOT NULL,
            message TEXT NOT NULL,
            type INTEGER NOT NULL,
            role INTEGER NOT NULL,
            time INTEGER NOT NULL,
            givers TEXT NOT NULL DEFAULT '',
            PRIMARY KEY (team, number)) WITHOUT ROWID;
        """,

        // How the player's matches against the friend ended, when the player last gave the friend a gift, and whether the friend has taken
        // it.
        """
        ALTER TABLE friends ADD COLUMN won INTEGER NOT NULL DEFAULT 0;
        ALTER TABLE friends ADD COLUMN lost INTEGER NOT NULL DEFAULT 0;
        ALTER TABLE friends ADD COLUMN gift INTEGER NOT NULL DEFAULT 0;
        ALTER TABLE friends ADD COLUMN is_gift_taken INTEGER NOT NULL DEFAULT 0;
        """,

        // Each prize that a player hasn't received yet now has a reason. The existing ones get the reason 0.
        """
        UPDATE players SET state = json_set(state, '$.owed', json_object('prizes',
            json_array(json_object('reason', 0, 'reward', state ->> '$.owed.rewards', 'number', 0, 'code', ''))))
            WHERE state ->> '$.owed.rewards' <> '';
        """,

        // A copy of each player's secret, in case the table of the accounts is damaged.
        """
        ALTER TABLE players ADD COLUMN secret TEXT NOT NULL DEFAULT '';
        UPDATE players SET secret = accounts.secret FROM accounts WHERE accounts.id = players.id;
        """,

        // The server's own identity, in a single row. ServerIdentity fills it, because rescued data must keep the old one.
        """
        CREATE TABLE server (number INTEGER PRIMARY KEY, id TEXT NOT NULL);
        """,

        // The run of a challenge now says whether one of its matches is open. All players are due, because earlier servers forgot prizes of
        // events that had ended.
        """
        UPDATE players SET state = json_set(state, '$.profile.challenges', (
            SELECT json_group_array(json(iif(value ->> '$.unique_id' = players.state ->> '$.challenge_match',
                json_set(value, '$.match_begun', players.state -> '$.challenge_begun'), value)))
                FROM json_each(players.state, '$.profile.challenges')))
            WHERE state ->> '$.challenge_match' <> '';
        UPDATE players SET state = json_set(state, '$.due', 0);
        """,

        // Whether an account was deleted. The column "forgotten" can't tell, because it is also set for players with many old responses.
        """
        ALTER TABLE accounts ADD COLUMN is_deleted INTEGER NOT NULL DEFAULT 0;
        UPDATE accounts SET is_deleted = 1 WHERE forgotten > 0 AND id NOT IN (SELECT id FROM players);
        """,

        // When the data were last changed, in seconds since 1970. ServerClock saves it.
        """
        ALTER TABLE server ADD COLUMN changed INTEGER NOT NULL DEFAULT 0;
        """,

        // Earlier servers accepted mail that no game shows. Now all mail is invitations to teams. Each has the time when the player
        // declined it, or 0.
        """
        DELETE FROM mail WHERE message_type <> 1;
        ALTER TABLE mail ADD COLUMN declined INTEGER NOT NULL DEFAULT 0;
        """,

        // Earlier servers kept the invitations of teams that no longer existed. An invitation ends in ":" and the team's key.
        """
        DELETE FROM mail WHERE substr(message, -33, 1) = ':'
            AND substr(message, -32) NOT IN (SELECT key FROM gatherings WHERE kind = 'team');
        """,
    ];

    /// <param name="last">The version at which to stop, or null for the newest.</param>
    /// <exception cref="InvalidDataException">A newer server wrote the data.</exception>
    public static void Update(DataFile file, int? last = null)
    {
        var number = file.Read("PRAGMA user_version", static row => row.GetInt32(0))[0];
        var end = last ?? Steps.Length;
        if (Math.Max(number, end) is var newest && newest > Steps.Length)
            throw new InvalidDataException(
                $"The data were written by a newer server: they have version {newest}, and this server supports only {Steps.Length}.");
        while (number < end)
        {
            file.Execute("BEGIN IMMEDIATE");
            file.Execute(Steps[number]);
            file.Execute($"PRAGMA user_version = {++number}");
            file.Execute("COMMIT");
        }
    }
}
