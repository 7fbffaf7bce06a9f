namespace Rimvale.Server;

/// <summary>
/// The marks of the signed requests that were done, so that nobody sends one again. Their age says nothing: the clock of a game in the
/// background stands still.
/// </summary>
static class Nonces
{
    static readonly TimeSpan Memory = TimeSpan.FromDays(90);

    public static void Prepare(DataFile file)
    {
        file.Execute("CREATE TABLE IF NOT EXISTS nonces (nonce TEXT PRIMARY KEY, seen INTEGER NOT NULL) WITHOUT ROWID");
        file.Execute("DELETE FROM nonces WHERE seen < $0", (DateTimeOffset.UtcNow - Memory).ToUnixTimeSeconds());
    }

    /// <summary>Notes a nonce; answers false when it was there before.</summary>
    public static bool Use(DataFile file, string nonce) =>
        file.Execute("INSERT OR IGNORE INTO nonces VALUES ($0, $1)", nonce, DateTimeOffset.UtcNow.ToUnixTimeSeconds()) > 0;
}
