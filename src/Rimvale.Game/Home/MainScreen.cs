namespace Rimvale.Game;

/// <summary>The home page, with the court that the player has reached and the button to play.</summary>
public sealed class MainScreen(Action onClickPlay) : MenuPage
{
    static readonly TextStyle PlayStyle = TextStyles.Heading with { Size = 96 };

    /// <summary>
    /// The x position of the court and the play button. They are right of the page's middle, because the rail covers the left edge.
    /// </summary>
    const float Axis = 88;

    Area _court = null!;
    Sprite? _picture;
    TextLocalizer _courtName = null!;
    Button _free = null!;
    Area _tag = null!;
    Label _tickets = null!;

    public override string panelName => RVConstants.Home_Screen;

    /// <summary>The button that leads into a match.</summary>
    public Button PlayButton { get; private set; } = null!;

    /// <summary>Returns the pictures that are visible when the page opens.</summary>
    public static IEnumerable<Picture> FirstPictures(MainGameHandler game)
    {
        string[] own =
            ["home/play-glow", "home/play-seams", "kit/button-main", "kit/button-confirm", "kit/tile-dusk", "kit/shadow", "icons/video"];
        return own.Concat(RimvaleSeasonsHandler.Pictures).Distinct().Select(name => game.Host.Art[name])
            .Append(PictureOf(game, game.Courts.Shown));
    }

    public override IEnumerator<Wait> Build()
    {
        AddPlay();
        AddFreeEntry();
        AddCourt();
        this.Part("Boxes").Object.Add(new RimvaleSeasonsHandler(game));
        this.Part("Offers").At(736, -36).Object.Add(new MainMenuStoreOffersController(game, () =>
            Object.FindAbove<MainMenuManager>()!.GoToMenuScreen(MENU_SCREEN.STORE)));
        if (game.winStreak.Status != WINSTREAK_STATUS.NO_WINSTREK)
            AddTile(new WinStreakMenuItem(game, Opening(GamePanels.Streak)), 736, 268, WinStreakMenuItem.Width, WinStreakMenuItem.Height);
        AddTile(new CalendarMenuItem(game, Opening(GamePanels.Calendar)), -560, 40, CalendarMenuItem.Width, CalendarMenuItem.Height);
        if (game.rgVDDataHolder.CanShowQuestButton())
            AddTile(new QuestMenuItem(game, Opening(GamePanels.Quests)), -560, 236, QuestMenuItem.Width, QuestMenuItem.Height);
        if (game.rgVDDataHolder.RGMasterValues.showReplays)
            AddTile(new MatchesMenuItem(Opening(GamePanels.Matches)), 744, -391, MatchesMenuItem.Width, MatchesMenuItem.Height);
        Listen(game.Courts.OnOpened, ShowPanel);
        ShowPanel();
        yield break;
    }

    public override void ShowPanel()
    {
        var court = game.Courts.Shown;
        var picture = PictureOf(game, court);
        if (picture != _picture?.Picture)
        {
            _picture?.Object.Destroy();
            // The pivot is the middle of the picture's frame, not of the whole picture, because the hoop extends beyond the frame.
            _picture = _court.Picture(picture);
            (_picture.Object.Position, _picture.Object.Order) = (Vector2.Zero, 1);
        }
        ShowFreeEntry();
        _courtName.Wording = court is null ? "" : new Wording("menu_court", Parameter: new object[] { court.Index + 1, court.Name });
    }

    /// <summary>Shows on the play button how many free tickets for challenges the player has.</summary>
    public void ShowTickets(int count)
    {
        _tickets.SetText($"{count}");
        _tag.Object.IsOn = count > 0;
    }

    static Picture PictureOf(MainGameHandler game, WagerGateWayInfo? court) =>
        game.menuResourceManagement.GetWagerGateWayAsset(court?.ID ?? "").UnLockedSprite;

    static void Arrive(Component part, float delay)
    {
        part.Object.Scale = new(0.8f);
        part.Object.TweenScale(1, 0.3f).Ease(Easing.OutBack).Delay(SceneSwitcher.FadeInDelay + delay).InRealTime();
    }

    Action Opening(string panel) => () => GamePanels.Open(game, panel);

    void AddTile(Component tile, float x, float y, float width, float height)
    {
        var place = this.Part(tile.GetType().Name, width, height).At(x, y);
        place.Object.Add(tile);
        Arrive(place, 0.08f);
    }

    void AddCourt()
    {
        _court = this.Part("Court", 656, 360).At(Axis, 176);
        _court.MakeButton(onClickPlay);
        _court.Picture("kit/shadow").Filling(top: 12, bottom: -12);
        var plate = _court.Part("Plate", 480, 70).AtBottom(-26);
        plate.Picture("kit/tile-dusk").Filling();
        _courtName = plate.Words("", TextStyles.Button).Sized(440, 60).At(0, 4).Object.Get<TextLocalizer>();
        Arrive(_court, 0);
    }

    void AddPlay()
    {
        var glow = this.Picture("home/play-glow").At(Axis, -148);
        glow.TweenAlpha(0.55f, 1.6f).Ease(Easing.InOutQuad).BackAndForth().InRealTime();
        this.Picture("kit/shadow", 608, 168).At(Axis, -156);
        var button = PlayButton = this.MainButton("play", onClickPlay).Sized(608, 168).At(Axis, -144);
        button.IsMain = true;
        var face = button.Face!.Get<Area>();
        face.Picture("home/play-seams").Object.Order = 0;
        face.Object.FindBelow<Label>()!.Style = PlayStyle;
        _tag = button.Part("Tickets", 120, 60).AtTopRight(-30, -26);
        _tag.Object.Rotation = -7;
        _tag.Picture("kit/shadow").Filling(top: 8, bottom: -8);
        _tag.Picture("kit/tile-leaf").Filling();
        _tag.Picture("icons/ticket", 78, 78).At(-34, 6).Object.Rotation = 8;
        _tickets = _tag.Text("", TextStyles.Button with { Size = 32 }).Sized(60, 44).At(28, 2);
        ShowTickets(0);
        Arrive(button, 0.04f);
    }

    void ShowFreeEntry() =>
        _free.Object.Parent!.IsOn = game.gameSessionManager.TutorialFinished(TutorialType.POWER_CARD) && game.adManager.CanPayByVideo;

    /// <summary>Adds the button to play on the first court without a fee, by watching a video.</summary>
    void AddFreeEntry()
    {
        var place = this.Part("Free", 128, 136).At(-304, -160);
        place.Picture("kit/shadow").Filling(top: 10, bottom: -10);
        _free = place.ConfirmButton("free", () => PlayFlow.Of(Host).OnClickFreeEntry(AdPlacement.adCourtEntryMainMenu)).Filling();
        _free.Face!.FindBelow<Label>()!.Filling(8, 86, 8, 8);
        _free.Face!.FindBelow<Label>()!.Style = TextStyles.Button with { Size = 28 };
        _free.Face!.Get<Area>().Picture("icons/video", 72, 72).At(0, 18);
        Arrive(place, 0.04f);
        Listen(game.adManager.OnChanged, ShowFreeEntry);
    }
}
