using Rimvale;
using Rimvale.Engine;

using var host = new Host();
Gallery.AddTo(host);

var gallery = Array.IndexOf(args, "--gallery");
host.Scenes.Load(Gallery.SceneOf(gallery >= 0 && gallery + 1 < args.Length ? args[gallery + 1] : null));

using var window = new GameWindow(host, "Rimvale");
window.Run();
