namespace Rimvale.Rules;

/// <summary>The days of the store's deals. They are counted from a player's installation and all are equally long, wherever the player is.</summary>
public static class StoreDay
{
    /// <summary>The seconds by which the game's clock may be ahead or behind, with the time that a request takes.</summary>
    public const int Grace = 10;

    const long Length = 86400;

    /// <param name="installed">When the player first came, in seconds.</param>
    /// <param name="now">The server's time in seconds.</param>
    public static int Of(long installed, long now) => (int)Math.Max(0, (now - installed) / Length);

    /// <summary>When a day is over, in seconds of the server's time.</summary>
    public static long GetEnd(long installed, int day) => installed + (day + 1) * Length;
}
