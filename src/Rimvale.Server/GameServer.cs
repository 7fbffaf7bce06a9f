using System.Text;
using Microsoft.AspNetCore.Hosting.Server;
using Microsoft.AspNetCore.Hosting.Server.Features;
using Microsoft.Data.Sqlite;
using Rimvale.Rules;

namespace Rimvale.Server;

/// <summary>
/// The game server: accounts, the download of the configuration, the players' progress, match rooms and chat. It runs on its own threads,
/// so a game can host it in its own process. The game's threads can even block while they wait for a response.
/// </summary>
public sealed class GameServer : IDisposable
{
    /// <summary>The maximum size of a request body, in bytes. The game's requests are far smaller.</summary>
    const int LargestBody = 1 << 16;

    /// <summary>
    /// The maximum number of overdue changes that are applied before a request is answered. One request can depend on several.
    /// </summary>
    const int MaxOverdueChanges = 8;

    /// <summary>How long the server waits for open requests when it stops. A game that hosts it shouldn't take longer to close.</summary>
    static readonly TimeSpan Patience = TimeSpan.FromSeconds(2);

    readonly ServerOptions _options;
    readonly Database _database;
    readonly Limits _limits;
    readonly FaultLog _faults;
    readonly ServerClock _clock;
    readonly DueTimer _timer;
    readonly RoomService _rooms;
    readonly Matchmaker _matchmaker = new();
    readonly LiveOutcomes _outcomes;
    readonly SocialSignIn _signIn;
    readonly GameStateApi _states;
    readonly RestApi _calls = new();
    readonly Lock _renewal = new();
    GameConfiguration _configuration;
    WebApplication? _web;

    GameServer(ServerOptions options)
    {
        options.Check();
        _clock = new(options.Clock, options.BuildDate);
        _options = options = options with { Clock = _clock };
        _configuration = GameConfiguration.Load(options.Content, options.Clock.GetUtcNow());
        CreateFolder(Path.GetDirectoryName(Path.GetFullPath(options.Data))!);
        SigningKey = KeyFile.ReadOrMake(ServerOptions.KeyFileOf(options.Data), options.Log);
        _states = new(options.SigningKey is { Length: > 0 } key ? [SigningKey, key] : [SigningKey]);
        _faults = new(options.Log, options.Clock);
        _database = new(options.Data, options.Log, _faults);
        _clock.ContinueFrom(_database.LastChange);
        _limits = new(options.NewAccounts);
        _timer = new(_database, CreateContext, _faults);
        _outcomes = new(options.Clock) { Ended = end => _ = RankLoss(end) };
        _rooms = new(_database.Secrets, _database.Public, _limits, _faults, _matchmaker, _outcomes);
        _signIn = new(_database, CreateContext, _limits);
    }

    /// <summary>The address at which the server listens, such as "http://127.0.0.1:40123".</summary>
    public string Address { get; private set; } = "";

    /// <summary>The address for the queries that read and change the players' progress.</summary>
    public string GameStateAddress => Address + GameStateApi.Path;

    /// <summary>
    /// The key with which games on this machine sign the queries to <see cref="GameStateAddress"/>. The server creates it at its first
    /// start, and saves it beside the data.
    /// </summary>
    public string SigningKey { get; }

    /// <summary>How the data were recovered if they were damaged or missing when the server started, otherwise null.</summary>
    public RescuedData? RescuedData => _database.Rescued;

    /// <summary>Starts a server. When this returns, it accepts requests.</summary>
    /// <exception cref="Rules.Catalogue.CatalogueException">The content has mistakes. The message lists them.</exception>
    /// <exception cref="IOException">
    /// The address is in use, or its port is in use for UDP, which the match rooms need, or the data can't be used.
    /// </exception>
    public static GameServer Start(ServerOptions options)
    {
        var server = new GameServer(options);
        try
        {
            // Run on the thread pool. Otherwise, the continuations might need the caller's thread, which is blocked here.
            Task.Run(async () =>
            {
                await server.Change(static context =>
                    context.Players.WakeForRemovedQuests(context.Game.questMainDetails.Select(static quest => quest.QuestId)));
                // Apply what is overdue first, so that the first requests already get the current state.
                await server._timer.ApplyDue();
                await server.Open();
            }).GetAwaiter().GetResult();
            server._timer.Start();
            return server;
        }
        catch
        {
            server.Dispose();
            throw;
        }
    }

    /// <summary>Stops the server. Open requests still have a moment to finish.</summary>
    public void Dispose()
    {
        _rooms.Dispose();
        Task.Run(CloseWeb).GetAwaiter().GetResult();
        _timer.Dispose();
        _limits.Dispose();
        _database.Dispose();
        _faults.Dispose();
    }

    /// <summary>Runs a request that can change the data. The task completes once the changes are on the disk.</summary>
    internal Task<T> Change<T>(Func<RequestContext, T> request) => _database.Change(players =>
    {
        _clock.Save(players.File);
        return request(CreateContext(players));
    });

    /// <summary>Applies all changes that are due by now. The server also does so every second by itself.</summary>
    internal Task ApplyDue() => _timer.ApplyDue();

    RequestContext CreateContext(Players players)
    {
        var now = _options.Clock.GetLocalNow();
        // Locked, so that simultaneous requests don't each build the same configuration.
        lock (_renewal) _configuration = _configuration.At(now);
        return new(players, _database.Secrets, _configuration, now, _options, _matchmaker, _outcomes);
    }

    /// <summary>
    /// Counts the loss of a tournament match in the ranking as soon as the match rooms have decided it. The loser's game may only report it
    /// after the round, because it was closed.
    /// </summary>
    async Task RankLoss(LiveEnd end)
    {
        try
        {
            await Change(context =>
            {
                Tournaments.RankLoss(context, end);
                return true;
            });
        }
        catch (Exception error)
        {
            _faults.Tell(nameof(RankLoss), error);
        }
    }

    /// <summary>Creates a folder, unless it exists. On Linux and macOS, only the owner can open the new folder.</summary>
    internal static void CreateFolder(string folder)
    {
        if (OperatingSystem.IsWindows()) Directory.CreateDirectory(folder);
        else Directory.CreateDirectory(folder, UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute);
    }

    /// <summary>
    /// Opens the web server (TCP) and the match rooms (UDP) on the same port. If any port will do, tries until one is free for both.
    /// </summary>
    async Task Open()
    {
        var isAnyPort = new Uri(_options.Address).Port == 0;
        while (true)
        {
            _web = CreateWeb();
            await _web.StartAsync();
            Address = _web.Services.GetRequiredService<IServer>().Features.Get<IServerAddressesFeature>()!.Addresses.First();
            var address = new Uri(Address);
            if (_rooms.Start(address)) return;
            if (!isAnyPort)
            {
                throw new IOException(
                    $"The match rooms need port {address.Port} for UDP, but another program is using it. Choose a different port with "
                    + "--address.");
            }
            await CloseWeb();
        }
    }

    async Task CloseWeb()
    {
        if (_web is not { } web) return;
        _web = null;
        await web.StopAsync();
        await web.DisposeAsync();
    }

    WebApplication CreateWeb()
    {
        var builder = WebApplication.CreateEmptyBuilder(new());
        builder.WebHost.UseKestrelCore().UseUrls(new Uri(_options.Address).GetLeftPart(UriPartial.Authority)).ConfigureKestrel(kestrel =>
        {
            kestrel.AddServerHeader = false;
            kestrel.Limits.MaxRequestBodySize = LargestBody;
            kestrel.ConfigureEndpointDefaults(endpoint => endpoint.Use(serve => connection => _limits.ServeIfAllowed(connection, serve)));
        });
        builder.Services.AddSingleton<IHostLifetime, HostedLifetime>()
            .Configure<HostOptions>(static host => host.ShutdownTimeout = Patience);
        var web = builder.Build();
        web.Run(Serve);
        return web;
    }

    async Task<Answer> Answer(HttpContext context)
    {
        var sent = await ReceivedRequest.Read(context.Request);
        var caller = sent.FindCaller(_database.Secrets);
        if (caller.Id is { } known) _matchmaker.MarkOnline(known, _options.Clock.GetUtcNow());
        await _limits.Enter(caller, context, sent.Body.Length);
        if (BrowserPages.Find(_options.Content, context.Request) is { } page) return page;
        if (context.Request.Path == SocialSignIn.Path) return await _signIn.Do(context, caller);
        if (_options.Maintenance is not "" && context.Request.Path == GameStateApi.Path)
            throw new RequestException(_options.Maintenance, StatusCodes.Status504GatewayTimeout);
        var request = context.Request.Path == GameStateApi.Path ? _states.Read(sent, caller) : await _calls.Read(sent, caller);

        if (!request.Changes)
        {
            var readConnectionPool = caller.Id is null ? _database.ForStrangers : _database.ForPlayers;
            for (var late = 0; ; late++)
            {
                try
                {
                    return await readConnectionPool.Run(players => request.Do(CreateContext(players)));
                }
                catch (OverdueException overdue) when (late < MaxOverdueChanges)
                {
                    await Change(context =>
                    {
                        overdue.Update(context);
                        return true;
                    });
                }
            }
        }
        if (request.AllowsAnonymous)
        {
            // A login only adds a player if the caller has none, so only such logins count. If the caller's player is deleted before the
            // login runs, refuse it: it would add a player without being counted.
            var hasPlayer = caller.Id is { } own && _database.Public.Find(own) is not null;
            if (!hasPlayer) await _limits.EnterNew(context);
            return await Change(context => !hasPlayer || context.Players.Find(caller.Id!) is not null
                ? request.Do(context)
                : throw new RequestException("This account was deleted just now.", StatusCodes.Status409Conflict));
        }
        return await Change(context =>
        {
            var file = context.Players.File;
            if (ResponseCache.Find(file, caller, context.Now) is { } first) return first;
            var answer = request.Do(context);
            ResponseCache.Add(file, caller, answer, context.Now);
            return answer;
        });
    }

    async Task Serve(HttpContext context)
    {
        var (request, response) = (context.Request, context.Response);
        // Anybody can send a nonce, and not every character is allowed in a response header.
        if (request.Headers[RequestProof.NonceHeader] is [{ } nonce] && nonce.All(static it => char.IsAsciiLetterOrDigit(it) || it == '-'))
            response.Headers[RequestProof.NonceHeader] = nonce;
        Answer answer;
        try
        {
            answer = await Answer(context);
        }
        catch (Exception error) when (error is IOException or OperationCanceledException && context.RequestAborted.IsCancellationRequested)
        {
            // The client has disconnected.
            return;
        }
        catch (Exception error)
        {
            response.StatusCode = error switch
            {
                RequestException refusal => refusal.Status,
                BadHttpRequestException bad => bad.StatusCode,
                // Most likely, the disk is full or unavailable. The request may succeed when the game retries it.
                SqliteException => StatusCodes.Status507InsufficientStorage,
                _ => StatusCodes.Status500InternalServerError,
            };
            var isOurs = error is not RequestException && response.StatusCode >= StatusCodes.Status500InternalServerError;
            if (error is RequestException { Notice: { } notice }) _faults.TellOnce(notice);
            if (isOurs) _faults.Tell($"{request.Method} {request.Path}", error);
            answer = Server.Answer.Json(
                new { status = "failed", errorDescription = isOurs ? "The server has failed. Try again later." : error.Message });
        }
        response.ContentType = answer.ContentType;
        response.ContentLength = answer.Body.Length;
        await response.Body.WriteAsync(answer.Body);
    }

    /// <summary>
    /// A lifetime that leaves starting and stopping to the caller of <see cref="Start"/>. ASP.NET's default one would react to the signals
    /// that end the program.
    /// </summary>
    sealed class HostedLifetime : IHostLifetime
    {
        public Task WaitForStartAsync(CancellationToken cancellationToken) => Task.CompletedTask;

        public Task StopAsync(CancellationToken cancellationToken) => Task.CompletedTask;
    }
}
