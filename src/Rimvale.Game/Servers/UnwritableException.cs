namespace Rimvale.Game;

/// <summary>The game's own server can't keep anything on this machine.</summary>
/// <param name="alert">The text that tells the player why.</param>
public sealed class UnwritableException(string alert, Exception error) : IOException(error.Message, error)
{
    // What Linux, macOS and Windows call a full disk.
    const int NoSpace = 28;
    const int NoSpaceOnWindows = unchecked((int)0x80070070);

    public string Alert => alert;

    /// <summary>The text that tells the player why a file can't be written; nothing when that isn't the disk's fault.</summary>
    public static string? FindAlert(Exception? error) => error switch
    {
        UnauthorizedAccessException or IOException { HResult: PlayerFolder.ReadOnlyDisk } => RVConstants.Alert_MayNotSave,
        IOException { HResult: NoSpace or NoSpaceOnWindows } => RVConstants.Alert_UnableToSave,
        _ => null,
    };
}
