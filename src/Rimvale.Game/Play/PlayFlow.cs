using System.Globalization;

namespace Rimvale.Game;

/// <summary>
/// The way from Play to the match. Its steps lie over the menu, of which the evening behind stays: the way to play, the court, the ball.
/// The menu's button calls <c>PlayFlow.Of(Host).OnClickPlay()</c>, and its own controls make room while <see cref="Opened"/> says so.
/// </summary>
public sealed class PlayFlow : Component, IUIParent
{
    /// <summary>The real seconds in which the menu's controls leave.</summary>
    const float OpenSeconds = 0.15f;

    const float FadeSeconds = 0.15f;

    static readonly Color Dusk = Color.FromHex("#1E1A55");

    static readonly string[] Art =
    [
        "home/mode-duel", "home/mode-friends", "home/mode-challenge", "home/mode-frame", "home/play-glow", "kit/panel",
        "kit/panel-shadow", "kit/shadow", "kit/tile-dusk", "kit/tile-night", "kit/button-main", "kit/button-main-pressed",
        "kit/square-secondary", "kit/chip", "kit/page-dot", "kit/page-dot-current", "icons/chevron-left", "icons/coin",
        "icons/gem", "icons/trophy",
    ];

    readonly List<PlayStep> _steps = [];
    MainGameHandler _game = null!;
    Area? _overlay;
    Area _bar = null!;
    Label _heading = null!;
    Button _back = null!;
    Button _wordBack = null!;
    bool _isOnItsWay;

    /// <summary>The player has left the menu for the steps, or is back from them.</summary>
    public Signal<Action<bool>> Opened { get; } = new();

    public bool IsOpen => _overlay is not null;

    /// <summary>The step that the player sees.</summary>
    internal PlayStep? Top => _steps.FindLast(static step => step is { IsActiveInHierarchy: true, IsClosing: false });

    /// <summary>The one of the scene that the player sees.</summary>
    public static PlayFlow Of(Host host)
    {
        var scene = host.Scenes.Open is [.., var uppermost] ? uppermost.Root : host.Scenes.Persistent.Root;
        return scene.Find(nameof(PlayFlow))?.Get<PlayFlow>() ?? Build(scene);
    }

    /// <summary>Leaves the menu for the first step.</summary>
    public void OnClickPlay()
    {
        if (_isOnItsWay || IsOpen) return;
        Do(Steps());

        IEnumerator<Wait> Steps()
        {
            _isOnItsWay = true;
            try
            {
                var posters = WaysToPlay.Of(_game, this).ToList();
                var art = Host.Art.Load([.. Art.Select(name => Host.Art[name]), .. posters.ConvertAll(static poster => poster.Picture),
                    .. posters.Select(static poster => poster.Court).OfType<Picture>()]);
                ShowOverlay();
                yield return Wait.RealSeconds(OpenSeconds);
                yield return Wait.For(art);
                // A friend may have said yes meanwhile.
                if (Top is null) Open(new GameSelectionPanel());
            }
            finally
            {
                _isOnItsWay = false;
            }
        }
    }

    public void OnClickOneVsOne() => Open(new WagerGateWayPanel());

    /// <summary>Shows a video, and goes on to the ball for a match on the first court, which costs nothing then.</summary>
    public void OnClickFreeEntry(AdPlacement placement)
    {
        _game.adManager.ShowRewardVideo(placement, OnceWhileAlive<bool>(isSeen =>
        {
            if (isSeen) Do(Enter());
        }));

        IEnumerator<Wait> Enter()
        {
            _game.runTimeInfoHandler.previousRoom = 1;
            yield return Wait.For(CardBallSelectionHandler.LoadArt(_game));
            CreateCardBallSelectionPanel(_game.gameSessionManager.GetWagerGateWayInfo(VDConstants.FIRST_ROOM)!, isFreeEntry: true);
        }
    }

    /// <summary>Opens the choice of the ball, which leads to the match on a court.</summary>
    public void CreateCardBallSelectionPanel(WagerGateWayInfo court, bool isFreeEntry = false) =>
        Open(new CardBallSelectionHandler(court, isFreeEntry));

    /// <summary>Leaves the menu to look for an opponent. The match is made.</summary>
    public void FindOpponent() => _game.LoadScene(RVConstants.SCENE.VERSES_SCENE);

    public void OnClickVsFriends() => Do(WaysToPlay.OpenFriends(_game, this));

    /// <summary>Lets the player choose a court for something else than a match that begins at once.</summary>
    public void ChooseCourt(CourtChoice choice)
    {
        Do(Steps());

        IEnumerator<Wait> Steps()
        {
            yield return Wait.For(Host.Art.Load(Art.Select(name => Host.Art[name])));
            yield return Wait.For(WagerGateWayPanel.LoadArt(_game));
            Open(new WagerGateWayPanel(choice));
        }
    }

    /// <summary>Opens the next step in place of the one that the player sees.</summary>
    public void Open(PlayStep step)
    {
        if (!IsOpen) ShowOverlay();
        Top?.Hide();
        var it = _overlay!.Part(step.panelName, View.Size.X, View.Size.Y).Object;
        // The bar stays above all steps.
        _bar.Object.Order = _overlay!.Object.Children.Count;
        Host.RunPlayerAction(() => it.Add(step)).End();
        it.Add(new FadeMotion(step.Arrive));
        _steps.Add(step);
        if (step.Play is { } play && Host.Focus.Current?.Object.FindAbove<PlayStep>() == step) Host.Focus.Begin(play);
        it.Add(new Opened());
        ShowHeading();
    }

    /// <summary>A step closes: the one before it is back, or the menu.</summary>
    internal void GoBack(PlayStep step)
    {
        _steps.Remove(step);
        if (Top is { } before)
        {
            before.Object.Get<FadeMotion>().PlayAnimation();
            ShowHeading();
        }
        else
        {
            HideOverlay();
        }
    }

    protected override void OnCreated() =>
        _game = MainGameHandler.Find(Host) ?? throw new InvalidOperationException("Nobody plays without a game.");

    static PlayFlow Build(SceneObject scene)
    {
        var sheet = scene.Add(nameof(PlayFlow));
        sheet.Add(new Canvas { Order = CanvasOrder.PlaySteps });
        sheet.Add(new TouchReceiver());
        sheet.Add(new Area()).SetSize(View.Size);
        return sheet.Add(new PlayFlow());
    }

    static string Write(long number) => number.ToString("N0", CultureInfo.CurrentCulture);

    void Do(IEnumerator<Wait> steps)
    {
        var routine = Run(steps);
        Host.CurrentAction?.Await(routine);
    }

    void ShowOverlay()
    {
        _overlay = this.Part("Overlay", View.Cover.X, View.Cover.Y);
        _overlay.TakesTouches = true;
        _overlay.Object.Add(new Tint { Alpha = 0 }).TweenAlpha(1, FadeSeconds).InRealTime();
        _overlay.Object.Add(new Box { Color = Dusk.WithAlpha(0.42f) });
        var floor = _overlay.Part("Floor", View.Cover.X, 176).At(0, -308);
        floor.Object.Add(new Box { Color = Dusk.WithAlpha(0.01f), LowerColor = Dusk.WithAlpha(0.92f) });
        var ground = _overlay.Part("Ground", View.Cover.X, 3000).At(0, -396 - 1500);
        ground.Object.Add(new Box { Color = Dusk.WithAlpha(0.92f) });
        AddBar();
        Opened.Tell?.Invoke(true);
    }

    void HideOverlay()
    {
        if (_overlay is not { } overlay) return;
        _overlay = null;
        overlay.IgnoresTouches = true;
        // The last step leaves meanwhile, and tells others at its end.
        overlay.Object.Get<Tint>().TweenAlpha(0, FadeSeconds).InRealTime();
        overlay.After(PlayUiAnimation.CloseSeconds + 0.1f, overlay.Object.Destroy);
        Opened.Tell?.Invoke(false);
    }

    void AddBar()
    {
        _bar = _overlay!.Part("Bar", View.Size.X, View.Size.Y);
        _back = _bar.SquareButton("icons/chevron-left", "secondary", GoBack).AtTopLeft(56, 24);
        _wordBack = _bar.SecondaryButton("cancel", GoBack).Sized(216, 88).AtTopLeft(56, 24);
        _back.IsCloseButton = _wordBack.IsCloseButton = true;
        _heading = _bar.Words("", TextStyles.Heading).Sized(980, 72).AtTopLeft(158, 27);
        _heading.Align = Align.Start;
        var session = _game.gameSessionManager;
        var trophies = AddChip("icons/trophy", 196, 56);
        var gems = AddChip("icons/gem", 176, 292);
        var coins = AddChip("icons/coin", 232, 508);
        (trophies.Left, gems.Left) = (gems, coins);
        coins.Listen(session.onHudValuesChanged, Show);
        // At home coins fly first. Nobody sees that from here.
        if (MainCanvas.Find(Host) is { } menu) coins.Listen(menu.OnCollected, (_, _) => Show());
        Show();

        void Show()
        {
            var hud = session.HudInfo;
            (coins.Text, gems.Text, trophies.Text) = (Write(hud.coins), Write(hud.cash), Write(hud.trophies));
        }
    }

    void GoBack()
    {
        if (!_game.Holds.lockInView.IsTaken) Top?.OnClose();
    }

    Chip AddChip(string icon, float width, float right) => _bar.Chip(icon, "", width).AtTopRight(right, 32);

    void ShowHeading()
    {
        if (Top is not { } step) return;
        _heading.Object.Get<TextLocalizer>().Wording = step.Heading;
        _heading.AtTopLeft(step.BackLabel is null ? 158 : 304, 27);
        (_back.Object.IsOn, _wordBack.Object.IsOn) = (step.BackLabel is null, step.BackLabel is not null);
        if (step.BackLabel is { } word) _wordBack.Object.FindBelow<TextLocalizer>()!.Wording = word;
    }
}
