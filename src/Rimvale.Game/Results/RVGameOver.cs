using System.Globalization;
using static Rimvale.Game.WholeViewPanel;

namespace Rimvale.Game;

/// <summary>
/// The results of a match, over its court: what the player won, or a parasol in the rain. Everything arrives one after the other; a tap hurries it.
/// It only shows what is booked already, and leads home.
/// </summary>
public sealed class RVGameOver(MainGameHandler game, MatchEnd end) : Component, IPlace, IPointerDown
{
    // Real seconds.
    const float Evening = 0.4f;
    const float BetweenPrizes = 0.3f;
    const float CountStep = 0.1f;
    const int CountSteps = 10;
    const float CloserView = 0.93f;
    const float OpponentStays = 2;

    const float FaceSize = 97;

    /// <summary>The room for trophies and ball below a face, up to the screen's edge.</summary>
    const float StandingWidth = 380;

    static readonly TextStyle Prize = TextStyles.Heading with { Size = 64, Fill = Palette.Gold };
    static readonly TextStyle Line = TextStyles.TextOnDark with { Size = 26, Weight = FontWeight.SemiBold };

    static readonly string[] Art =
    [
        "icons/coin", "icons/trophy", "icons/cup", "icons/friends", "icons/crown", "icons/again", "kit/tile-dusk", "kit/button-main", "kit/button-main-pressed",
        "kit/button-secondary", "kit/button-secondary-pressed", "kit/button-disabled", "kit/presence-offline", "match/score-plate-own",
        "match/score-plate-opponent", "match/ball-shadow", "balls/light", "balls/light-large", "boxes/shadow", "boxes/glow",
    ];

    readonly List<Tween> _motions = [];
    Area _boxPlace = null!;
    Area? _veil;
    Particles? _rain;
    Area? _fire;
    Button? _continue;
    Button? _rematch;
    Portrait _opponentFace = null!;
    Rematch? _another;
    bool _hasOpponentLeft;
    bool _isBoxDecided;
    bool _isHurried;
    bool _isComplete;
    bool _isLeaving;

    /// <summary>Told when everything has arrived.</summary>
    public Signal<Action> AfterCompletionOfAllAnims { get; } = new();

    public Button? Continue => _continue;

    /// <summary>The opponent's face on its plate.</summary>
    internal SceneObject OpponentFace => _opponentFace.Object;

    /// <summary>Where the box stands that the match brought.</summary>
    public Area? BoxPlace { get; private set; }

    /// <summary>Whether everything has arrived.</summary>
    public bool IsComplete => _isComplete;

    /// <summary>Whether the match counts for the win streak, and there is one.</summary>
    bool HasStreak => end.friendly is null && game.winStreak.Status != WINSTREAK_STATUS.NO_WINSTREK && game.gameSessionManager.TutorialFinished(TutorialType.POWER_CARD);

    /// <summary>Gets its pictures ready, which can go on while the match's own banner is looked at.</summary>
    public static ArtLoad LoadArt(MainGameHandler game, MatchEnd end)
    {
        var art = game.Host.Art;
        string[] ending = end.hasWon
            ? ["match/banner-win", "results/veil-won", "results/prize-rays", .. Confetti.Names]
            : ["match/banner-loss", "results/veil-lost", "results/parasol", "results/rain"];
        var box = end.box is { } won ? game.commonBoxTextureManager.GetBoxMaterialInfo(won.box_type).Pictures : [];
        string[] names =
        [
            .. Art, .. ending, .. box, "results/face-own", "results/face-opponent", game.menuResourceManagement.GetAnimal(end.court),
            BallLook.Of(end.player.ball).Picture, BallLook.Of(end.opponent.ball).Picture,
        ];
        return art.Load([.. names.Select(name => art[name]), end.player.picture, end.opponent.picture]);
    }

    public static RVGameOver Open(MainGameHandler game, MatchEnd end)
    {
        var scene = game.Host.Scenes.Open[^1].Root;
        return scene.Screen(nameof(RVGameOver)).Object.Add(new RVGameOver(game, end));
    }

    public void OnPointerDown(Pointer pointer)
    {
        if (_isHurried) return;
        _isHurried = true;
        foreach (var motion in _motions) motion.Finish();
    }

    protected override void OnCreated()
    {
        Object.Get<Area>().TakesTouches = true;
        HearBackKey();
        Run(Begin());
        if (game.IsIn(TutorialType.POST_MATCH)) Object.Add(new WonBoxLesson(game, this));
    }

    /// <summary>The match's banner stays until all pictures are there: words without their plates and buttons are no results.</summary>
    IEnumerator<Wait> Begin()
    {
        var art = LoadArt(game, end);
        if (!art.IsDone) yield return Wait.For(art);
        Build();
    }

    void Build()
    {
        MakeRoom();
        var veil = this.Picture(end.hasWon ? "results/veil-won" : "results/veil-lost", Host.View.Window.X, Host.View.Window.Y);
        _veil = veil.Object.Get<Area>();
        veil.Alpha = 0;
        Keep(veil.TweenAlpha(1, Evening));
        if (end.hasWon) AddRays();
        else AddRain();
        AddBanner();
        AddSide(end.opponent, isOwn: false);
        AddSide(end.player, isOwn: true);
        var sounds = SoundManager.Of(Host);
        sounds.StopAllSounds();
        sounds.playMusic(end.hasWon ? SoundMusicId.SOUND_ID_SFX_RIMVALE_MUSIC_WIN : SoundMusicId.SOUND_ID_SFX_RIMVALE_MUSIC_LOOSE, 0.5f);
        Run(end.hasWon ? ShowPrizes() : ShowComfort());
    }

    protected override void OnFrame()
    {
        // Its light stays in the middle, whatever shape the window gets.
        if (_veil is not null && _veil.Size != Host.View.Window) _veil.SetSize(Host.View.Window);
    }

    /// <summary>The back key leads on. It takes who hears it off the way back, but a question may bring the player here again.</summary>
    void HearBackKey() => Keep(game.androidNativeHandle.Subscribe(nameof(RVGameOver), () =>
    {
        HearBackKey();
        OnClickNext();
    }));

    /// <summary>Asks for another match. Simulated opponents never stay for one.</summary>
    void OnRematchClick()
    {
        if (!_hasOpponentLeft && _another is not null)
        {
            DecideAboutBox(_another.Ask);
            return;
        }
        SendOpponentAway();
        var isAffordable = game.gameSessionManager.HudInfo.coins >= end.court.Cost[0].Coins;
        game.CreateAlert(new(isAffordable ? "Alert_Opponent_left_Cannot_rematch" : "Alert_Dont_Have_Enough_Coins", ["ok"]));
    }

    /// <summary>The opponent's face lies in the dark, and the button goes grey. A press still tells why.</summary>
    internal void SendOpponentAway()
    {
        if (_hasOpponentLeft || _rematch is null) return;
        _hasOpponentLeft = true;
        _opponentFace.Sprite.TweenColor(Color.FromHex("#6E6A93"), 0.4f).InRealTime();
        var dot = _opponentFace.Object.Parent!.Get<Area>().Picture("kit/presence-offline", 32, 32);
        dot.Object.Position = _opponentFace.Object.Position + new Vector2(36, -36);
        dot.Object.Scale = Vector2.Zero;
        dot.Object.TweenScale(1, 0.25f).Ease(Easing.OutBack).Delay(0.4f).InRealTime();
        _rematch!.Look = _rematch.Look! with { Color = ButtonLook.Disabled };
        var face = _rematch.Object.FindBelow<Portrait>()!.Sprite;
        face.Picture = face.Picture!.With(Look.Grey);
        face.Alpha = 0.6f;
    }

    /// <summary>Leaves. A box that found no slot is asked about first.</summary>
    public void OnClickNext()
    {
        if (!_isLeaving && _another is not { IsAgreed: true }) DecideAboutBox(OnClickDone);
    }

    /// <summary>Has the player decide what becomes of a box that found no slot, if there is one. It doesn't outlast the next match.</summary>
    internal void DecideAboutBox(Action decided, Action? undecided = null)
    {
        if (end.box is not { slot_number: BoxesSessionInfo.NoSlot } box || _isBoxDecided) decided();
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

    /// <summary>Hides what belongs to play, and moves in on the crowd.</summary>
    void MakeRoom()
    {
        if (Host.Find<GameManager>() is not { } match) return;
        match.hudManager.Object.IsOn = false;
        match.animationManager.Object.IsOn = false;
        match.courtPack.HidePointAreaUI();
        match.courtPack.leftBasketPost.Object.IsOn = match.courtPack.rightBasketPost.Object.IsOn = false;
        match.worldSimulation.HideBalls();
        match.enemyWorldSimulation.HideBalls();
        var camera = match.cameraController.camera;
        camera.Object.TweenNumber(camera.Width, camera.Width * CloserView, Evening * 2, width => camera.Width = width).Ease(Easing.OutCubic).InRealTime();
    }

    /// <summary>Lets something move in real time, unless the player is in a hurry.</summary>
    Tween Keep(Tween motion)
    {
        motion.InRealTime();
        if (_isHurried) motion.Finish();
        else _motions.Add(motion);
        return motion;
    }

    /// <summary>Lets something pop up where it stands.</summary>
    T Pop<T>(T it, float delay = 0, float scale = 1) where T : Component
    {
        it.Object.Scale = Vector2.Zero;
        Keep(it.Object.TweenScale(scale, 0.35f).Ease(Easing.OutBack).Delay(delay));
        return it;
    }

    Wait Pause(float seconds)
    {
        var until = Clock.RealNow + seconds;
        return Wait.Until(() => _isHurried || Clock.RealNow >= until);
    }

    void AddRays()
    {
        var rays = this.Picture("results/prize-rays");
        rays.Object.Position = Place(960, 560);
        rays.Object.TweenRotation(360, 60).Loop().InRealTime();
        Pop(rays);
    }

    void AddRain()
    {
        var rain = Object.Add("Rain");
        rain.Position = new(160, 620);
        _rain = rain.Add(new Particles
        {
            Pictures = [Host.Art["results/rain"]], IsInRealTime = true, Loops = true, Rate = 70, Room = new(2300, 10), Direction = 258, Speed = (1300, 1600),
            Life = (0.9f, 1), Size = (0.6f, 1.2f),
        });
    }

    void AddBanner()
    {
        var banner = this.Picture(end.hasWon ? "match/banner-win" : "match/banner-loss");
        banner.Object.Position = Place(960, 226);
        var title = banner.Object.Get<Area>().Words(
            end.hasWon ? "match_won" : end.isClose ? "results_close" : "results_good_game", TextStyles.Heading with { Size = 92, OutlineWidth = 10, ShadowDrop = 7 });
        title.Sized(620, 110);
        title.Object.Position = Vector2.Zero;
        Pop(banner, 0.05f, 0.92f);
        if (end.isForfeit) TellWhy();
    }

    /// <summary>Nobody has seen the end of a match that somebody left.</summary>
    void TellWhy()
    {
        // After a loss the parasol stands below the title.
        var why = this.Part("Why", 544, 56).At(0, 540 - (end.hasWon ? 344 : 826));
        why.Picture(Host.Art["kit/toast"].With(Look.Silhouette(Palette.Night))).Filling().Alpha = 0.62f;
        why.Words(end.hasWon ? new Wording("results_opponent_left", Parameter: end.opponent.name) : "results_away_too_long", Line with { Size = 30 }).Filling(20, 6, 20, 6);
        Pop(why);
        if (end.hasWon) Run(WaveGoodbye());
    }

    /// <summary>The court's animal flies to the plate of whoever had to go, and waves after them.</summary>
    IEnumerator<Wait> WaveGoodbye()
    {
        yield return Pause(0.5f);
        var animal = this.Picture(game.menuResourceManagement.GetAnimal(end.court)).Object;
        (animal.Position, animal.Scale) = (Place(960, -120), new(1.05f));
        var hanky = animal.Get<Area>().Picture("results/hanky").Object;
        hanky.Position = new(-57, 60);
        yield return Wait.For(Keep(animal.TweenPosition(Place(292, 120), 0.7f).Ease(Easing.InOutQuad)));
        hanky.TweenRotation(-24, 0.25f).Ease(Easing.InOutQuad).BackAndForth(6).InRealTime();
    }

    /// <summary>A side's face, score, name, trophies and ball.</summary>
    void AddSide(MatchEnd.Contestant who, bool isOwn)
    {
        var side = this.Part(isOwn ? "Player" : "Opponent");
        var outward = isOwn ? 1 : -1;
        side.Object.Position = new(outward * 1200, 0);
        Keep(side.Object.TweenPosition(Vector2.Zero, 0.35f).Ease(Easing.OutCubic));
        side.Picture(isOwn ? "match/score-plate-own" : "match/score-plate-opponent").Object.Position = new(outward * 710, 364);
        side.Text($"{who.score}", TextStyles.Heading with { Size = 60 }).Sized(150, 80).At(outward * 692, 364);
        side.Picture(isOwn ? "results/face-own" : "results/face-opponent").Object.Position = new(outward * 848, 364);
        var face = side.Portrait(who.picture, FaceSize, hasFrame: false);
        face.Object.Position = new(outward * 848, 364);
        if (!isOwn) _opponentFace = face;
        side.Text(who.name, TextStyles.TextOnDark with { Weight = FontWeight.Bold }).Sized(360, 40).At(outward * 753, 271);
        AddStanding(side, who, outward * 753);
        if (isOwn != end.hasWon) return;
        var crown = side.Picture("icons/crown", 80, 80);
        crown.Object.Position = new(outward * 882, 430);
        crown.Object.Rotation = -18 * outward;
        Pop(crown, 0.4f);
    }

    void AddStanding(Area side, MatchEnd.Contestant who, float x)
    {
        var row = side.Part("Standing", 360, 44).At(x, 231);
        var trophies = row.Text(who.trophies.ToString("N0", CultureInfo.CurrentCulture), Line);
        var ball = row.Text(game.rgVDDataHolder.GetBallItemWithID(who.ball)?.Name ?? "", Line);
        var cup = trophies.Measure().X;
        var name = MathF.Min(ball.Measure().X, StandingWidth - (38 + 8 + cup + 26 + 36 + 8));
        var left = -(38 + 8 + cup + 26 + 36 + 8 + name) / 2;
        row.Picture("icons/trophy", 38, 38).At(left + 19, 0);
        trophies.Sized(cup + 2, 36).At(left + 46 + cup / 2, 0);
        left += 46 + cup + 26;
        BallPicture.Draw(row.Part("Ball", 36, 36).At(left + 18, 0), who.ball, 36);
        ball.Sized(name + 2, 36).At(left + 44 + name / 2, 0);
    }

    IEnumerator<Wait> ShowPrizes()
    {
        yield return Pause(0.5f);
        Object.FireConfetti(-900, (55, 80), [(0, 40), (0.5f, 30)], seconds: 1);
        Object.FireConfetti(900, (100, 125), [(0, 40), (0.5f, 30)], seconds: 1);
        AddLateConfetti();
        // The pot.
        _ = AddShadow(548, 738, 300);
        foreach (var (x, y, size) in new[] { (482, 682, 115f), (614, 682, 115), (548, 660, 162) }) Pop(this.Picture("icons/coin", size, size)).Object.Position = Place(x, y);
        var coins = this.Text("+0", Prize).Sized(320, 80).At(548 - 960, 540 - 780);
        // The purse grows by what the other one paid, and after the first match by a gift.
        AddLine(end.coins < end.pot ? "results_fee_back" : end.coins > end.pot ? "results_pot_and_gift" : "results_pot", 548);
        // Both paid into it.
        SendCoins(Place(112, 176), Place(548, 660));
        SendCoins(Place(1808, 176), Place(548, 660));
        var counting = Run(CountCoins(coins, end.coins));
        yield return Pause(BetweenPrizes);

        if (end.box is not null)
        {
            AddBox(end.box);
            yield return Pause(BetweenPrizes);
        }
        AddTrophies();
        yield return Pause(BetweenPrizes);
        if (HasStreak && game.winStreak is { Wins: > 0, IsOver: false })
        {
            var streak = this.Part("Streak", MatchStreakTile.Width, MatchStreakTile.Height).At(304 - 960, 540 - 944);
            Pop(streak).Object.Add(new MatchStreakTile(game, OpenStreak)).Light(0.3f);
            yield return Pause(BetweenPrizes);
        }
        AddButtons();
        yield return Wait.For(counting);
        Finish();
    }

    IEnumerator<Wait> CountCoins(Label coins, long sum)
    {
        SoundManager.Of(Host).playSound(SoundId.SOUND_ID_WINNER_COINS_RIGHT_TO_LEFT);
        // What is left over comes with the last step.
        for (var step = 1; step <= CountSteps; step++)
        {
            yield return Pause(CountStep);
            coins.Text = $"+{Write(sum * step / CountSteps)}";
        }
        coins.Object.PunchScale(new(0.2f), 0.3f, swings: 1).InRealTime();
    }

    /// <summary>Lets some coins fly from one place to another.</summary>
    void SendCoins(Vector2 from, Vector2 to)
    {
        for (var i = 0; i < 6; i++)
        {
            var coin = this.Picture("icons/coin", 64, 64);
            coin.Object.Position = from;
            coin.Object.Scale = Vector2.Zero;
            Keep(coin.Object.TweenScale(1, 0.15f).Delay(0.12f * i));
            Keep(coin.Object.TweenPosition(to, 0.5f).Ease(Easing.InOutQuad).Delay(0.12f * i)).Then(coin.Object.Destroy);
        }
    }

    /// <summary>A little goes on falling as long as the player looks.</summary>
    void AddLateConfetti()
    {
        var sky = Object.Add("LateConfetti");
        sky.Position = new(0, 600);
        sky.Add(new Particles
        {
            Pictures = Confetti.PicturesOf(Host),
            IsInRealTime = true, Loops = true, Rate = 5, Room = new(1900, 10), Direction = 270, Speed = (110, 190), Life = (7, 9),
            Rotation = (0, 360), Spin = (-120, 120),
        });
    }

    /// <summary>The court's animal wants to know what is in the box.</summary>
    void AddGuest(BoxesSessionInfo box, BoxModel model)
    {
        const float Size = 1.2f;
        var guest = this.Picture(game.menuResourceManagement.GetAnimal(end.court)).Object;
        (guest.Position, guest.Scale) = (Place(1500, -80), new(-Size, Size));
        var top = Place(950, 740) + game.commonBoxTextureManager.GetBoxMaterialInfo(box.box_type).Top * model.Object.Scale;
        Keep(guest.TweenPosition(top, 0.8f).Ease(Easing.InOutQuad).Delay(0.2f)).Then(() => model.Squash(1));
    }

    void AddBox(BoxesSessionInfo box)
    {
        AddShadow(960, 738, 360);
        _boxPlace = this.Part("BoxPlace");
        var model = BuildBox(box, isGrey: !box.HasContents());
        var place = model.Object.Position;
        model.Object.Position = place with { Y = 700 };
        Keep(model.Object.TweenPosition(place, 0.35f).Ease(Easing.InQuad)).Then(() => Land(model));
        if (box.HasContents()) TellAbout(box, model);
        else Run(AwaitContents(box, model));
    }

    BoxModel BuildBox(BoxesSessionInfo box, bool isGrey)
    {
        var look = game.commonBoxTextureManager.GetBoxMaterialInfo(box.box_type);
        var model = BoxModel.Build(_boxPlace, look, $"{end.court.Index + 1}", isGrey);
        model.Object.Scale = new(look.StageScale * 0.8f);
        model.Object.Position = Place(950, 740);
        return model;
    }

    void Land(BoxModel model)
    {
        model.Squash(3);
        Host.Sound.Effects.Play(Sounds.BoxLands.Next);
    }

    /// <summary>Until the server has told what is in it, the box has no colours and no name.</summary>
    IEnumerator<Wait> AwaitContents(BoxesSessionInfo box, BoxModel grey)
    {
        const float WobbleSeconds = 0.8f;
        var spinner = this.Spinner().Object;
        (spinner.Position, spinner.Scale) = (Place(960, 796), new(0.6f));
        while (!box.HasContents())
        {
            var next = Clock.RealNow + WobbleSeconds;
            yield return Wait.Until(() => box.HasContents() || Clock.RealNow >= next);
            grey.Rattle(0.4f);
        }
        spinner.Destroy();
        grey.Object.Destroy();
        var model = BuildBox(box, isGrey: false);
        Land(model);
        TellAbout(box, model);
    }

    void TellAbout(BoxesSessionInfo box, BoxModel model)
    {
        this.Text(game.commonBoxTextureManager.GetRewardBoxName(box.box_type), TextStyles.Heading with { Size = 44 }).Sized(420, 60).At(0, 540 - 780);
        var isHomeless = box.slot_number == BoxesSessionInfo.NoSlot;
        var wait = isHomeless ? game.GetText("results_no_slot")
            : LocalizationManager.Of(Host).GetTextWithOneParameter("results_to_open", Utilities.GetShortTime(box.GetSecondsLeft(game.serverTimer.ServerTimeStamp)));
        this.Text(wait, Line).Sized(400, 40).At(0, 540 - 828);
        // It can't be everywhere.
        if (!end.isForfeit) AddGuest(box, model);
        var press = BoxPlace = this.Part("Box", 440, 440).At(0, 540 - 632);
        press.Pressable(() => game.OpenPanel(new BoxInfoUIHandler(box.box_type, box.entity_id, model.Object)));
    }

    void AddTrophies()
    {
        _ = AddShadow(1372, 738, 260);
        if (end.tournament is { } cup)
        {
            Pop(this.Picture("icons/cup", 200, 200)).Object.Position = Place(1372, 648);
            this.Text($"+{cup.Points}", Prize).Sized(320, 80).At(1372 - 960, 540 - 780);
            this.Text(cup.Name, Line).Sized(420, 40).At(1372 - 960, 540 - 828);
            return;
        }
        if (end.friendly is { } wins)
        {
            Pop(this.Picture("icons/friends", 200, 200)).Object.Position = Place(1372, 648);
            this.Text($"{wins.Own}–{wins.Friend}", Prize).Sized(320, 80).At(1372 - 960, 540 - 780);
            this.Words(new("results_between_friends", Parameter: end.opponent.name), Line).Sized(420, 40).At(1372 - 960, 540 - 828);
            return;
        }
        Pop(this.Picture("icons/trophy", 200, 200)).Object.Position = Place(1372, 648);
        if (end.trophies > 0) this.Text($"+{end.trophies}", Prize).Sized(320, 80).At(1372 - 960, 540 - 780);
        else this.Words("results_mastered", TextStyles.Heading with { Size = 40 }).Sized(360, 60).At(1372 - 960, 540 - 780);
        this.Words(new("menu_court", Parameter: new object[] { end.court.Index + 1, end.court.Name }), Line).Sized(420, 40).At(1372 - 960, 540 - 828);
    }

    /// <summary>A parasol in the rain, and what went well all the same.</summary>
    IEnumerator<Wait> ShowComfort()
    {
        yield return Pause(0.3f);
        _ = AddShadow(960, 746, 680);
        var parasol = this.Picture("results/parasol");
        parasol.Object.Position = Place(960, 748);
        Pop(parasol);
        yield return Pause(BetweenPrizes);
        var animal = this.Picture(game.menuResourceManagement.GetAnimal(end.court));
        if (HasStreak && game.winStreak.Progress.CanRevive)
        {
            _fire = this.Part("Streak");
            Listen(game.winStreak.onChanged, ShowFire);
            ShowFire();
        }
        else
        {
            AddHits();
        }
        animal.Object.Position = Place(200, 752);
        animal.Object.Scale = new(-1.3f, 1.3f);
        Keep(animal.Object.TweenPosition(Place(660, 752), 0.9f).Ease(Easing.OutQuad));
        AddLoss(hasVideo: game.gameSessionManager.TutorialFinished(TutorialType.ALL) && game.adManager.IsRewardVideoAvilable);
        AddButtons();
        // The winner gets the pot.
        var coin = this.Picture("icons/coin", 52, 52);
        coin.Object.Position = Place(144, 367);
        var pot = this.Text("+0", Prize with { Size = 48 }).Sized(220, 64);
        pot.Align = Align.Start;
        pot.Object.Position = Place(290, 367);
        SendCoins(Place(304, 944), Place(144, 367));
        yield return Wait.For(Run(CountCoins(pot, end.pot)));
        Finish();
    }

    /// <summary>Where nothing burns, the ball lies in the dry, beside what went well.</summary>
    void AddHits()
    {
        BallPicture.Draw(Pop(this.Part("Ball", 150, 150).At(850 - 960, 540 - 676)), end.player.ball, 150);
        if (end.made == 0)
        {
            this.Words("results_none_made", TextStyles.Heading with { Size = 44, Fill = Palette.Gold }).Sized(300, 130).At(1130 - 960, 540 - 650).Wraps = true;
        }
        else
        {
            this.Text($"{end.made}/{end.thrown}", TextStyles.Heading with { Size = 72, Fill = Palette.Gold }).Sized(300, 90).At(1130 - 960, 540 - 620);
            this.Words("results_made", Line).Sized(320, 40).At(1130 - 960, 540 - 680);
        }
    }

    /// <summary>The wins of the streak, which the player can keep.</summary>
    void ShowFire()
    {
        var streak = game.winStreak;
        var isSaved = streak.Wins > 0;
        foreach (var old in _fire!.Object.Children.ToArray()) old.Destroy();
        if (isSaved) _rain!.Stop();
        // The player may have let them go.
        else if (!streak.Progress.CanRevive)
        {
            AddHits();
            return;
        }
        var flame = _fire.Part("Flame", 150, 200).At(842 - 960, 540 - 648);
        flame.Pressable(OpenStreak);
        flame.Picture("icons/flame").At(0, 0).Object.Scale = new(2.25f);
        flame.Text(streak.Progress.main_win_streak_progress.ToString(CultureInfo.CurrentCulture), TextStyles.Heading with { Size = 64 }).Sized(140, 80).At(0, -42);
        Pop(flame);
        _fire.Words("streak", TextStyles.Heading with { Size = 38 }).Sized(300, 56).At(1144 - 960, 540 - 582);
        if (isSaved)
        {
            _fire.Words("results_streak_saved", TextStyles.Heading with { Size = 44, Fill = Palette.Gold }).Sized(220, 60).At(1120 - 960, 540 - 668);
            Pop(_fire.Picture("kit/done", 64, 64).At(1262 - 960, 540 - 668));
            return;
        }
        var keep = _fire.Part("Keep", 272, 104).At(1144 - 960, 540 - 672).ConfirmButton("streak_keep_it", OpenStreak).Sized(272, 104);
        keep.Object.FindBelow<Label>()!.Style = TextStyles.Button with { Size = 42 };
        Pop(keep);
    }

    void OpenStreak() => game.OpenPanel(new WinstreakPanelInfo(OnClickNext));

    /// <summary>What the match cost; what it didn't isn't mentioned. Below may be a way to some coins.</summary>
    void AddLoss(bool hasVideo)
    {
        var lost = new[] { ("icons/trophy", end.trophies), ("icons/coin", end.coins), ("icons/cup", end.tournament?.Points ?? 0) }.Where(static what => what.Item2 > 0).ToArray();
        if (lost is [] && !hasVideo) return;
        var isLow = lost.Length < 2 && !hasVideo;
        var loss = this.Part("Loss", 512, isLow ? 104 : 176).At(304 - 960, 540 - 944);
        loss.Picture("kit/tile-dusk").Filling();
        foreach (var (place, (icon, amount)) in lost.Index())
        {
            var (x, y) = isLow ? (32, 2) : hasVideo ? (32 + 230 * place, 44) : (32, 36 - 72 * place);
            loss.Picture(icon, 56, 56).AtLeft(x, y);
            loss.Text($"−{Write(amount)}", TextStyles.Heading with { Size = 40, Fill = Color.FromHex("#FF9DB4") }).Sized(150, 56).AtLeft(x + 72, y).Align = Align.Start;
        }
        if (lost.Length < 2 || !hasVideo)
            loss.Words(new("menu_court", Parameter: new object[] { end.court.Index + 1, end.court.Name }), Line).Sized(240, 40).AtRight(24, isLow ? 2 : hasVideo ? 44 : 36).Align = Align.End;
        if (hasVideo) AddVideo(loss);
        Pop(loss);
    }

    /// <summary>A video pays some coins, once, and whether it is seen to its end or not.</summary>
    void AddVideo(Area loss)
    {
        var button = loss.SecondaryButton("watch", () => game.adManager.ShowRewardVideo(AdPlacement.OnGameLost, Answer<bool>(_ =>
        {
            loss.Object.Destroy();
            AddLoss(hasVideo: false);
        }))).Sized(448, 76).At(0, -34);
        var face = button.Face!.Get<Area>();
        var words = button.Face!.FindBelow<Label>()!.Filling(84, 8, 196, 14);
        words.Style = TextStyles.Button with { Size = 36 };
        face.Picture("icons/video", 56, 56).At(-169, 2);
        face.Picture("icons/coin", 56, 56).At(72, 2);
        var pay = game.rgVDDataHolder.GetVideoReward(VideoRewardTypeEnum.COINS, game.gameSessionManager.Rooms.Count).Coins;
        face.Text($"+{Write(pay)}", TextStyles.Button with { Size = 36 }).Sized(110, 52).At(158, 2);
    }

    void AddButtons()
    {
        // On parts of their own, for texts on one thing shrink together.
        _continue = this.Part("Continue", 568, 144).At(end.tournament is null ? 876 - 960 : 0, 540 - 960).MainButton("continue", OnClickNext).Sized(568, 144);
        _continue.Object.FindBelow<Label>()!.Style = TextStyles.Button with { Size = 56 };
        Pop(_continue);
        if (end.quests is not []) Pop(this.Part("Quests", MatchQuestsTile.Width, MatchQuestsTile.Height).At(1616 - 960, 540 - 944)).Object.Add(new MatchQuestsTile(end.quests)).Grow(0.3f);
        // In a tournament, everybody meets somebody else next.
        if (end.tournament is null) AddRematch();
    }

    void AddRematch()
    {
        var rematch = _rematch = this.Part("Rematch", 144, 144).At(1256 - 960, 540 - 960).SecondaryButton("rematch", OnRematchClick).Sized(144, 144);
        var face = rematch.Face!.Get<Area>();
        var words = rematch.Object.FindBelow<Label>()!.Filling(8, 94, 8, 18);
        words.Style = TextStyles.TextOnDark with { Size = 24, Weight = FontWeight.Bold };
        words.Wraps = false;
        face.Portrait(end.opponent.picture, 64, hasFrame: false).At(-6, 20);
        face.Picture("icons/again", 36, 36).At(28, 2);
        Pop(rematch, 0.1f);
        if (end.isForfeit) SendOpponentAway();
        else if (PlayerVsPlayer.Find(Host) is { IsOver: false } session) _another = Object.Add(new Rematch(game, end, session, this));
        else Run(Leave());

        IEnumerator<Wait> Leave()
        {
            yield return Wait.RealSeconds(OpponentStays);
            SendOpponentAway();
        }
    }

    void Finish()
    {
        if (_isComplete) return;
        _isComplete = _isHurried = true;
        AfterCompletionOfAllAnims.Tell?.Invoke();
        if (!_isLeaving && game.gameSessionManager is { NumberOfMatchesPlayed: > 2 } session && session.TutorialFinished(TutorialType.POWER_CARD))
            game.adManager.ShowRewardedVideoAd(end.hasWon);
    }

    Sprite AddShadow(float x, float y, float width)
    {
        var shadow = this.Picture("match/ball-shadow", width, 36);
        shadow.Object.Position = Place(x, y);
        return shadow;
    }

    void AddLine(string words, float x) => this.Words(words, Line).Sized(420, 40).At(x - 960, 540 - 828);

    static string Write(long coins) => Utilities.GetCoinsAndCashWithUSFormat(coins);
}
