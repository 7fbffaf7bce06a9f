using System.Collections.Concurrent;
using System.Text;

namespace Rimvale.Engine;

/// <summary>
/// A log with a maximum size, in two files. When the newer file is full, it replaces the older one, whose lines are lost, and a new file is
/// begun. <see cref="Write"/> doesn't wait for the disk. If a line can't be written, it is lost and the game goes on.
/// </summary>
public sealed class Journal : IDisposable
{
    /// <summary>The suffix of the older file's name.</summary>
    public const string Older = ".older";

    /// <summary>
    /// The maximum length of a line, in characters. With <see cref="MaxWaiting"/>, it limits the memory that waiting lines use.
    /// </summary>
    const int LongestLine = 16_000;
    const int MaxWaiting = 500;

    /// <summary>
    /// Nothing is logged while the disk has less free space than this, in bytes. Saving the player's game is more important.
    /// </summary>
    const long BytesLeftToOthers = 32 << 20;

    static readonly TimeSpan LongestGoodbye = TimeSpan.FromSeconds(5);

    readonly BlockingCollection<string> _waiting = new(MaxWaiting);
    readonly string _path;
    readonly long _maxBytes;
    readonly Task _writing;
    volatile bool _isLosing;

    /// <param name="folder">The folder of the file.</param>
    /// <param name="name">The file's name in the folder.</param>
    /// <param name="maxBytes">The maximum size of both files together.</param>
    public Journal(PlayerFolder folder, string name, long maxBytes)
    {
        (_path, _maxBytes) = (folder.PathOf(name), maxBytes);
        _writing = Task.Factory.StartNew(WriteWaiting, TaskCreationOptions.LongRunning);
    }

    public void Write(string line)
    {
        if (line.Length > LongestLine) Lose("a line is too long");
        else if (!_waiting.TryAdd(line)) Lose("the disk is too slow");
    }

    /// <summary>Writes the remaining lines, unless that takes too long.</summary>
    public void Dispose()
    {
        _waiting.CompleteAdding();
        _writing.Wait(LongestGoodbye);
    }

    void WriteWaiting()
    {
        foreach (var line in _waiting.GetConsumingEnumerable())
        {
            try
            {
                Append(Encoding.UTF8.GetBytes(line + '\n'));
                _isLosing = false;
            }
            catch (Exception error) when (error is IOException or UnauthorizedAccessException or ArgumentException)
            {
                Lose(error.Message);
            }
        }
    }

    void Append(byte[] line)
    {
        var folder = Directory.CreateDirectory(Path.GetDirectoryName(_path)!);
        if (new DriveInfo(folder.FullName).AvailableFreeSpace < BytesLeftToOthers) throw new IOException("the disk is full");
        if (File.Exists(_path) && new FileInfo(_path).Length + line.Length > _maxBytes / 2)
            RetryingFile.Move(_path, _path + Older, overwrite: true);
        using var file = PlayerFolder.Open(_path, FileMode.OpenOrCreate);
        var end = file.Seek(0, SeekOrigin.End);
        try
        {
            file.Write(line);
            file.Flush();
        }
        catch (IOException)
        {
            // Remove the incomplete line, or the next one would be appended to it.
            file.SetLength(end);
            throw;
        }
    }

    /// <summary>Logs that lines are being lost. Does nothing if this was logged already and no line has been written since.</summary>
    void Lose(string reason)
    {
        if (_isLosing) return;
        _isLosing = true;
        Log.Warning($"Lines of \"{Path.GetFileName(_path)}\" are being lost: {reason}");
    }
}
