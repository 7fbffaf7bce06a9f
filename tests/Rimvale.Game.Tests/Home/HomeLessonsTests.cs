using Rimvale.Rules.Catalogue;

namespace Rimvale.Game.Tests;

/// <summary>The lessons on the home page, for a player who has won their first match and has their first box to open.</summary>
public sealed class HomeLessonsTests : IDisposable
{
    static readonly RG_VDDataHolder Configuration =
        RG_VDDataRefiner.RefineArchive(GameCatalogue.Load(Path.Combine(HostOptions.Headless.ContentFolder, "config")).ToArchive().Zip);

    readonly Host _host = new(GameHost.Adapt(HostOptions.Headless));
    readonly MainGameHandler _game;

    public HomeLessonsTests()
    {
        _game = MainGameHandler.Open(_host, new("", "", ""));
        _game.InstallConfiguration(Configuration);
        _game.IntializeAllManagers();
        var session = _game.gameSessionManager;
        session.Rooms = [new() { room_id = Configuration.itemListInfo[0].ID }];
        session.SetMaxUnlockedCourt();
        session.RewardBoxes.regular.Add(LessonBoxes.MakeFirst(Configuration));
        session.TutorialSessionData.Finish(TutorialType.POST_MATCH);
        _game.tutorialManager = _game.Object.Add(new TutorialManager(_game));
        MainMenuManager.Register(_host);
        _game.LoadScene(RVConstants.SCENE.MAINMENU, showAnim: false);
        _host.RunUntil(() => _host.Find<MainMenuManager>() is not null);
    }

    public void Dispose() => _host.Dispose();

    [Fact]
    public void The_player_cannot_leave_the_lesson_about_boxes_even_before_the_coach_appears()
    {
        var input = new SimulatedInput(_host);
        var play = _host.Find<MainScreen>()!.PlayButton;
        _host.RunFor(0.3f);
        _host.RunUntil(input.Tap(PlaceOf(play)));
        _host.RunFor(3);
        var box = PlaceOf(_host.Find<RimvaleSeasonsHandler>()!.ButtonOf(slot: 1));
        _host.RunUntil(input.Drag(0.3f, box, box + new Vector2(0, 700)));
        _host.RunFor(1);
        Assert.Equal((MENU_SCREEN.HOME, true), (_host.Find<MainMenuManager>()!.CurrentScreen, _host.Find<MainMenuManager>()!.IsIdleAtHome));

        _host.RunUntil(input.Tap(box));
        _host.RunFor(1);
        Assert.NotNull(_host.Find<BoxInfoUIHandler>());
    }

    [Fact]
    public void Keys_cannot_move_the_games_and_courts_away_from_the_hand_in_the_lesson_about_the_first_match()
    {
        _game.gameSessionManager.TutorialSessionData.Finish(TutorialType.OPEN_SHOE_BOX);
        var input = new SimulatedInput(_host);
        _host.RunUntil(input.Tap(PlaceOf(Try(() => _host.Find<MainScreen>()?.PlayButton))));
        _host.RunUntil(input.Tap(PlaceOf(Try(() => _host.Find<GameSelectionPanel>()?.Play))));
        Try(() => _host.Find<WagerGateWayPanel>()?.Play);

        Button Try(Func<Button?> find)
        {
            _host.RunUntil(() => find() is { } button && _host.Focus.CanReach(button));
            var row = find()!.Object.FindAbove<PlayStep>()?.Object.FindBelow<ScrollItemParent>();
            var stage = row?.currentStage;
            foreach (var key in (Key[])[Key.Tab, Key.Right, Key.Right])
            {
                input.Strike(key);
                _host.RunFor(0.5f);
            }
            Assert.Equal((find(), stage), (_host.Focus.Current, row?.currentStage));
            return find()!;
        }
    }

    static Vector2 PlaceOf(Button button) => button.Object.ToWorld(button.Area.Center) + View.Size / 2;
}
