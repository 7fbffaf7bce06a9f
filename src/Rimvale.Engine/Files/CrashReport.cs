namespace Rimvale.Engine;

/// <summary>Writes the error and the end of the log to a file when an error ends the program, and lets the program tell the player.</summary>
public static class CrashReport
{
    const int LinesKept = 200;
    const string FileName = "crash.txt";

    static readonly Queue<string> Lines = [];
    static readonly Lock Crash = new();
    static bool _hasCrashed;

    /// <summary>Where the file is written. Until the program has its folder, there is none.</summary>
    public static PlayerFolder? Folder { get; set; }

    /// <param name="crashed">
    /// Called on the thread that failed, with the error and the path of the file. The path is null if it couldn't be written.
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
            // The program ends as soon as one crashed thread returns from here, so others wait until the player has read the first message.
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
