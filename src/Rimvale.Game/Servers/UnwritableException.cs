namespace Rimvale.Game;

/// <summary>An error at the start of the game's own server: it can't use the data on this machine.</summary>
/// <param name="alert">The key of the text that tells the player why.</param>
public sealed class UnwritableException(string alert, Exception error) : IOException(error.Message, error)
{
    // The error codes for a full disk on Linux, macOS and Windows.
    const int NoSpace = 28;
    const int NoSpaceOnWindows = unchecked((int)0x80070070);

    public string Alert => alert;

    /// <summary>Returns the key of the text that tells the player why a file can't be written. Null if the disk isn't the reason.</summary>
    public static string? FindAlert(Exception? error) => error switch
    {
        UnauthorizedAccessException or IOException { HResult: PlayerFolder.ReadOnlyDisk } => RVConstants.Alert_MayNotSave,
        IOException { HResult: NoSpace or NoSpaceOnWindows } => RVConstants.Alert_UnableToSave,
        _ => null,
    };
}
