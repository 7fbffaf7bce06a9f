namespace Rimvale.Game;

/// <summary>The first scene of the game. It shows the splash screen while the game starts.</summary>
public static class LaunchScene
{
    public static string Name => RVConstants.GetSceneNameWithSceneType(RVConstants.SCENE.LAUNCH);

    public static void Register(Host host, Func<Task<ServerSettings>> findServers, AESCryptography? cryptography) =>
        host.Scenes.Add(
            Name, scene => scene.Root.Add("Start").Add(new Launcher(SplashLoading.Build(scene.Root), findServers, cryptography)),
            () => SplashLoading.LoadArt(host));

    public static void Open(Host host) => host.Scenes.Load(Name);

    /// <summary>The component that keeps the screen dark until the splash screen's images are ready, and then starts the game.</summary>
    sealed class Launcher(SplashLoading splash, Func<Task<ServerSettings>> findServers, AESCryptography? cryptography) : Component
    {
        /// <summary>The maximum time to wait for the splash screen's images, in real seconds.</summary>
        const float LongestWait = 5;

        protected override void OnStarted() => Run(Steps());

        IEnumerator<Wait> Steps()
        {
            var cover = Object.Add("Cover");
            cover.Add(new Canvas { Order = 1 });
            cover.Add(new Box { Size = View.Cover, Color = Palette.Night });
            // The images are requested during the first frame.
            yield return Wait.NextFrame;
            var last = Clock.RealNow + LongestWait;
            yield return Wait.Until(() => !Host.Art.IsRasterizing || Clock.RealNow >= last);
            cover.Destroy();
            Host.Art.UploadsInOneFrame = false;
            yield return Wait.NextFrame;
            MainGameHandler.Start(Host, splash, findServers, Open, cryptography);
            // Most likely the main menu comes next. Prepare its images on other threads while waiting for the server.
            MainMenuManager.LoadArt(MainGameHandler.Find(Host)!);
        }
    }
}
