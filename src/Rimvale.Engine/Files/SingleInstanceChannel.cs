using System.IO.Pipes;
using System.Net.Sockets;
using System.Runtime.InteropServices;
using System.Security.Cryptography;
using System.Text;

namespace Rimvale.Engine;

/// <summary>
/// Where an open game hears that the player starts it once more with the same folder. The second start says what it was given, hears that it arrived, and
/// ends. Only the same user of the machine gets in. A game that was killed leaves nothing that locks the door.
/// </summary>
public sealed partial class SingleInstanceChannel : IDisposable
{
    const int LongestWord = 1 << 14;

    /// <summary>No system takes a longer name for a place where programs meet.</summary>
    const int LongestPath = 100;

    /// <summary>Who knocks has this long to speak, and who is at home to answer.</summary>
    static readonly TimeSpan Patience = TimeSpan.FromSeconds(2);

    /// <summary>So long it takes at most to find out whether there is a door.</summary>
    static readonly TimeSpan Search = TimeSpan.FromSeconds(0.5);

    readonly CancellationTokenSource _end = new();
    readonly Task _hearing;

    /// <param name="folder">The player's, which the game has claimed.</param>
    /// <param name="heard">Called on any thread. It answers whether the game still has time for what it hears.</param>
    public SingleInstanceChannel(string folder, Func<string, bool> heard) => _hearing = Task.Run(() => Hear(GetName(folder), heard));

    /// <summary>Tells the game that has the folder something.</summary>
    /// <returns>Whether it heard. One that is about to end doesn't.</returns>
    public static bool TrySend(string folder, string word)
    {
        // A program may only come to the front if the one that is there lets it.
        if (OperatingSystem.IsWindows()) _ = AllowSetForegroundWindow(-1);
        using var pipe = new NamedPipeClientStream(".", GetName(folder), PipeDirection.InOut,
            PipeOptions.CurrentUserOnly | PipeOptions.Asynchronous);
        using var limit = new CancellationTokenSource(Patience);
        try
        {
            return Task.Run(async () =>
            {
                await pipe.ConnectAsync(Search, limit.Token);
                await pipe.WriteAsync(Encoding.UTF8.GetBytes($"{word.ReplaceLineEndings(" ")}\n"), limit.Token);
                return await pipe.ReadAsync(new byte[1], limit.Token) == 1;
            }).GetAwaiter().GetResult();
        }
        catch (Exception error)
            when (error is IOException or SocketException or TimeoutException or OperationCanceledException or UnauthorizedAccessException)
        {
            return false;
        }
    }

    public void Dispose()
    {
        _end.Cancel();
        _hearing.Wait();
        _end.Dispose();
    }

    /// <summary>The folder itself, where that can be: it is the same one whichever way leads there.</summary>
    static string GetName(string folder)
    {
        var path = Path.Combine(Path.GetFullPath(folder), "door");
        if (!OperatingSystem.IsWindows() && Encoding.UTF8.GetByteCount(path) <= LongestPath) return path;
        return $"Rimvale-{Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(path.ToUpperInvariant())))[..32]}";
    }

    async Task Hear(string name, Func<string, bool> heard)
    {
        try
        {
            using var pipe = new NamedPipeServerStream(
                name, PipeDirection.InOut, 1, PipeTransmissionMode.Byte, PipeOptions.CurrentUserOnly | PipeOptions.Asynchronous);
            while (true)
            {
                try
                {
                    await pipe.WaitForConnectionAsync(_end.Token);
                }
                catch (UnauthorizedAccessException)
                {
                    // Another user of the machine. Who comes next may be the player.
                    continue;
                }
                await Answer(pipe, heard);
                pipe.Disconnect();
            }
        }
        catch (OperationCanceledException)
        {
            // The game ends.
        }
        catch (Exception error)
            when (error is IOException or SocketException or UnauthorizedAccessException or PlatformNotSupportedException)
        {
            // Not every disk takes a door.
            Log.Warning($"Another start of the game won't find this one: {error.Message}");
        }
    }

    async Task Answer(NamedPipeServerStream pipe, Func<string, bool> heard)
    {
        using var limit = CancellationTokenSource.CreateLinkedTokenSource(_end.Token);
        limit.CancelAfter(Patience);
        try
        {
            var word = new byte[LongestWord];
            var length = 0;
            do
            {
                var read = await pipe.ReadAsync(word.AsMemory(length), limit.Token);
                if (read == 0) return;
                length += read;
            }
            // What is longer is rubbish, of which the player shall hear.
            while (word[length - 1] != '\n' && length < LongestWord);
            if (!heard(Encoding.UTF8.GetString(word, 0, length - 1))) return;
            await pipe.WriteAsync(new byte[1], limit.Token);
            // Windows takes back what isn't read when the line is cut, so who knocked goes first.
            _ = await pipe.ReadAsync(word, limit.Token);
        }
        catch (Exception error) when (error is IOException || (error is OperationCanceledException && !_end.IsCancellationRequested))
        {
            // Who knocked has gone, or says nothing.
        }
    }

    [LibraryImport("user32")]
    private static partial int AllowSetForegroundWindow(int process);
}
