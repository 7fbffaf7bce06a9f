namespace Rimvale.Server;

/// <summary>
/// The marks of the signed requests that were done, so that nobody sends one again. Their age says nothing: the clock of a game in the
/// background stands still.
/// </summary>
static class Nonces
{
    static readonly TimeSpan Memory = TimeSpan.FromDays(90);

    public static void Prepare(DataFile file) =>
        file.Execute("DELETE FROM nonces WHERE seen < $0", (DateTimeOffset.UtcNow - Memory).ToUnixTimeSeconds());

    /// <summary>Notes a nonce, a GUID with the seconds behind it; answers false when it was there before.</summary>
    public static bool Use(DataFile file, string nonce)
    {
        const int GuidLength = 36;
        if (nonce.Length <= GuidLength) throw new RequestException("The nonce must be a GUID and a time.");
        // With the time in front, marks of the same time lie together, and a group of requests writes few pages.
        return file.Execute(
            "INSERT OR IGNORE INTO nonces VALUES ($0, $1, $2)", nonce[GuidLength..], nonce[..GuidLength], DateTimeOffset.UtcNow.ToUnixTimeSeconds()) > 0;
    }
}
