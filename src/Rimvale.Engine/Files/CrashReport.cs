namespace Rimvale.Engine;

/// <summary>
/// The report of an unhandled exception: a file with the error and the last lines of the log. The program can show the player a message
/// too.
/// </summary>
public static class CrashReport
{
    const int LinesKept = 200;
    const string FileName = "crash.txt";

    static readonly Queue<string> Lines = [];
    static readonly Lock Crash = new();
    static bool _hasCrashed;

    /// <summary>The folder for the report. While it is null, no report is written.</summary>
    public static PlayerFolder? Folder { get; set; }

    /// <param name="crashed">
    /// Called on the thread that failed, with the error and the path of the file. The path is null if no file was written.
    /// </param>
    public static void Prepare(Action<Exception, string?> crashed)
    {
        Log.Written += (level, text) =>
        {
            lock (Lines)
            {
                if (Lines.Count == LinesKept) Lines.Dequeue();
                Lines.Enqueue($"{DateTime.UtcNow:HH:mm:ss.fff} {level}: {text}");
            }
        };
        AppDomain.CurrentDomain.UnhandledException += (_, crash) =>
        {
            // The program ends as soon as one crashed thread returns from here. If other threads crash too, they wait until the player has
            // read the message about the first.
            lock (Crash)
            {
                if (_hasCrashed) return;
                _hasCrashed = true;
                var error = (Exception)crash.ExceptionObject;
                crashed(error, Write(error));
            }
        };
    }

    static string? Write(Exception error)
    {
        try
        {
            lock (Lines) Folder?.Write(FileName, $"{DateTime.UtcNow:u}\n{error}\n\n{string.Join('\n', Lines)}\n");
            return Folder?.PathOf(FileName);
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            return null;
        }
    }
}
