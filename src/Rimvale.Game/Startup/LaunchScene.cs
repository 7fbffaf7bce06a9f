namespace Rimvale.Game;

/// <summary>The scene with which every game begins: the splash, and behind it the game's start.</summary>
public static class LaunchScene
{
    public static string Name => RVConstants.GetSceneNameWithSceneType(RVConstants.SCENE.LAUNCH);

    public static void Register(Host host, Func<Task<ServerSettings>> findServers, AESCryptography? cryptography) =>
        host.Scenes.Add(
            Name, scene => scene.Root.Add("Start").Add(new Launcher(SplashLoading.Build(scene.Root), findServers, cryptography)),
            () => SplashLoading.LoadArt(host));

    public static void Open(Host host) => host.Scenes.Load(Name);

    /// <summary>Shows the splash whole and at once, and then starts the game.</summary>
    sealed class Launcher(SplashLoading splash, Func<Task<ServerSettings>> findServers, AESCryptography? cryptography) : Component
    {
        // Real seconds.
        const float LongestWait = 5;

        protected override void OnStarted() => Run(Steps());

        IEnumerator<Wait> Steps()
        {
            var cover = Object.Add("Cover");
            cover.Add(new Canvas { Order = 1 });
            cover.Add(new Box { Size = View.Cover, Color = Palette.Night });
            // The first frame orders the pictures.
            yield return Wait.NextFrame;
            var last = Clock.RealNow + LongestWait;
            yield return Wait.Until(() => !Host.Art.IsRasterizing || Clock.RealNow >= last);
            cover.Destroy();
            Host.Art.UploadsInOneFrame = false;
            yield return Wait.NextFrame;
            MainGameHandler.Start(Host, splash, findServers, Open, cryptography);
            // While the server thinks, the other cores draw the page that most likely comes next.
            MainMenuManager.LoadArt(MainGameHandler.Find(Host)!);
        }
    }
}
