using Rimvale;

Options options;
try
{
    options = Options.Read(args);
}
catch (FormatException error)
{
    Console.Error.WriteLine(error.Message);
    Console.Error.WriteLine(Options.Usage);
    return 2;
}
if (options.WantsHelp)
{
    Console.WriteLine(Options.Usage);
    return 0;
}

// Without it every request would fail, and the game could only say that there is no connection.
var key = Environment.GetEnvironmentVariable("RIMVALE_SIGNING_KEY") ?? "";
if (key == "" && options.Server is { IsLoopback: false })
{
    Console.Error.WriteLine("Set RIMVALE_SIGNING_KEY to the text that the server was started with.");
    return 2;
}

const string title = "Rimvale";
// Who plays on several servers is somebody else on each.
var playerFolder = options.Data
    ?? (options.Server is { } away ? Path.Combine(Files.UserFolder(title), "Servers", $"{away.Host} {away.Port}") : Files.UserFolder(title));
// The gallery runs beside the game, looks the same each time and keeps nothing, unless it is told where.
var hostOptions = options.Gallery is null
    ? new HostOptions { PlayerFolder = playerFolder, Window = options.Size }
    : new HostOptions { PlayerFolder = options.Data, Window = options.Size, Seed = 1 };
// It ends after the game, which has a last word for it.
using var server = options is { Gallery: null, Server: null } ? new LocalServer(playerFolder, hostOptions.ContentFolder) : null;
// It gets ready while the window opens.
_ = server?.Begin();
Host host;
try
{
    hostOptions = GameHost.Adapt(hostOptions);
    host = new Host(options.Gallery is null || Gallery.IsScreen(options.Gallery) ? hostOptions : hostOptions with { UnitsPerPoint = 1 });
}
catch (IOException error)
{
    GameWindow.ShowError(title, $"{title} can't start.\n{error.Message}");
    return 1;
}
using var end = host;
CrashReport.WriteTo(host.Files.Player);

if (options.Gallery is { } page) Gallery.Open(host, page);
else
{
    // The splash and the menu need the other cores for themselves.
    host.Scenes.Loaded.Add(static scene =>
    {
        if (scene.Name != LaunchScene.Name) _ = Sounds.Prepare();
    });
    RimvaleGame.Open(host, server is null ? FindOther : server.Find);
}

using (var window = new GameWindow(host, title, options.Size.Width, options.Size.Height, options.IsFullScreen)) window.Run();
if (host.Failure is null) return 0;
GameWindow.ShowError(title, host.Failure);
return 1;

async Task<ServerSettings> FindOther()
{
    var address = options.Server!.GetLeftPart(UriPartial.Authority);
    // A server on this machine has left its key where only its owner can read it.
    var file = Rimvale.Server.ServerOptions.KeyFileOf(Rimvale.Server.ServerOptions.OwnData);
    return new(address, $"{address}/graphql", key == "" && File.Exists(file) ? await File.ReadAllTextAsync(file) : key);
}
