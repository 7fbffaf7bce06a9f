using System.Net;
using System.Threading.RateLimiting;
using Microsoft.AspNetCore.Connections;

namespace Rimvale.Server;

/// <summary>
/// The limits for connections and requests. If a player sends too many requests, the server delays them. It refuses them only if too many
/// are waiting already. So a game that sends its requests one after the other is at worst slowed down.
/// </summary>
sealed class Limits(int newAccounts) : IDisposable
{
    /// <summary>
    /// The number of bytes in a request's body that count as one more request, because reading them takes time too. Few of the game's
    /// requests are that long.
    /// </summary>
    const int Share = 4096;

    /// <summary>The maximum number of connections from one network, because the machine can only serve so many in all.</summary>
    const int MaxConnections = 1000;

    // All addresses of an IPv6 network begin with the same 8 bytes. Some providers give a customer 256 networks, which have 7 bytes in
    // common.
    const int NetworkBytes = 8;
    const int CustomerBytes = 7;

    readonly PartitionedRateLimiter<string> _connections = CreatePlaces();

    // Connections to the match rooms and the chat.
    readonly PartitionedRateLimiter<string> _roomConnections = CreatePlaces();

    readonly PartitionedRateLimiter<string> _players = Create(burst: 100, perSecond: 30, waiting: 100);
    readonly PartitionedRateLimiter<string> _anonymous = Create(burst: 1000, perSecond: 500, waiting: 1000);
    readonly PartitionedRateLimiter<string> _newAccounts = CreateSlow(newAccounts, secondsEach: 60);

    // The messages that a player sends to others: in a match, such as the movements of the balls, and in the chat. Also fragments of long
    // messages. They are never delayed: above the limit, the server closes the connection.
    readonly PartitionedRateLimiter<string> _messages = Create(burst: 2000, perSecond: 600, waiting: 0);
    // Requests to the match rooms and the chat. Above the limit, the server closes the connection.
    readonly PartitionedRateLimiter<string> _calls = Create(burst: 100, perSecond: 30, waiting: 0);

    // The chat messages and push messages from one player to another. Above the limit, they are dropped. Games answer some chat messages by
    // themselves, so a friend who sends many must neither disconnect a player nor use up what the player can send to others.
    readonly PartitionedRateLimiter<string> _talks = Create(burst: 50, perSecond: 5, waiting: 0);
    readonly PartitionedRateLimiter<string> _pushes = CreateSlow(burst: 3, secondsEach: 20);

    // Password attempts from one customer's networks, for the same account.
    readonly PartitionedRateLimiter<string> _guesses = CreateSlow(burst: 10, secondsEach: 30);
    // Password attempts from one customer's networks, for all accounts together.
    readonly PartitionedRateLimiter<string> _guessers = CreateSlow(burst: 50, secondsEach: 5);

    /// <summary>Serves a connection, or closes it at once if there are too many from the same network.</summary>
    public async Task ServeIfAllowed(ConnectionContext connection, ConnectionDelegate serve)
    {
        using var lease = _connections.AttemptAcquire(GetNetwork((connection.RemoteEndPoint as IPEndPoint)?.Address));
        if (lease.IsAcquired) await serve(connection);
    }

    /// <exception cref="RequestException">Too many requests are waiting already. The sender can retry later.</exception>
    public Task Enter(Caller caller, HttpContext context, int bytes) => caller.Id is { } id
        ? Enter(_players, id, 1 + (bytes / Share), context)
        : Enter(_anonymous, GetNetwork(context.Connection.RemoteIpAddress), 1 + (bytes / Share), context);

    /// <summary>
    /// Counts a login that may create an account. Only few are allowed, because extra accounts can spoil other players' matches.
    /// </summary>
    /// <exception cref="RequestException">There were too many from the same network.</exception>
    public Task EnterNew(HttpContext context) =>
        Enter(_newAccounts, GetNetwork(context.Connection.RemoteIpAddress, CustomerBytes), 1, context);

    /// <summary>
    /// Reserves a connection to the match rooms or the chat until the result is disposed. Returns null if the network has too many already.
    /// </summary>
    public IDisposable? AcquireConnectionLease(IPAddress address) =>
        _roomConnections.AttemptAcquire(GetNetwork(address)) is { IsAcquired: true } place ? place : null;

    /// <summary>Counts a message to the match rooms or the chat. Returns whether the player is allowed to send it.</summary>
    public bool TryAcquire(string account, RoomMessageType call, int bytes)
    {
        var isForOthers = call is RoomMessageType.Message or RoomMessageType.BallState or RoomMessageType.Fragment or RoomMessageType.Say;
        using var lease = (isForOthers ? _messages : _calls).AttemptAcquire(account, 1 + (bytes / Share));
        return lease.IsAcquired;
    }

    /// <summary>Counts a chat message from one player to another. Returns whether to deliver it.</summary>
    public bool TryAcquireTalk(string sender, string receiver)
    {
        using var lease = _talks.AttemptAcquire($"{sender} {receiver}");
        return lease.IsAcquired;
    }

    /// <summary>Counts a push message from one player to another. Returns whether to deliver it.</summary>
    public bool TryAcquirePush(string sender, string receiver)
    {
        using var lease = _pushes.AttemptAcquire($"{sender} {receiver}");
        return lease.IsAcquired;
    }

    /// <summary>
    /// Counts an attempt to sign in with a password, and returns whether it is allowed. Attempts are counted per customer of a provider, so
    /// that somebody who guesses passwords can't keep the owner from signing in.
    /// </summary>
    public bool TryAcquirePasswordAttempt(HttpContext context, string account)
    {
        var customer = GetNetwork(context.Connection.RemoteIpAddress, CustomerBytes);
        using var guesser = _guessers.AttemptAcquire(customer);
        if (!guesser.IsAcquired) return false;
        using var guess = _guesses.AttemptAcquire($"{customer} {account}");
        return guess.IsAcquired;
    }

    public void Dispose()
    {
        _roomConnections.Dispose();
        _messages.Dispose();
        _calls.Dispose();
        _talks.Dispose();
        _pushes.Dispose();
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
            throw new RequestException("Too many requests at once. Try again later.", StatusCodes.Status429TooManyRequests);
    }

    /// <summary>Returns a text that identifies an address's network.</summary>
    /// <param name="length">The number of bytes of an IPv6 address that identify the network.</param>
    static string GetNetwork(IPAddress? address, int length = NetworkBytes)
    {
        address ??= IPAddress.Loopback;
        var bytes = (address.IsIPv4MappedToIPv6 ? address.MapToIPv4() : address).GetAddressBytes();
        return Convert.ToHexString(bytes.AsSpan(0, Math.Min(bytes.Length, length)));
    }

    static PartitionedRateLimiter<string> CreatePlaces() => PartitionedRateLimiter.Create<string, string>(static network =>
        RateLimitPartition.GetConcurrencyLimiter(network, static _ => new() { PermitLimit = MaxConnections }));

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
