using System.Net;

namespace Rimvale.Game;

/// <summary>
/// Tells whether the machine is online. Every request keeps the answer fresh, so that asking costs nothing; only when the last one found
/// no server, or the player was away, a small document is fetched, beside the frame loop.
/// </summary>
public sealed class InternetValidator(MainGameHandler game) : Component
{
    const int TextRead = 80;

    static readonly TimeSpan ShortAbsence = TimeSpan.FromSeconds(3);

    Task<bool>? _look;
    volatile bool _wasAvailable = true;
    int _contacts;

    /// <summary>Whether there was a connection when somebody last needed one.</summary>
    public bool IsInternetAvailable
    {
        get => _wasAvailable;
        set
        {
            _wasAvailable = value;
            if (value) Interlocked.Increment(ref _contacts);
        }
    }

    /// <summary>How often a request has reached the server. When it grows, a lost connection can probably be made again.</summary>
    public int Contacts => Volatile.Read(ref _contacts);

    /// <summary>Whether there is a connection. It takes a while only when the last request found none: then this looks anew.</summary>
    public Task<bool> FindConnection() => IsInternetAvailable ? Task.FromResult(true) : ForceCheckInternetReachability();

    /// <summary>Looks now, whatever was so before. Those who ask meanwhile get the same answer.</summary>
    public Task<bool> ForceCheckInternetReachability() => _look is { IsCompleted: false } ? _look : _look = Look();

    protected override void OnResumed(TimeSpan away)
    {
        if (away >= ShortAbsence && game.Servers is not null) ForceCheckInternetReachability();
    }

    async Task<bool> Look()
    {
        var text = await GetHtmlFromUri(TimeSpan.FromSeconds(5));
        return IsInternetAvailable = text.Contains('1') || text.Contains("schema.org/WebPage", StringComparison.Ordinal);
    }

    Task<string> GetHtmlFromUri(TimeSpan patience)
    {
        var url = game.Servers.PingUrl;
        return Task.Run(async () =>
        {
            try
            {
                using var timeout = new CancellationTokenSource(patience);
                using var response = await RVWebRequestHandler.Client.GetAsync(url,
                    HttpCompletionOption.ResponseHeadersRead, timeout.Token);
                if (response.StatusCode is < HttpStatusCode.OK or >= (HttpStatusCode)299) return "";
                // A body that stalls must not keep anybody waiting either.
                using var stop = timeout.Token.Register(response.Dispose);
                using var reader = new StreamReader(await response.Content.ReadAsStreamAsync(timeout.Token));
                var text = new char[TextRead];
                return new(text, 0, await reader.ReadBlockAsync(text, timeout.Token));
            }
            catch (Exception error)
                when (error is HttpRequestException or IOException or OperationCanceledException or ObjectDisposedException)
            {
                return "";
            }
        });
    }
}
