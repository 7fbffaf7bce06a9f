using System.Net;
using System.Threading.RateLimiting;
using Microsoft.AspNetCore.Connections;

namespace Rimvale.Server;

/// <summary>
/// How much one may ask for. Whoever goes on faster waits for their turn, and only when too many of their requests wait the next is refused.
/// So a game that sends one request after the other is slowed down at most.
/// </summary>
sealed class Limits(int newAccounts) : IDisposable
{
    /// <summary>Reading takes time too: so many bytes more count as another request. Few requests of the game have as many.</summary>
    const int Share = 4096;

    /// <summary>The machine has only so many for all.</summary>
    const int MostConnections = 1000;

    readonly PartitionedRateLimiter<string> _connections = CreatePlaces();

    // The lines to the rooms and the chat.
    readonly PartitionedRateLimiter<string> _roomConnections = CreatePlaces();

    readonly PartitionedRateLimiter<string> _players = Create(burst: 100, perSecond: 30, waiting: 100);
    readonly PartitionedRateLimiter<string> _anonymous = Create(burst: 1000, perSecond: 500, waiting: 1000);
    readonly PartitionedRateLimiter<string> _newAccounts = CreateSlow(newAccounts, secondsEach: 60);

    // Calls over a line to the rooms or the chat, where nobody waits: what goes between two who play, such as how their balls move, and all the rest.
    readonly PartitionedRateLimiter<string> _moves = Create(burst: 2000, perSecond: 600, waiting: 0);
    readonly PartitionedRateLimiter<string> _calls = Create(burst: 100, perSecond: 30, waiting: 0);

    // Passwords, for one account and for all that somebody tries.
    readonly PartitionedRateLimiter<string> _guesses = CreateSlow(burst: 10, secondsEach: 30);
    readonly PartitionedRateLimiter<string> _guessers = CreateSlow(burst: 50, secondsEach: 5);

    /// <summary>Serves a connection, unless there are too many from where it comes. Then it ends at once.</summary>
    public async Task ServeIfAllowed(ConnectionContext connection, ConnectionDelegate serve)
    {
        using var lease = _connections.AttemptAcquire(GetNetwork((connection.RemoteEndPoint as IPEndPoint)?.Address));
        if (lease.IsAcquired) await serve(connection);
    }

    /// <exception cref="RequestException">The sender must ask again later.</exception>
    public Task Enter(Caller caller, HttpContext context, int bytes) => caller.Id is { } id
        ? Enter(_players, id, 1 + (bytes / Share), context)
        : Enter(_anonymous, GetNetwork(context.Connection.RemoteIpAddress), 1 + (bytes / Share), context);

    /// <summary>Counts a login without a proof, which may add an account. Few are allowed: accounts can spoil others' matches.</summary>
    /// <exception cref="RequestException">There were too many from the same network.</exception>
    public Task EnterNew(HttpContext context) => Enter(_newAccounts, GetNetwork(context.Connection.RemoteIpAddress), 1, context);

    /// <summary>Takes a place for a line to the rooms or the chat, unless there are too many from where it comes.</summary>
    public IDisposable? AcquireConnectionLease(IPAddress address) =>
        _roomConnections.AttemptAcquire(GetNetwork(address)) is { IsAcquired: true } place ? place : null;

    /// <summary>Whether a player may say something more over their lines to the rooms and the chat.</summary>
    public bool TryAcquire(string account, RoomMessageType call, int bytes)
    {
        using var lease = (call is RoomMessageType.Message or RoomMessageType.BallState or RoomMessageType.Fragment ? _moves : _calls)
            .AttemptAcquire(account, 1 + (bytes / Share));
        return lease.IsAcquired;
    }

    /// <summary>Whether somebody may try one more password. Who guesses soon has to wait long for each, without keeping others from the account.</summary>
    public bool TryAcquirePasswordAttempt(HttpContext context, string account)
    {
        var network = GetNetwork(context.Connection.RemoteIpAddress);
        using var guesser = _guessers.AttemptAcquire(network);
        if (!guesser.IsAcquired) return false;
        using var guess = _guesses.AttemptAcquire($"{network} {account}");
        return guess.IsAcquired;
    }

    public void Dispose()
    {
        _roomConnections.Dispose();
        _moves.Dispose();
        _calls.Dispose();
        _guesses.Dispose();
        _guessers.Dispose();
        _connections.Dispose();
        _players.Dispose();
        _anonymous.Dispose();
        _newAccounts.Dispose();
    }

    static async Task Enter(PartitionedRateLimiter<string> limiter, string key, int count, HttpContext context)
    {
        using var lease = await limiter.AcquireAsync(key, count, context.RequestAborted);
        if (!lease.IsAcquired)
            throw new RequestException("These are too many requests at once. Try again later.", StatusCodes.Status429TooManyRequests);
    }

    /// <summary>Who has one address of the newer kind has all that begin alike.</summary>
    static string GetNetwork(IPAddress? address)
    {
        address ??= IPAddress.Loopback;
        var bytes = (address.IsIPv4MappedToIPv6 ? address.MapToIPv4() : address).GetAddressBytes();
        return Convert.ToHexString(bytes.AsSpan(0, Math.Min(bytes.Length, 8)));
    }

    static PartitionedRateLimiter<string> CreatePlaces() => PartitionedRateLimiter.Create<string, string>(static network =>
        RateLimitPartition.GetConcurrencyLimiter(network, static _ => new() { PermitLimit = MostConnections }));

    static PartitionedRateLimiter<string> CreateSlow(int burst, int secondsEach) => PartitionedRateLimiter.Create<string, string>(key =>
        RateLimitPartition.GetTokenBucketLimiter(key, _ => new()
        {
            TokenLimit = burst, TokensPerPeriod = 1, ReplenishmentPeriod = TimeSpan.FromSeconds(secondsEach),
        }));

    static PartitionedRateLimiter<string> Create(int burst, int perSecond, int waiting) =>
        PartitionedRateLimiter.Create<string, string>(key =>
            RateLimitPartition.GetTokenBucketLimiter(key, _ => new()
            {
                TokenLimit = burst,
                TokensPerPeriod = Math.Max(1, perSecond / 10),
                ReplenishmentPeriod = perSecond < 10 ? TimeSpan.FromSeconds(1.0 / perSecond) : TimeSpan.FromSeconds(0.1),
                QueueLimit = waiting,
            }));
}
