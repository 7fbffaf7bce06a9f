namespace Rimvale.Engine;

/// <summary>Leaves a file behind when the program dies of an error: what the error was, and the last of the log.</summary>
public static class CrashReport
{
    const int LinesKept = 200;

    static readonly Queue<string> Lines = [];

    public static void WriteTo(PlayerFolder folder, string name = "crash.txt")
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
            lock (Lines) folder.Write(name, $"{DateTime.UtcNow:u}\n{crash.ExceptionObject}\n\n{string.Join('\n', Lines)}\n");
        };
    }
}
