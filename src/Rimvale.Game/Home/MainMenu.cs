using System.Globalization;

namespace Rimvale.Game;

/// <summary>The valley in the evening, where the player is between matches.</summary>
public sealed class MainMenu(MainGameHandler game) : Component, IPlace
{
    const string Valley = "home";
    const string Court = "home/court-valley";

    static readonly TextStyle PlayStyle = TextStyles.Heading with { Size = 96 };

    Label _name = null!;
    Chip _coins = null!;
    Chip _gems = null!;
    Chip _trophies = null!;

    public static void Register(Host host) => host.Scenes.Add(
        RVConstants.GetSceneNameWithSceneType(RVConstants.SCENE.MAINMENU),
        scene => Build(scene.Root, MainGameHandler.Find(host)!),
        () => WaitForArt(host));

    public static void Build(SceneObject scene, MainGameHandler game)
    {
        scene.Add("Camera").Add(new Camera { Width = GameHost.ScreenWidth });
        scene.Add("Valley").Add(new Scenery { Folder = Valley });
        scene.Screen("Home").Object.Add(new MainMenu(game));
    }

    /// <summary>Gets everything ready that is seen when the page opens.</summary>
    public static ArtLoad LoadArt(Host host)
    {
        string[] own =
        [
            Court, "home/profile-plate", "home/play-glow", "home/play-seams", "kit/button-main", "kit/chip", "kit/tile-dusk", "kit/panel-shadow",
            "portraits/ball", "icons/trophy", "icons/gem", "icons/coin",
        ];
        return host.Art.Load([.. Scenery.PicturesOf(host, Valley), .. own.Select(name => host.Art[name])]);
    }

    protected override void OnCreated()
    {
        AddPlayer();
        _trophies = AddChip("icons/trophy", 0);
        _gems = AddChip("icons/gem", 1);
        _coins = AddChip("icons/coin", 2);
        AddCourt();
        AddPlay();
        Listen(game.gameSessionManager.onHudValuesChanged, Show);
        Listen(game.gameSessionManager.onProfileNameChanged, Show);
        Show();
    }

    protected override void OnStarted() => game.OnGameLaunchedSuccessfully(RVConstants.SCENE.MAINMENU);

    static IEnumerator<Wait> WaitForArt(Host host)
    {
        yield return Wait.For(LoadArt(host));
    }

    static string Write(long number) => number.ToString("N0", CultureInfo.CurrentCulture);

    void Play()
    {
        game.gameStartParameters = TodaysMatch.MakeOrder(game);
        game.LoadScene(RVConstants.SCENE.GAMEPLAY);
    }

    void Show()
    {
        var hud = game.gameSessionManager.HudInfo;
        _name.Text = game.gameSessionManager.ProfileName;
        (_coins.Text, _gems.Text, _trophies.Text) = (Write(hud.coins), Write(hud.cash), Write(hud.trophies));
    }

    void AddPlayer()
    {
        var plate = this.Picture("home/profile-plate").Object.Get<Area>();
        plate.Object.Position = new(112 - 960, 540 - 72);
        var portrait = plate.Picture("portraits/ball");
        portrait.Object.Position = Vector2.Zero;
        portrait.Object.Scale = new(0.7f);
        _name = plate.Text("", TextStyles.Button).Sized(212, 64);
        _name.Align = Align.Start;
        _name.Object.Position = new(74 + 106, 0);
    }

    Chip AddChip(string icon, int place) => this.Chip(icon, "", 224).AtTopRight(56 + 264 * place, 40);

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
