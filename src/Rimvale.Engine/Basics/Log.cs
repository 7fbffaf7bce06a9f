namespace Rimvale.Engine;

/// <summary>The debug log, written to the standard error stream. Most errors in game code are only logged, and the game goes on.</summary>
public static class Log
{
    /// <summary>Whether messages are only reported to <see cref="Written"/>. The test projects set this switch.</summary>
    static readonly bool IsQuiet = AppContext.TryGetSwitch("Rimvale.Log.IsQuiet", out var isQuiet) && isQuiet;

    public static event Action<LogLevel, string>? Written;

    public static void Info(string text) => Write(LogLevel.Info, text);

    public static void Warning(string text) => Write(LogLevel.Warning, text);

    public static void Error(string text) => Write(LogLevel.Error, text);

    static void Write(LogLevel level, string text)
    {
        if (!IsQuiet) Console.Error.WriteLine($"{level.ToString().ToLowerInvariant()}: {text}");
        Written?.Invoke(level, text);
    }
}

public enum LogLevel { Info, Warning, Error }
