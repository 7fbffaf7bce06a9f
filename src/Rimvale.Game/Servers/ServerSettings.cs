namespace Rimvale.Game;

/// <summary>Where the game's servers are, and the key that signs what the game asks of them. Whoever starts the game knows.</summary>
/// <param name="RestHost">The address of the server of users and configuration, such as "http://127.0.0.1:5000".</param>
/// <param name="GameStateUrl">The address of the server that keeps the players' state; it ends in "/graphql".</param>
/// <param name="SecretKey">The text that both sides sign with.</param>
public sealed record ServerSettings(string RestHost, string GameStateUrl, string SecretKey)
{
    /// <summary>Where players meet: by UDP, at the same host and port as the rest.</summary>
    public string RoomsAddress { get; init; } = RestHost;

    /// <summary>The part of the server to play in, for those who try something out. When it is empty, the server says so itself.</summary>
    public string GameCode { get; init; } = "";

    /// <summary>The folders in which players keep their games at other addresses. The same server may have been there before.</summary>
    public IReadOnlyList<string> FoldersOfOtherAddresses { get; init; } = [];

    /// <summary>Whether the player must be told that the data of their own server were damaged or gone.</summary>
    public bool AreDataDamaged { get; init; }

    /// <summary>When the copy of these data was made with which the player goes on; nothing when they could be saved themselves.</summary>
    public DateTimeOffset? CopyTime { get; init; }

    /// <summary>The document that tells whether the machine is online. It comes unencrypted: no certificate stands in its way.</summary>
    public string PingUrl => $"{RestHost.Replace("https://", "http://", StringComparison.Ordinal)}/ping.json";

    /// <summary>Whether the server is on this machine. An account doesn't keep the player's progress any safer then.</summary>
    public bool IsOnThisMachine => new Uri(RestHost).IsLoopback;

    /// <summary>Whether an address is one of these servers'.</summary>
    public bool IsOwnAddress(Uri address) => address.IsAbsoluteUri
        && ((string[])[RestHost, GameStateUrl]).Any(server =>
            Uri.Compare(address, new(server), UriComponents.SchemeAndServer, UriFormat.Unescaped, StringComparison.OrdinalIgnoreCase) == 0);

    /// <summary>The full address of a download. One without a host is on the game's own server, whose address changes with each start.</summary>
    public string Locate(string url) => url.StartsWith('/') ? RestHost + url : url;

    /// <summary>Leaves the key out, so that no log has it.</summary>
    public override string ToString() => RestHost;

    /// <summary>The start of all addresses of the server of users and configuration but the start call's.</summary>
    public string GetUrlPrefix(string gameCode) => RestHost + RestAttribute.GetFolder(gameCode);
}
