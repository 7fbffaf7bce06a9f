using System.Globalization;

namespace Rimvale.Game;

/// <summary>All about a box: what may be in it and how likely, and what can be done with it. Without <see cref="Box"/> it only informs.</summary>
/// <param name="boxType">The code of its type.</param>
/// <param name="courtID">The court that gives it.</param>
/// <param name="from">Where it lies, if the player sees it.</param>
public sealed class BoxInfoUIHandler(string boxType, string courtID, SceneObject? from = null) : DetailsPanel(from)
{
    // Points.
    const float ButtonWidth = 488;
    const float ButtonY = -248;
    const float LineY = -92;
    const float UpperLineY = -54;
    const float ClockLineY = -120;

    static readonly TextStyle LineText = TextStyles.Text with { Weight = FontWeight.SemiBold };

    BoxOdds _odds = null!;
    Button? _info;
    BackEntry? _oddsBack;
    Area? _action;
    Area? _league;
    (BOX_STATUS, bool) _shown;
    Label? _price;
    Label? _time;
    SceneObject? _clock;
    long _second = -1;
    BoxModel _model = null!;

    /// <summary>The player's own box, if it is about one.</summary>
    public BoxesSessionInfo? Box { get; init; }

    /// <summary>What can be done with it now; nothing for a box that isn't the player's.</summary>
    public Button? MainButton { get; private set; }

    public override string panelName => RVConstants.BoxInfoPanel;

    CommonBoxTextureManager Art => game.commonBoxTextureManager;

    /// <summary>How many percent more cards the player's league brings.</summary>
    int LeagueBonus => game.rgVDDataHolder.leaguesModel.GetBoxBonus(game.league.currentLeagueId);

    BoxLook Look => Art.GetBoxMaterialInfo(boxType);

    // The small pictures are half as large.
    protected override float HeroScale => 2 * Look.StageScale;

    protected override void OnCreated()
    {
        BuildSheet(Art.GetWinstreakRewardItemColor(boxType), -380, -168);
        _model = BoxModel.Build(Hero, Look);
        _model.Object.Scale = new(Look.StageScale);
        Sheet.Text(Art.GetRewardBoxName(boxType), TextStyles.Heading with { Size = 40 }).Sized(356, 56).At(-378, -238);
        var isLesson = CommonBoxTextureManager.IsTutorialBox(boxType);
        var court = isLesson ? null : game.gameSessionManager.GetWagerGateWayInfo(courtID);
        if (court is not null)
        {
            Sheet.Words(new("menu_court", Parameter: new object[] { court.Index + 1, court.Name }), TextStyles.TextOnDark with { Size = 26 })
                .Sized(376, 36).At(-382, -291);
            AddAnimal(game.menuResourceManagement.GetAnimal(court), Look.Top.X * Look.StageScale, Look.Top.Y * Look.StageScale);
        }

        _odds = BoxOdds.Build(Sheet, game.rewardBoxes.GetOdds(boxType, courtID) ?? new(), isRoomy: LeagueBonus <= 0);
        AddLeagueLine();
        if (!isLesson) _info = AddInfo("icons/info", ShowBoxInfo);
        ShowBoxStatus();
        Listen(game.rewardBoxes.onBoxesChanged, ShowBoxStatus);
    }

    protected override void OnArrived() => _model.Squash(1.5f);

    protected override void OnFrame()
    {
        var now = game.serverTimer.ServerTimeStamp;
        if (now == _second || Box is null) return;
        _second = now;
        ShowBoxStatus();
    }

    Button AddInfo(string icon, Action clicked) => Sheet.RoundButton(icon, "secondary", clicked).At(496, ButtonY);

    /// <summary>Turns the four fields over, to the chances.</summary>
    public void ShowBoxInfo()
    {
        _odds.Turn(showsChances: true);
        _league!.Object.IsOn = false;
        _info!.Object.Destroy();
        _info = AddInfo("icons/arrow-left", CloseBoxInfoScreen);
        _oddsBack = Keep(game.androidNativeHandle.Subscribe("ItemInfo", CloseBoxInfoScreen, CanvasOrder.Popups));
        if (_time is not null) _time.Object.Parent!.IsOn = false;
    }

    void CloseBoxInfoScreen()
    {
        Release(_oddsBack);
        _odds.Turn(showsChances: false);
        _league!.Object.IsOn = true;
        _info!.Object.Destroy();
        _info = AddInfo("icons/info", ShowBoxInfo);
        if (_time is not null) _time.Object.Parent!.IsOn = true;
    }

    void AddLeagueLine()
    {
        _league = Sheet.Part("League").At(PaperX, LineY);
        if (LeagueBonus <= 0 || game.commonCardResourceManager.GetLeagueIconSprite(game.league.currentLeagueId) is not { } icon) return;
        var label = _league.Words(new("box_league_bonus", Parameter: LeagueBonus), LineText);
        var width = Math.Min(label.Measure().X, 500);
        label.Sized(width + 4, 44).At(34, 0);
        _league.Picture(icon).Sized(60, 60).At(-width / 2 - 4, 0);
    }

    /// <summary>Shows what can be done now.</summary>
    void ShowBoxStatus()
    {
        if (Box is not { } box || IsClosing) return;
        var boxes = game.rewardBoxes;
        var state = (boxes.GetStatus(box), boxes.IsAnyRewardBoxTimerRunning);
        if (_action is null || state != _shown)
        {
            _shown = state;
            _action?.Object.Destroy();
            (_price, _time) = (null, null);
            _action = Sheet.Part("Action").At(0, 0);
            switch (state)
            {
                case (BOX_STATUS.OPEN, _):
                    AddButton("box_open_plain", OpenNowButtonAction).Face!.FindBelow<Label>()!.Style = TextStyles.Heading;
                    break;
                case (BOX_STATUS.LOCKED, false):
                    AddLine(AddButton("box_start", OnClickStartNow), "icons/clock").Text = Utilities.GetShortTime(boxes.GetSecondsLeft(box));
                    break;
                default:
                    _price = AddLine(AddButton("box_open_now", AskToSpeedUp), "icons/gem");
                    _time = AddClockLine();
                    break;
            }
            _league!.Object.Position = new(PaperX, _time is null ? LineY : UpperLineY);
        }
        if (_price is null) return;
        _price.SetText($"{boxes.GetPrice(box)}");
        var time = Utilities.GetShortTime(boxes.GetSecondsLeft(box));
        _time!.Text = new Wording(state.Item1 == BOX_STATUS.LOCKED ? "box_takes" : "box_opens_in", Parameter: time).In(LocalizationManager.Of(Host));
        _clock!.Position = new(-_time.Measure().X / 2 - 6, 0);
    }

    Button AddButton(Wording words, Action clicked)
    {
        _action!.Picture("kit/shadow", ButtonWidth, 136).At(188, ButtonY - 8).Alpha = 0.3f;
        return MainButton = _action!.MainButton(words, clicked).Sized(ButtonWidth, 136).At(188, ButtonY);
    }

    /// <summary>Adds a second line to a button, with a sign before it.</summary>
    static Label AddLine(Button button, string icon)
    {
        var face = button.Face!.Get<Area>();
        var words = face.Object.FindBelow<Label>()!.Filling(24, 12, 24, 60);
        words.Style = TextStyles.Heading with { Size = 52 };
        face.Picture(icon, 48, 48).At(-36, -28);
        var label = face.Text("", TextStyles.Button with { UpperCase = false }).Sized(150, 48).At(68, -29);
        label.Align = Align.Start;
        return label;
    }

    Label AddClockLine()
    {
        var line = _action!.Part("Time").At(PaperX, ClockLineY);
        _clock = line.Picture("icons/clock", 56, 56).Object;
        line.Object.IsOn = !_odds.ShowsChances;
        return line.Text("", LineStyle with { Size = 32 }).Sized(520, 48).At(34, 0);
    }

    void OnClickStartNow()
    {
        _model.Rattle();
        SoundManager.Of(Host).Play(Sounds.BoxRattles, 0.6f);
        game.rewardBoxes.StartBox(Box!);
    }

    void AskToSpeedUp()
    {
        var price = game.rewardBoxes.GetPrice(Box!);
        if (game.IsIn(TutorialType.OPEN_SHOE_BOX))
        {
            Open(price);
            return;
        }
        if (!game.gameSessionManager.isCashAvailable(price.ToString(CultureInfo.InvariantCulture))) return;
        game.CreateAlert(new(new(RVConstants.Alert_Speedup, Parameter: price), [RVConstants.No, RVConstants.Yes], Answer<string>(answer =>
        {
            if (answer == RVConstants.Yes) Open(price);
        })));
    }

    void OpenNowButtonAction() => Open(price: null);

    void Open(int? price)
    {
        if (IsClosing || !BoxRewardsAnimationPanel.Open(game, Box!, price)) return;
        OnClose();
    }
}
