namespace Rimvale.Game;

/// <summary>The game's own server can't keep anything on this machine.</summary>
/// <param name="alert">The text that tells the player why.</param>
public sealed class UnwritableException(string alert, Exception error) : IOException(error.Message, error)
{
    // What Linux, macOS and Windows call a full disk.
    const int NoSpace = 28;
    const int NoSpaceOnWindows = unchecked((int)0x80070070);

    public string Alert => alert;

    public static bool IsDiskFull(Exception error) => error is IOException { HResult: NoSpace or NoSpaceOnWindows };
}
