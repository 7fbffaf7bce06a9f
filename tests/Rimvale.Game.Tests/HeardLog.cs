namespace Rimvale.Game.Tests;

/// <summary>Records all logged messages until it is disposed, including those of other tests that run at the same time.</summary>
sealed class HeardLog : IDisposable
{
    readonly List<string> _lines = [];

    public HeardLog() => Log.Written += Hear;

    public bool Has(string text)
    {
        lock (_lines) return _lines.Exists(line => line.Contains(text, StringComparison.Ordinal));
    }

    public void Dispose() => Log.Written -= Hear;

    void Hear(LogLevel level, string text)
    {
        lock (_lines) _lines.Add(text);
    }
}
