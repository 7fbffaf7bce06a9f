using System.Diagnostics;

namespace Rimvale.Server;

/// <summary>
/// A second copy of the data, for the day when they are damaged or gone. It is made while others read and write, and takes the place of the last one only
/// when it is sound.
/// </summary>
sealed class SpareCopy(string data)
{
    /// <summary>So much longer than a copy takes, the disk is left to the others.</summary>
    const int Rest = 50;

    static readonly TimeSpan Pause = TimeSpan.FromMinutes(1);

    /// <summary>Who ends a server doesn't wait longer for a copy.</summary>
    static readonly TimeSpan Patience = TimeSpan.FromSeconds(1);

    readonly Stopwatch _sinceLast = new();
    TimeSpan _effort;

    /// <summary>What SQLite counted when the last copy was made. It counts what other connections have changed.</summary>
    long? _version;

    public static string PathOf(string data) => $"{data}.copy";

    /// <summary>Makes a copy when something has changed and the last one was made a while ago, or when it will be the last.</summary>
    /// <exception cref="InvalidDataException">The data are damaged. The last copy stays.</exception>
    public void Renew(DataFile file, bool isLast = false)
    {
        var isDue = isLast
            ? _effort < Patience
            : !_sinceLast.IsRunning || _sinceLast.Elapsed > Pause && _sinceLast.Elapsed > _effort * Rest;
        if (!isDue || file.Read("PRAGMA data_version", static row => row.GetInt64(0))[0] is var version && version == _version) return;
        var start = Stopwatch.GetTimestamp();
        try
        {
            Make(file);
            _version = version;
        }
        finally
        {
            _effort = Stopwatch.GetElapsedTime(start);
            _sinceLast.Restart();
        }
    }

    void Make(DataFile file)
    {
        var unfinished = $"{PathOf(data)}.new";
        DataFile.Delete(unfinished);
        try
        {
            DataFile.Create(unfinished);
            file.CopyTo(unfinished);
            if (Rescue.FindFault(unfinished) is { } fault)
                throw new InvalidDataException($"{data} is damaged. The next start will mend it. {fault}");
            using (var copy = new DataFile(unfinished)) copy.Seal();
            RetryingFile.Move(unfinished, PathOf(data), overwrite: true);
        }
        finally
        {
            // Others need the room on the disk.
            DataFile.Delete(unfinished);
        }
    }
}
