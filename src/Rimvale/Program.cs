using Rimvale;
using Rimvale.Game;
using Rimvale.Shared;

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

var playerFolder = options.Data ?? Files.UserFolder("Rimvale");
var hostOptions = new HostOptions { PlayerFolder = playerFolder, Window = options.Size };
// It ends after the game, which has a last word for it.
using var server = options.Gallery is null ? new LocalServer(playerFolder, hostOptions.ContentFolder) : null;
using var host = new Host(options.Gallery is null ? GameHost.Adapt(hostOptions) : hostOptions);
CrashReport.WriteTo(host.Files.Player);

if (options.Gallery is { } page) Gallery.Open(host, page);
else
{
    _ = Sounds.Prepare();
    // Nobody asks the server before the first scene is there, which needs all cores until then.
    host.Scenes.Loaded += _ => server!.Start();
    RimvaleGame.Open(host);
}

using var window = new GameWindow(host, "Rimvale", options.Size.Width, options.Size.Height, options.IsFullScreen);
window.Run();
return 0;
