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

const string title = "Rimvale";
var playerFolder = options.Data ?? Files.UserFolder(title);
// The gallery runs beside the game, looks the same each time and keeps nothing, unless it is told where.
var hostOptions = options.Gallery is null
    ? new HostOptions { PlayerFolder = playerFolder, Window = options.Size }
    : new HostOptions { PlayerFolder = options.Data, Window = options.Size, Seed = 1 };
// It ends after the game, which has a last word for it.
using var server = options.Gallery is null ? new LocalServer(playerFolder, hostOptions.ContentFolder) : null;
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
    _ = Sounds.Prepare();
    // Nobody asks the server before the first scene is there, which needs all cores until then.
    host.Scenes.Loaded.Add(_ => server!.Start());
    RimvaleGame.Open(host);
}

using (var window = new GameWindow(host, title, options.Size.Width, options.Size.Height, options.IsFullScreen)) window.Run();
if (host.Failure is null) return 0;
GameWindow.ShowError(title, host.Failure);
return 1;
