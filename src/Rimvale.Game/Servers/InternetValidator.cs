using System.Net;

namespace Rimvale.Game;

/// <summary>
/// Tells whether the machine is online. Every request keeps the answer fresh, so that asking costs nothing; only when the last one found
/// no server, or the player was away, a small document is fetched, and the game waits for it.
/// </summary>
public sealed class InternetValidator(ServerSettings servers) : Component
{
    const int TextRead = 80;

    static readonly TimeSpan ShortAbsence = TimeSpan.FromSeconds(3);

    /// <summary>Whether there was a connection when somebody last needed one.</summary>
    public bool WasInternetAvailable { get; private set; } = true;

    public bool IsInternetAvailable
    {
        get => WasInternetAvailable || ForceCheckInternetReachability();
        set => WasInternetAvailable = value;
    }

    /// <summary>Looks now, whatever was so before.</summary>
    public bool ForceCheckInternetReachability()
    {
        var text = GetHtmlFromUri(TimeSpan.FromSeconds(5));
        return WasInternetAvailable = text.Contains('1') || text.Contains("schema.org/WebPage", StringComparison.Ordinal);
    }

    /// <summary>As live matches look: with more patience, and only the game's own server counts.</summary>
    public bool CheckForInternetAvailability() => GetHtmlFromUri(TimeSpan.FromSeconds(10)).Contains('1');

    protected override void OnResumed(TimeSpan away)
    {
        if (away >= ShortAbsence) ForceCheckInternetReachability();
    }

    string GetHtmlFromUri(TimeSpan patience)
    {
        try
        {
            using var timeout = new CancellationTokenSource(patience);
            using var request = new HttpRequestMessage(HttpMethod.Get, servers.PingUrl);
            using var response = RVWebRequestHandler.Client.Send(request, HttpCompletionOption.ResponseHeadersRead, timeout.Token);
            if (response.StatusCode is < HttpStatusCode.OK or >= (HttpStatusCode)299) return "";
            // A body that stalls must not hold the game up either.
            using var stop = timeout.Token.Register(response.Dispose);
            using var reader = new StreamReader(response.Content.ReadAsStream(timeout.Token));
            var text = new char[TextRead];
            return new(text, 0, reader.ReadBlock(text));
        }
        catch (Exception error) when (error is HttpRequestException or IOException or OperationCanceledException or ObjectDisposedException)
        {
            return "";
        }
    }
}
