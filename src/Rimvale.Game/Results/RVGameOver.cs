namespace Rimvale.Game;

/// <summary>
/// The results screen of a match, shown over its court. It only displays what has already been recorded, and leads back to the menu.
/// </summary>
public sealed class RVGameOver(MainGameHandler game, MatchEnd end) : Component, IPointerDown
{
    // Durations in real seconds.
    const float FadeSeconds = 0.4f;
    const float OpponentStays = 2;

    static readonly string[] Art =
    [
        "icons/coin", "icons/trophy", "icons/cup", "icons/friends", "icons/crown", "icons/again", "kit/tile-dusk",
        "kit/button-main", "kit/button-main-pressed", "kit/button-secondary", "kit/button-secondary-pressed", "kit/button-disabled",
        "kit/presence-offline", "match/score-plate-own", "match/score-plate-opponent", "match/ball-shadow", "balls/light",
        "balls/light-large", "boxes/shadow", "boxes/glow",
    ];

    ResultsStage _stage = null!;
    ContestantPlate _opponent = null!;
    Area? _veil;
    Button? _rematch;
    Rematch? _another;
    bool _isBoxDecided;
    bool _isLeaving;

    /// <summary>Raised once, when all animations have finished or the player leaves before that.</summary>
    public Signal<Action> AfterCompletionOfAllAnims { get; } = new();

    public Button? Continue { get; private set; }

    /// <summary>Why the player can't ask for a rematch. Null if they can.</summary>
    internal Wording? WhyNoRematch { get; private set; }

    internal SceneObject OpponentFace => _opponent.Face.Object;

    /// <summary>The area of the won box. Null if there is none, or while it can't be pressed yet.</summary>
    public Area? BoxPlace => Object.Find<WonBox>()?.Place;

    /// <summary>Whether all animations have finished, or the player has left before that.</summary>
    public bool IsComplete { get; private set; }

    /// <summary>Whether to show the win streak. Matches between friends don't count for it, and new players don't see it yet.</summary>
    bool HasStreak =>
        !end.IsBetweenFriends && game.winStreak.Status != WINSTREAK_STATUS.NO_WINSTREK
        && game.gameSessionManager.TutorialFinished(TutorialType.POWER_CARD);

    /// <summary>
    /// Loads the images of the screen. Call this as soon as the match ends: while the match's banner is visible, the player doesn't notice
    /// the delay.
    /// </summary>
    public static ArtLoad LoadArt(MainGameHandler game, MatchEnd end)
    {
        var art = game.Host.Art;
        string[] ending = end.HasWon
            ? ["match/banner-win", "results/veil-won", "results/prize-rays", .. Confetti.Names]
            : ["match/banner-loss", "results/veil-lost", "results/parasol", "results/rain"];
        var box = end.Box is { } won ? game.CommonBoxTextureManager.GetBoxMaterialInfo(won.box_type).Pictures : [];
        string[] names =
        [
            .. Art, .. RematchAlert.Art, .. ending, .. box, "results/face-own", "results/face-opponent",
            game.menuResourceManagement.GetAnimal(end.Court),
            BallLook.Of(end.Player.Ball).Picture, BallLook.Of(end.Opponent.Ball).Picture,
        ];
        return art.Load([.. names.Select(name => art[name]), end.Player.Picture, end.Opponent.Picture]);
    }

    public static RVGameOver Open(MainGameHandler game, MatchEnd end)
    {
        var scene = game.Host.Scenes.Open[^1].Root;
        return scene.Screen(nameof(RVGameOver)).Object.Add(new RVGameOver(game, end));
    }

    public void OnPointerDown(Pointer pointer) => _stage.Hurry();

    protected override void OnCreated()
    {
        Object.Get<Area>().TakesTouches = true;
        _stage = Object.Add(new ResultsStage());
        HearBackKey();
        Run(Show());
        if (game.IsLessonPending(TutorialType.POST_MATCH)) Object.Add(new WonBoxLesson(game, this));
    }

    protected override void OnFrame()
    {
        // Resize the veil with the window, so that its light stays in the middle.
        if (_veil is not null && _veil.Size != Host.View.Window) _veil.SetSize(Host.View.Window);
    }

    IEnumerator<Wait> Show()
    {
        // Keep the match's banner until all images are loaded, or texts would appear without their plates and buttons.
        var art = LoadArt(game, end);
        if (!art.IsDone) yield return Wait.For(art);
        HideMatch();
        var veil = _stage.Picture(end.HasWon ? "results/veil-won" : "results/veil-lost", Host.View.Window.X, Host.View.Window.Y);
        _veil = veil.Object.Get<Area>();
        veil.Alpha = 0;
        _stage.Move(veil.TweenAlpha(1, FadeSeconds));
        Action? openStreak = HasStreak ? () => game.OpenPanel(new WinstreakPanelInfo(OnClickNext)) : null;
        var prizes = end.HasWon
            ? Object.Add(new WonResults(game, end, _stage, openStreak)).Show()
            : Object.Add(new LostResults(game, end, _stage, openStreak)).Show();
        AddBanner();
        _opponent = AddSide(end.Opponent, isOwn: false);
        AddSide(end.Player, isOwn: true);
        Run(ResultsMusic.Play(SoundManager.Of(Host), end.HasWon));
        yield return Wait.For(Run(prizes));
        AddButtons();
        yield return Wait.For(_stage.Counting);
        Finish();
    }

    /// <summary>Hides the HUD, the baskets and the balls, and moves the camera closer to the crowd.</summary>
    void HideMatch()
    {
        if (Host.Find<GameManager>() is not { } match) return;
        match.hudManager.Object.IsOn = false;
        match.animationManager.Object.IsOn = false;
        match.courtPack.PointAreas.Object.IsOn = false;
        match.courtPack.leftBasketPost.Object.IsOn = match.courtPack.rightBasketPost.Object.IsOn = false;
        match.worldSimulation.Object.IsOn = match.enemyWorldSimulation.Object.IsOn = false;
        match.EndDragTutorial();
        match.cameraController.MoveIn(FadeSeconds * 2);
    }

    void AddBanner()
    {
        var banner = _stage.Picture(end.HasWon ? "match/banner-win" : "match/banner-loss").OnSheet(960, 226);
        var title = banner.Object.Get<Area>().Words(
            end.HasWon ? "match_won" : end.IsClose ? "results_close" : "results_good_game",
            TextStyles.Heading with { Size = 92, OutlineWidth = 10, ShadowDrop = 7 });
        title.Sized(620, 110).Object.Position = Vector2.Zero;
        _stage.Pop(banner, 0.05f, 0.92f);
        if (end.IsForfeit) TellWhy();
    }

    /// <summary>Shows why the match ended early: the opponent left, or the player was away for too long.</summary>
    void TellWhy()
    {
        // After a loss the parasol is below the title, so place the text further down.
        var why = _stage.Part("Why", 544, 56).OnSheet(960, end.HasWon ? 344 : 826);
        why.Picture(Host.Art["kit/toast"].With(Look.Silhouette(Palette.Night))).Filling().Alpha = 0.62f;
        why.Words(end.HasWon ? new Wording("results_opponent_left", Parameter: end.Opponent.Name) : "results_away_too_long",
            ResultsStage.Line with { Size = 30 })
            .Filling(20, 6, 20, 6);
        _stage.Pop(why);
        if (end.HasWon) Run(WaveGoodbye());
    }

    /// <summary>Lets the court's animal fly to the opponent's plate and wave a handkerchief after them.</summary>
    IEnumerator<Wait> WaveGoodbye()
    {
        yield return _stage.Pause(0.5f);
        var animal = _stage.Picture(game.menuResourceManagement.GetAnimal(end.Court)).OnSheet(960, -120).Object;
        animal.Scale = new(1.05f);
        var hanky = animal.Get<Area>().Picture("results/hanky").Object;
        hanky.Position = new(-57, 60);
        yield return Wait.For(_stage.Move(animal.TweenPosition(DesignSheet.OnScreen(292, 120), 0.7f).Ease(Easing.InOutQuad)));
        hanky.TweenRotation(-24, 0.25f).Ease(Easing.InOutQuad).BackAndForth(6).InRealTime();
    }

    ContestantPlate AddSide(MatchEnd.Contestant who, bool isOwn) => _stage.Part(isOwn ? "Player" : "Opponent").Object.Add(
        new ContestantPlate(_stage, who, game.rgVDDataHolder.GetBallItemWithID(who.Ball)?.Name, isOwn, hasWon: isOwn == end.HasWon));

    void AddButtons()
    {
        // Each button has a parent of its own, because button texts with the same parent get the same font size.
        Continue = _stage.Part("Continue", 568, 144).OnSheet(end.Tournament is null ? 876 : 960, 960)
            .MainButton("continue", OnClickNext).Sized(568, 144);
        Continue.Object.FindBelow<Label>()!.Style = TextStyles.Button with { Size = 56 };
        Continue.IsMain = true;
        _stage.Pop(Continue);
        if (end.Quests is not [])
            _stage.Pop(_stage.Part("Quests", MatchQuestsTile.Width, MatchQuestsTile.Height).OnSheet(1616, 944)).Object
                .Add(new MatchQuestsTile(end.Quests)).Grow(0.3f);
        // Tournaments have no rematch, because the next opponent is always someone else.
        if (end.Tournament is null) AddRematch();
    }

    void AddRematch()
    {
        _rematch = _stage.Part("Rematch", 144, 144).OnSheet(1256, 960).SecondaryButton("rematch", OnRematchClick).Sized(144, 144);
        var face = _rematch.Face!.Get<Area>();
        var words = _rematch.Object.FindBelow<Label>()!.Filling(8, 94, 8, 18);
        words.Style = TextStyles.TextOnDark with { Size = 24, Weight = FontWeight.Bold };
        words.Wraps = false;
        face.Portrait(end.Opponent.Picture, 64, hasFrame: false).At(-6, 20);
        face.Picture("icons/again", 36, 36).At(28, 2);
        _stage.Pop(_rematch, 0.1f);
        if (end.IsForfeit) DisableRematch(end.HasWon ? null : new("results_away_too_long"));
        else if (PlayerVsPlayer.Find(Host) is { IsOver: false } session) _another = Object.Add(new Rematch(game, end, session, this));
        else Run(Leave());

        IEnumerator<Wait> Leave()
        {
            yield return Wait.RealSeconds(OpponentStays);
            DisableRematch(PlayerVsPlayer.Find(Host)?.OwnAbsence);
        }
    }

    /// <summary>
    /// Asks the opponent for a rematch, or says why that isn't possible. A bot never accepts: the alert says that the opponent has left.
    /// </summary>
    void OnRematchClick()
    {
        if (WhyNoRematch is null && _another is not null)
        {
            _another.Ask();
            return;
        }
        DisableRematch(PlayerVsPlayer.Find(Host)?.OwnAbsence);
        game.CreateAlert(new(WhyNoRematch!.Value, ["ok"]));
    }

    /// <summary>
    /// Darkens the rematch button, because a rematch is no longer possible. From then on, the button only shows an alert with the reason.
    /// Only the first call has an effect.
    /// </summary>
    /// <param name="why">The reason. Null if the opponent has left; then their face goes dark, too.</param>
    internal void DisableRematch(Wording? why)
    {
        if (WhyNoRematch is not null || _rematch is null) return;
        WhyNoRematch = why ?? "Alert_Opponent_left_Cannot_rematch";
        if (why is null) _opponent.GoDark();
        _rematch.Look = _rematch.Look! with { Color = ButtonLook.Disabled };
        var face = _rematch.Object.FindBelow<Portrait>()!.Sprite;
        face.Picture = face.Picture!.With(Look.Grey);
    }

    void Finish()
    {
        if (IsComplete) return;
        IsComplete = true;
        AfterCompletionOfAllAnims.Listeners?.Invoke();
        if (!_isLeaving && game.gameSessionManager is { NumberOfMatchesPlayed: > 2 } session
            && session.TutorialFinished(TutorialType.POWER_CARD))
            game.adManager.ShowRewardedVideoAd(end.HasWon);
    }

    /// <summary>
    /// Lets the back key leave the screen. Each press removes the handler, so register it again: the player may still decide to stay.
    /// </summary>
    void HearBackKey() => DisposeAtEnd(game.AndroidNativeHandle.Subscribe(nameof(RVGameOver), () =>
    {
        HearBackKey();
        OnClickNext();
    }));

    /// <summary>Leaves the screen. If a won box found no slot, the player must decide about it first.</summary>
    public void OnClickNext()
    {
        if (!_isLeaving && _another is not { IsAgreed: true }) DecideAboutBox(OnClickDone);
    }

    /// <summary>
    /// Lets the player decide about everything that a rematch would take from them: a lost win streak that they can still keep, and a won
    /// box that found no slot.
    /// </summary>
    internal void DecideBeforeRematch(Action decided, Action? undecided = null)
    {
        if (HasStreak && game.winStreak.Progress.CanRevive)
            StreakQuestion.Ask(game, this, () => DecideAboutBox(decided, undecided), undecided);
        else DecideAboutBox(decided, undecided);
    }

    /// <summary>
    /// Asks the player what to do with a won box that found no slot, because the next match would delete it. Without such a box, continues
    /// at once.
    /// </summary>
    void DecideAboutBox(Action decided, Action? undecided = null)
    {
        if (end.Box is not { slot_number: BoxesSessionInfo.NoSlot } box || _isBoxDecided) decided();
        else BoxQuestion.Ask(game, this, box, Go, undecided);

        void Go()
        {
            _isBoxDecided = true;
            decided();
        }
    }

    void OnClickDone()
    {
        if (_isLeaving) return;
        _isLeaving = true;
        Finish();
        PlayerVsPlayer.Find(Host)?.handleExitAfterMatch();
        game.LoadScene(RVConstants.SCENE.MAINMENU);
    }
}
