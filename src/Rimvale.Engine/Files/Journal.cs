using System.Collections.Concurrent;
using System.Text;

namespace Rimvale.Engine;

/// <summary>
/// A file that the game goes on writing lines to. It has a largest size: the oldest lines leave it, for a while to a second file beside it.
/// Nobody waits for the disk. When that can't take a line, the line is lost and play goes on.
/// </summary>
public sealed class Journal : IDisposable
{
    /// <summary>What the second file has in its name.</summary>
    public const string Older = ".older";

    /// <summary>Letters, so that the lines that wait for the disk never fill the memory.</summary>
    const int LongestLine = 16_000;
    const int MostWaiting = 500;

    /// <summary>The last of a disk belongs to the player's own files.</summary>
    const long BytesLeftToOthers = 32 << 20;

    static readonly TimeSpan LongestGoodbye = TimeSpan.FromSeconds(5);

    readonly BlockingCollection<string> _waiting = new(MostWaiting);
    readonly string _path;
    readonly long _mostBytes;
    readonly Task _writing;
    volatile bool _isLosing;

    /// <param name="folder">Where the file is.</param>
    /// <param name="name">Its name there.</param>
    /// <param name="mostBytes">What both files together may take.</param>
    public Journal(PlayerFolder folder, string name, long mostBytes)
    {
        (_path, _mostBytes) = (folder.PathOf(name), mostBytes);
        _writing = Task.Factory.StartNew(WriteWaiting, TaskCreationOptions.LongRunning);
    }

    public void Write(string line)
    {
        if (line.Length > LongestLine) Lose("a line is too long");
        else if (!_waiting.TryAdd(line)) Lose("the disk is too slow");
    }

    /// <summary>Writes what still waits, unless that takes too long.</summary>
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
        if (File.Exists(_path) && new FileInfo(_path).Length + line.Length > _mostBytes / 2)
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
            // Half a line would spoil the next one.
            file.SetLength(end);
            throw;
        }
    }

    /// <summary>Tells once that lines are lost, until one is written again.</summary>
    void Lose(string reason)
    {
        if (_isLosing) return;
        _isLosing = true;
        Log.Warning($"\"{Path.GetFileName(_path)}\" lacks lines from now on: {reason}");
    }
}
