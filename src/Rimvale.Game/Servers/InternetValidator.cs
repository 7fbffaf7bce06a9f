using System.Net;

namespace Rimvale.Game;

/// <summary>
/// The check whether the machine is online. Each request updates the result, so reading it is free. Sometimes the game also downloads a
/// small document to check: before a change for which the player has to wait, when the player returns and, after a failed request, before
/// the next request or match.
/// </summary>
public sealed class InternetValidator(MainGameHandler game) : Component
{
    const int TextRead = 80;

    static readonly TimeSpan ShortAbsence = TimeSpan.FromSeconds(3);

    /// <summary>
    /// The maximum duration of a check. Players often have to wait for the result, but a slow connection needs some seconds.
    /// </summary>
    static readonly TimeSpan Timeout = TimeSpan.FromSeconds(5);

    Task<bool>? _look;
    volatile bool _wasAvailable = true;
    int _contacts;

    /// <summary>Whether the last request or check found a connection.</summary>
    public bool IsInternetAvailable
    {
        get => _wasAvailable;
        set
        {
            _wasAvailable = value;
            if (value) Interlocked.Increment(ref _contacts);
        }
    }

    /// <summary>
    /// How often a request or check has reached the server. When this number grows, a lost connection can probably be restored.
    /// </summary>
    public int Contacts => Volatile.Read(ref _contacts);

    /// <summary>
    /// Returns whether there is a connection. This takes time only if the last request found none, because it then checks again.
    /// </summary>
    public Task<bool> FindConnection() => IsInternetAvailable ? Task.FromResult(true) : ForceCheckInternetReachability();

    /// <summary>Checks the connection now. Calls during a running check get the same result.</summary>
    public Task<bool> ForceCheckInternetReachability() => _look is { IsCompleted: false } ? _look : _look = Look();

    protected override void OnResumed(TimeSpan away)
    {
        if (away >= ShortAbsence && game.Servers is not null) ForceCheckInternetReachability();
    }

    async Task<bool> Look()
    {
        var text = await GetHtmlFromUri(Timeout);
        if (text is "" && game.Servers.Next is not null)
        {
            await game.Servers.WaitForNext();
            text = await GetHtmlFromUri(Timeout);
        }
        return IsInternetAvailable = text.Contains('1') || text.Contains("schema.org/WebPage", StringComparison.Ordinal);
    }

    Task<string> GetHtmlFromUri(TimeSpan patience)
    {
        var url = game.Servers.Locate("/ping.json");
        return Task.Run(async () =>
        {
            try
            {
                using var timeout = new CancellationTokenSource(patience);
                using var response = await RVWebRequestHandler.Client.GetAsync(url,
                    HttpCompletionOption.ResponseHeadersRead, timeout.Token);
                if (response.StatusCode is < HttpStatusCode.OK or >= (HttpStatusCode)299) return "";
                // A body that stalls must not exceed the timeout either.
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
