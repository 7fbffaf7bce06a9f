namespace Rimvale.Rules;

/// <summary>
/// The days for which the store picks its deals. They are counted from when the player's account was made, and each lasts 24 hours.
/// </summary>
public static class StoreDay
{
    /// <summary>
    /// The tolerance for times, in seconds. The game's clock can be ahead of or behind the server's, and a request takes time.
    /// </summary>
    public const int Grace = 10;

    const long Length = 86400;

    /// <param name="installed">When the player's account was made, in seconds since 1970.</param>
    /// <param name="now">The server's time in seconds.</param>
    public static int Of(long installed, long now) => (int)Math.Max(0, (now - installed) / Length);

    /// <summary>Returns when a day ends, in seconds of the server's time.</summary>
    public static long GetEnd(long installed, int day) => installed + (day + 1) * Length;
}
