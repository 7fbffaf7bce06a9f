using System.Text;
using Microsoft.AspNetCore.Hosting.Server;
using Microsoft.AspNetCore.Hosting.Server.Features;

namespace Rimvale.Server;

/// <summary>
/// The game's servers in one: accounts, the configuration's download and the players' states. It runs on threads of its own, so that a game
/// may hold one within itself and even wait for it.
/// </summary>
public sealed class GameServer : IDisposable
{
    /// <summary>No request of the game comes near.</summary>
    const int LargestBody = 1 << 20;

    /// <summary>A game that ends doesn't wait longer for those who are still asking.</summary>
    static readonly TimeSpan Patience = TimeSpan.FromSeconds(2);

    readonly ServerOptions _options;
    readonly GameConfiguration _configuration;
    readonly Database _database;
    readonly WebApplication _web;
    readonly byte[] _signingKey;

    GameServer(ServerOptions options)
    {
        _options = options;
        _configuration = GameConfiguration.Load(Path.Combine(options.Content, "config"));
        CreateFolder(Path.GetDirectoryName(Path.GetFullPath(options.Data))!);
        SigningKey = options.SigningKey is { Length: > 0 } key ? key : KeyFile.ReadOrMake(Path.ChangeExtension(options.Data, ".key"));
        _signingKey = Encoding.UTF8.GetBytes(SigningKey);
        _database = new(options.Data);
        _web = CreateWeb();
    }

    /// <summary>Where the server is reached, such as "http://127.0.0.1:40123".</summary>
    public string Address { get; private set; } = "";

    /// <summary>Where the queries about players' states go.</summary>
    public string GameStateAddress => Address + GameStateApi.Path;

    /// <summary>The text that these are signed with.</summary>
    public string SigningKey { get; }

    /// <summary>Starts a server, which answers from now on.</summary>
    /// <exception cref="Rules.Catalogue.CatalogueException">The configuration has faults, which the message names.</exception>
    public static GameServer Start(ServerOptions options)
    {
        var server = new GameServer(options);
        try
        {
            // Away from the caller's thread, which may be one that its own continuations need.
            Task.Run(() => server._web.StartAsync()).GetAwaiter().GetResult();
            server.Address = server._web.Services.GetRequiredService<IServer>().Features.Get<IServerAddressesFeature>()!.Addresses.First();
            return server;
        }
        catch
        {
            server.Dispose();
            throw;
        }
    }

    /// <summary>Ends the server once it has answered what it was asked.</summary>
    public void Dispose()
    {
        Task.Run(async () =>
        {
            await _web.StopAsync();
            await _web.DisposeAsync();
        }).GetAwaiter().GetResult();
        _database.Dispose();
    }

    /// <summary>Does a request, and answers when what it changed is on the disk.</summary>
    internal Task<T> Run<T>(Func<World, T> request) => _database.Run(file =>
    {
        var players = _database.Players;
        try
        {
            var answer = request(new(file, players, _configuration, _options.Clock.GetUtcNow()));
            players.Save();
            return answer;
        }
        finally
        {
            players.Forget();
        }
    });

    static void CreateFolder(string folder)
    {
        if (OperatingSystem.IsWindows()) Directory.CreateDirectory(folder);
        else Directory.CreateDirectory(folder, UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute);
    }

    WebApplication CreateWeb()
    {
        var builder = WebApplication.CreateEmptyBuilder(new());
        builder.WebHost.UseKestrelCore().UseUrls(_options.Address).ConfigureKestrel(static kestrel =>
        {
            kestrel.AddServerHeader = false;
            kestrel.Limits.MaxRequestBodySize = LargestBody;
        });
        builder.Services.AddSingleton<IHostLifetime, HostedLifetime>().Configure<HostOptions>(static host => host.ShutdownTimeout = Patience);
        var web = builder.Build();
        web.Run(Serve);
        return web;
    }

    async Task Serve(HttpContext context)
    {
        var (request, response) = (context.Request, context.Response);
        Answer answer;
        try
        {
            var sent = await SentRequest.Read(context);
            answer = await Run(request.Path == GameStateApi.Path ? GameStateApi.Read(request, sent, _signingKey) : await RestApi.Read(request, sent));
        }
        catch (Exception error) when (error is IOException or OperationCanceledException && context.RequestAborted.IsCancellationRequested)
        {
            // Whoever asked has gone.
            return;
        }
        catch (Exception error)
        {
            response.StatusCode = error switch
            {
                RequestException refusal => refusal.Status,
                BadHttpRequestException bad => bad.StatusCode,
                _ => StatusCodes.Status500InternalServerError,
            };
            if (response.StatusCode == StatusCodes.Status500InternalServerError) _options.Log($"{request.Method} {request.Path} failed: {error}");
            var description = response.StatusCode == StatusCodes.Status500InternalServerError ? "The server has failed." : error.Message;
            answer = Answer.Json(new { status = "failed", errorDescription = description });
        }
        response.ContentType = answer.ContentType;
        response.ContentLength = answer.Body.Length;
        await response.Body.WriteAsync(answer.Body);
    }

    /// <summary>Whoever started the server ends it. It leaves the signals that end the program to the program.</summary>
    sealed class HostedLifetime : IHostLifetime
    {
        public Task WaitForStartAsync(CancellationToken cancellationToken) => Task.CompletedTask;

        public Task StopAsync(CancellationToken cancellationToken) => Task.CompletedTask;
    }
}
