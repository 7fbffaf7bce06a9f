namespace Rimvale.Game;

/// <summary>
/// The addresses of the game's servers, and the key that signs requests to them. The program that starts the game provides them.
/// </summary>
/// <param name="RestHost">The address of the server of users and configuration, such as "http://127.0.0.1:5000".</param>
/// <param name="GameStateUrl">The address of the server that keeps the players' state; it ends in "/graphql".</param>
/// <param name="SecretKey">The key that the game and the server use for signatures.</param>
public sealed record ServerSettings(string RestHost, string GameStateUrl, string SecretKey)
{
    /// <summary>The maximum time for another server to take over.</summary>
    static readonly TimeSpan TakeoverTimeout = TimeSpan.FromSeconds(10);

    /// <summary>
    /// The address of the match rooms and the chat. They use UDP, at the same host and port as the other servers unless set otherwise.
    /// </summary>
    public string RoomsAddress { get; init; } = RestHost;

    /// <summary>Selects one of the games on a server that has several, by its code. If empty, the server chooses.</summary>
    public string GameCode { get; init; } = "";

    /// <summary>
    /// Completes when another server has taken over from this one, with its settings. Both have the same data, so the game can go on. Null
    /// if that can't happen.
    /// </summary>
    public Task<ServerSettings>? Next { get; init; }

    /// <summary>The settings of the server that has the data now.</summary>
    public ServerSettings Latest => Next is { IsCompletedSuccessfully: true } next ? next.Result.Latest : this;

    /// <summary>
    /// If another server can take over from this one, gives it some time. Call this when this server doesn't respond, before trying again.
    /// </summary>
    public Task WaitForNext() => Next is null ? Task.CompletedTask : Task.WhenAny(Next, Task.Delay(TakeoverTimeout));

    /// <summary>
    /// The folders with the saved games for other server addresses. This server may have had one of those addresses before.
    /// </summary>
    public IReadOnlyList<string> FoldersOfOtherAddresses { get; init; } = [];

    /// <summary>Whether the player must be told that the data of the server on this machine were damaged or missing.</summary>
    public bool AreDataDamaged { get; init; }

    /// <summary>If players' data had to be restored from a backup, the time at which the backup was made. Otherwise null.</summary>
    public DateTimeOffset? CopyTime { get; init; }

    /// <summary>Whether the server is on this machine. If so, an account doesn't make the player's progress any safer.</summary>
    public bool IsOnThisMachine => new Uri(RestHost).IsLoopback;

    /// <summary>Returns whether an address belongs to one of these servers.</summary>
    public bool IsOwnAddress(Uri address) => address.IsAbsoluteUri
        && ((string[])[RestHost, GameStateUrl]).Any(server =>
            Uri.Compare(address, new(server), UriComponents.SchemeAndServer, UriFormat.Unescaped, StringComparison.OrdinalIgnoreCase) == 0);

    /// <summary>
    /// Returns the full address of a download. An address without a host is on the game's own server, whose address can change with
    /// each start.
    /// </summary>
    public string Locate(string url) => url.StartsWith('/') ? RestHost + url : url;

    /// <summary>Leaves the key out, so that no log has it.</summary>
    public override string ToString() => RestHost;
}
