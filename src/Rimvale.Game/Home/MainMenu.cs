namespace Rimvale.Game;

/// <summary>The valley in the evening, where the player is between matches.</summary>
public sealed class MainMenu(MainGameHandler game) : Component, IPlace
{
    const string Valley = "home";
    const string Court = "home/court-valley";

    static readonly TextStyle PlayStyle = TextStyles.Heading with { Size = 96 };

    public static void Register(Host host) => host.Scenes.Add(
        RVConstants.GetSceneNameWithSceneType(RVConstants.SCENE.MAINMENU),
        scene => Build(scene.Root, MainGameHandler.Find(host)!),
        () => WaitForArt(host));

    public static void Build(SceneObject scene, MainGameHandler game)
    {
        scene.Add("Camera").Add(new Camera { Width = GameHost.ScreenWidth });
        scene.Add("Valley").Add(new Scenery { Folder = Valley });
        MainCanvas.Build(scene).Object.Add(new MainMenu(game));
    }

    /// <summary>Gets everything ready that is seen when the page opens.</summary>
    public static ArtLoad LoadArt(Host host)
    {
        string[] own =
        [
            Court, "home/profile-plate", "home/play-glow", "home/play-seams", "kit/button-main", "kit/chip", "kit/tile-dusk", "kit/panel-shadow",
            "portraits/ball", "portraits/plain", "icons/trophy", "icons/gem", "icons/coin",
        ];
        return host.Art.Load([.. Scenery.PicturesOf(host, Valley), .. own.Select(name => host.Art[name])]);
    }

    protected override void OnCreated()
    {
        AddCourt();
        AddPlay();
        var hud = this.Part("TopBar").Object.Add(new RVHud(game));
        // There are no screens yet for its buttons to open, nor the rail that it leaves room for.
        hud.EnableTopMenuButtons(false);
        hud.At(-38, 0);
        Listen(PlayFlow.Of(Host).Opened, isOpen => Object.Scale = new(isOpen ? 0 : 1));
    }

    protected override void OnStarted() => game.OnGameLaunchedSuccessfully(RVConstants.SCENE.MAINMENU);

    static IEnumerator<Wait> WaitForArt(Host host)
    {
        yield return Wait.For(LoadArt(host));
    }

    void Play() => PlayFlow.Of(Host).OnClickPlay();

    void AddCourt()
    {
        var court = this.Part("Court", 656, 391).At(0, 140);
        court.Picture("kit/panel-shadow").Filling(0, 46, 0, -12);
        court.Picture(Court);
        court.Picture("kit/tile-dusk", 480, 70).AtBottom(-22);
        court.Words("menu_today", TextStyles.Button).Sized(440, 60).AtBottom(-14);
        Arrive(court, 0);
    }

    void AddPlay()
    {
        this.Picture("home/play-glow").At(0, -208);
        this.Picture("kit/panel-shadow", 608, 168).At(0, -196);
        var button = this.MainButton("play", Play).Sized(608, 168).At(0, -184);
        var face = button.Face!.Get<Area>();
        face.Picture("home/play-seams").Object.Order = 0;
        button.Face.FindBelow<Label>()!.Style = PlayStyle;
        Arrive(button, 0.04f);
    }

    static void Arrive(Component part, float delay)
    {
        part.Object.Scale = new(0.8f);
        part.Object.TweenScale(1, 0.3f).Ease(Easing.OutBack).Delay(delay).InRealTime();
    }
}
