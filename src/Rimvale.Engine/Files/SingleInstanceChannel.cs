using System.IO.Pipes;
using System.Net.Sockets;
using System.Runtime.InteropServices;
using System.Security.Cryptography;
using System.Text;

namespace Rimvale.Engine;

/// <summary>
/// The connection between a running game and a second start with the same folder. The second start sends a message, and ends if the running
/// game accepts it. Only processes of the same user can connect. A game that was killed leaves nothing behind that blocks the next one.
/// </summary>
public sealed partial class SingleInstanceChannel : IDisposable
{
    const int LongestWord = 1 << 14;

    /// <summary>The maximum length of the path of the socket behind the pipe, in bytes. Linux and macOS allow hardly more.</summary>
    const int LongestPath = 100;

    /// <summary>The timeout for a message and its answer, for the sender and for the receiver.</summary>
    static readonly TimeSpan Patience = TimeSpan.FromSeconds(2);

    /// <summary>The timeout for connecting to a running game.</summary>
    static readonly TimeSpan Search = TimeSpan.FromSeconds(0.5);

    readonly CancellationTokenSource _end = new();
    readonly Task _hearing;

    /// <param name="folder">The player's folder, which this game has locked.</param>
    /// <param name="heard">Called with each message, on any thread. Returns false if the game is about to end and can't handle it.</param>
    public SingleInstanceChannel(string folder, Func<string, bool> heard) => _hearing = Task.Run(() => Hear(GetName(folder), heard));

    /// <summary>Sends a message to the game that has locked the folder.</summary>
    /// <returns>Whether the game has accepted it. A game that is about to end doesn't.</returns>
    public static bool TrySend(string folder, string word)
    {
        // The running game can only bring its window to the front if this process allows it.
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

    /// <summary>
    /// Returns the name of the pipe. On Linux and macOS, it is the path of a socket file in the folder, unless that path is too long. Two
    /// games then find the same file even if they reach the folder by different paths.
    /// </summary>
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
                    // A process of another user has tried to connect. The next one may be the player's.
                    continue;
                }
                await Answer(pipe, heard);
                pipe.Disconnect();
            }
        }
        catch (OperationCanceledException)
        {
            // Dispose was called: stop listening.
        }
        catch (Exception error)
            when (error is IOException or SocketException or UnauthorizedAccessException or PlatformNotSupportedException)
        {
            // Some file systems don't support the socket behind the pipe. The game runs all the same.
            Log.Warning($"A second start of the game can't reach this one: {error.Message}");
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
            // No valid link is longer. Pass on the beginning of a longer one all the same: the game then tells the player that the link is
            // broken.
            while (word[length - 1] != '\n' && length < LongestWord);
            if (!heard(Encoding.UTF8.GetString(word, 0, length - 1))) return;
            await pipe.WriteAsync(new byte[1], limit.Token);
            // Wait for the sender to disconnect first. On Windows, disconnecting here would discard the answer if it hasn't been read yet.
            _ = await pipe.ReadAsync(word, limit.Token);
        }
        catch (Exception error) when (error is IOException || (error is OperationCanceledException && !_end.IsCancellationRequested))
        {
            // The sender has disconnected, or was too slow.
        }
    }

    [LibraryImport("user32")]
    private static partial int AllowSetForegroundWindow(int process);
}
