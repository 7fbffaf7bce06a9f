using Rimvale;
using Rimvale.Engine;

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

using var host = new Host(new HostOptions { PlayerFolder = options.Data ?? Files.UserFolder("Rimvale") });
CrashReport.WriteTo(host.Files.Player);

Gallery.Open(host, options.Gallery ?? Gallery.FirstPage);

using var window = new GameWindow(host, "Rimvale", options.Size.Width, options.Size.Height, options.IsFullScreen);
window.Run();
return 0;
