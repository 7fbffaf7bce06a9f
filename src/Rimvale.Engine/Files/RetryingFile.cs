using System.Diagnostics;

namespace Rimvale;

/// <summary>
/// File operations that are retried for a second while another program has the file open. On Windows they would fail otherwise, because
/// virus scanners open each new file for a moment. The engine and the server both compile this file.
/// </summary>
static class RetryingFile
{
    // Windows' errors for a file that is in use, for a folder with such a file, and for an unfinished replacement.
    const int SharingViolation = 32;
    const int LockViolation = 33;
    const int FolderNotEmpty = 145;
    const int UnableToRemoveReplaced = 1175;
    const int UnableToMoveReplacement2 = 1177;

    /// <summary>The error code of Linux and macOS for a file that is in use. Network drives report it.</summary>
    const int Busy = 16;

    static readonly TimeSpan Timeout = TimeSpan.FromSeconds(1);
    static readonly TimeSpan Pause = TimeSpan.FromMilliseconds(10);

    public static void Move(string path, string newPath, bool overwrite = false) => Retry(() => File.Move(path, newPath, overwrite));

    /// <summary>Moves a file. If there is one at the new path, that becomes the backup.</summary>
    public static void Replace(string path, string newPath, string backup) => Retry(() =>
    {
        // Check in each attempt: a failed replacement can already have moved the old file to the backup.
        if (File.Exists(newPath)) File.Replace(path, newPath, backup);
        else File.Move(path, newPath);
    });

    public static void Delete(string path) => Retry(() => File.Delete(path));

    public static void DeleteFolder(string path) => Retry(() => Directory.Delete(path, recursive: true));

    /// <summary>Repeats an action while it fails because a file is in use, for a second at most. Other errors are thrown at once.</summary>
    internal static void Retry(Action action)
    {
        for (var start = Stopwatch.GetTimestamp();;)
        {
            try
            {
                action();
                return;
            }
            catch (Exception error) when (IsInUse(error) && Stopwatch.GetElapsedTime(start) < Timeout)
            {
                Thread.Sleep(Pause);
            }
        }
    }

    static bool IsInUse(Exception error)
    {
        if (!OperatingSystem.IsWindows()) return error is IOException { HResult: Busy };
        // Windows also denies access to a deleted file while another program still has it open.
        return error is UnauthorizedAccessException
            || error is IOException && (error.HResult & 0xFFFF) is SharingViolation or LockViolation or FolderNotEmpty
                or (>= UnableToRemoveReplaced and <= UnableToMoveReplacement2);
    }
}
