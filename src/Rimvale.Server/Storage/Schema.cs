namespace Rimvale.Server;

/// <summary>
/// The tables. Whoever changes them adds a step and leaves the others as they are, so that data of every older server takes the steps that it
/// lacks.
/// </summary>
static class Schema
{
    static readonly string[] Steps =
    [
        // A player is one document. What others are found or ranked by is drawn from it into columns with an index. The first servers made
        // these tables without a number.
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

        // Since then players prove who they are.
        """
        CREATE TABLE accounts (id TEXT PRIMARY KEY, secret TEXT NOT NULL, login TEXT NOT NULL UNIQUE) WITHOUT ROWID;
        """,
    ];

    /// <exception cref="InvalidDataException">A newer server wrote the data.</exception>
    public static void Update(DataFile file)
    {
        var number = file.Read("PRAGMA user_version", static row => row.GetInt32(0))[0];
        if (number > Steps.Length) throw new InvalidDataException($"The data was written by a newer server (its form is {number}, not {Steps.Length}).");
        while (number < Steps.Length)
        {
            file.Execute("BEGIN IMMEDIATE");
            file.Execute(Steps[number]);
            file.Execute($"PRAGMA user_version = {++number}");
            file.Execute("COMMIT");
        }
    }
}
