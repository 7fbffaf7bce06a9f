using Rimvale.Rules;

namespace Rimvale;

/// <summary>What the menu's screens share: the rail, which moves between them, and the top bar. Its buttons give and take money.</summary>
static class HomeScreen
{
    public static void Open(Host host)
    {
        var game = SamplePlayer.Open(host);
        host.Scenes.Add("Home", scene => Build(scene, game), () => LoadArt(game));
        host.Scenes.Load("Home");
    }

    static IEnumerator<Wait> LoadArt(MainGameHandler game)
    {
        yield return Wait.For(game.Host.Art.Load(
            [.. Scenery.PicturesOf(game.Host, "home"), .. SideMenu.PicturesOf(game.Host), .. RVHud.PicturesOf(game), CourtOf(game)]));
    }

    static Picture CourtOf(MainGameHandler game) => game.menuResourceManagement.GetWagerGateWayAsset("o24").UnLockedSprite;

    static void Build(Scene scene, MainGameHandler game)
    {
        scene.Root.Add("Camera").Add(new Camera { Width = GameHost.ScreenWidth });
        scene.Root.Add("Valley").Add(new Scenery { Folder = "home" });
        var canvas = MainCanvas.Build(scene.Root);

        var screens = Enum.GetValues<MENU_SCREEN>();
        var pages = canvas.Scroll(View.Size.X, View.Size.Y, hasBar: false);
        var column = pages.Column(0);
        foreach (var screen in screens) FillPage(column.Part($"{screen}", View.Size.X, View.Size.Y), screen, game);
        var book = pages.Object.Add(new PageView(pages));

        var hud = canvas.Part("TopBar").Object.Add(new RVHud(game));
        var rail = canvas.Part("Rail").Object.Add(new SideMenu());
        var badges = canvas.Object.Add(new InGameNotificationManager(game, rail, hud));
        badges.UpdateGiftNotificationCount(2);
        pages.Scrolled += () => rail.SetSliderValue(1 - pages.Part.Y);
        rail.Selected += screen => book.GoTo((int)screen);
        book.GoTo((int)MENU_SCREEN.HOME, isAtOnce: true);

        hud.Pressed += button =>
        {
            switch (button)
            {
                case HudButton.COINS:
                    game.gameSessionManager.UpdateHUDValues(1250, 0, 0, isDeduction: false, isNotRequiredToUpdateUI: true);
                    hud.Collect(SG_REWARD_TYPE.COINS, Vector2.Zero);
                    break;
                case HudButton.GEMS:
                    game.gameSessionManager.UpdateHUDValues(0, 80, 0, isDeduction: true);
                    break;
                case HudButton.MESSAGES:
                    badges.DeactivateNewsNotification();
                    hud.ShowMessagesNotifyBadge(false);
                    break;
                default:
                    canvas.Toast(Plain($"{button}"));
                    break;
            }
        };
    }

    static void FillPage(Area page, MENU_SCREEN screen, MainGameHandler game)
    {
        if (screen == MENU_SCREEN.HOME)
        {
            page.Picture(CourtOf(game)).At(88, 178);
        }
        else
        {
            page.Words($"menu_{screen.ToString().ToLowerInvariant()}", TextStyles.Heading).At(88, 0);
        }
    }
}
