namespace Rimvale.Game;

/// <summary>
/// The screen with all leagues on a mountain, the highest at the top. A pin shows the player's league. If a week has moved the player to
/// another league, the pin goes there first, and then the player can open the box that they won, if any.
/// </summary>
/// <param name="from">The id of the league that the player has left, to show how the pin moves. Empty if nothing has changed.</param>
public sealed class LeagueDivisionsManager(string from = "") : WholeViewPanel
{
    // Durations, in real seconds.
    const float ArriveSeconds = 0.15f;
    const float DropSeconds = 0.3f;
    const float HopSeconds = 1;
    const float Patience = 5;

    /// <summary>How far the steps of the path are from each other, in points.</summary>
    const float StepPitch = 32;

    const float Prize = 672;
    const float PrizeFoot = -290;

    /// <summary>
    /// The positions of the leagues on the design sheet, from the lowest to the highest league. The pin must not hide a name in the row
    /// above it.
    /// </summary>
    static readonly Vector2[] Places = [new(168, 884), new(440, 890), new(1024, 890), new(1240, 736), new(900, 664), new(560, 712),
        new(748, 484), new(1124, 464), new(960, 232)];

    static readonly Color Reached = Color.FromHex("#FFE1BF");
    static readonly Color Ahead = Color.FromHex("#B9A8E6").WithAlpha(0.8f);
    static readonly Color Percent = Color.FromHex("#D9CCF7");

    readonly List<LeagueSpot> _spots = [];
    readonly List<(Sprite Step, int League)> _steps = [];
    Area _sheet = null!;
    Tint _light = null!;
    Sprite _shine = null!;
    Area _pin = null!;
    int _own;
    int _start;
    Button? _open;
    Sprite? _spinner;
    double _since;
    bool _isPrizeShown;

    /// <summary>The button that opens the box or closes the screen after a change of league. Null until it appears.</summary>
    public Button? MainButton => _open;

    protected internal override float Darkness => 0;

    // After a change of league, the back key works only once the close button is shown. So the player can't leave a box behind by accident.
    protected override bool ClosesWithBack => !HasMoved || _open is not null && game.LeagueRewards.Next is null;

    List<LeaguesInfo> Leagues => game.rgVDDataHolder.leaguesModel.leaguesInfo;

    bool HasMoved => _own != _start;

    bool IsUp => _own > _start;

    protected override void OnCreated()
    {
        base.OnCreated();
        _own = Math.Clamp(Leagues.FindIndex(league => league.League_Id == game.league.currentLeagueId), 0, Places.Length - 1);
        _start = Leagues.FindIndex(league => league.League_Id == from) is >= 0 and var start ? Math.Min(start, Places.Length - 1) : _own;
        _sheet = this.Part("Sheet", View.Size.X, View.Size.Y);
        _light = _sheet.Object.Add(new Tint { Alpha = 0 });
        AddLand();
        AddPath();
        _shine = _sheet.Picture("leagues/shine");
        _shine.Object.Scale = new(0.7f);
        _shine.Object.TweenRotation(-360, 90).Loop().InRealTime();
        for (var i = 0; i < Math.Min(Leagues.Count, Places.Length); i++)
        {
            var spot = _sheet.Part(Leagues[i].League_Name).Object.Add(new LeagueSpot(game, Leagues[i], ShortName(Leagues[i]), Percent));
            spot.Object.Position = At(Places[i]);
            _spots.Add(spot);
        }
        _pin = _sheet.Part("Pin", 1, 1);
        _pin.Picture("leagues/pin").Object.Position = Vector2.Zero;
        var face = _pin.Part("Face").Object.Add(new PlayerFace(game, 89));
        face.Object.Position = new(0, 78);
        face.ShowOwn();
        if (HasMoved) AddNews();
        else AddTitle();
        MarkOwn(_start);
    }

    protected override void OnStarted()
    {
        _pin.Object.IsOn = false;
        Run(Arrive());
    }

    protected override void OnFrame()
    {
        if (_spinner is null || _isPrizeShown) return;
        if (!game.LeagueRewards.IsAsking) ShowPrize();
        // If the server is slow, offer to close the screen. The box then opens at home.
        else if (_open is null && Clock.RealNow - _since > Patience) AddButton("close", OnClose);
    }

    static Vector2 At(Vector2 sheet) => Place(sheet.X, sheet.Y);

    /// <summary>Returns the part of the league's name that the other leagues' names don't share.</summary>
    string ShortName(LeaguesInfo league) =>
        string.Join(' ',
            league.League_Name.Split(' ').Where(word => !Leagues.TrueForAll(other => other.League_Name.Split(' ').Contains(word))));

    /// <summary>Returns a position on the path from a league to the next one. The path is steeper at its lower end.</summary>
    static Vector2 Between(int league, float part)
    {
        var (a, b) = (Places[league], Places[league + 1]);
        var bend = b.Y < a.Y ? 1 - (1 - part) * (1 - part) : part * part;
        return new(float.Lerp(a.X, b.X, part), float.Lerp(a.Y, b.Y, bend));
    }

    /// <summary>Adds the background: the main menu's landscape, with the mountain in front. It fills windows of every shape.</summary>
    void AddLand()
    {
        const float Top = 0;
        const float Bottom = 1080;
        // The lower edge of the mountain. The image has the colour of the ground there.
        const float Foot = 1400;
        var (sky, ground, shade) = (Color.FromHex("#24215E"), Color.FromHex("#4E8C7C"), Color.FromHex("#1B1850"));
        _sheet.Part("Touches", View.Cover.X, View.Cover.Y).TakesTouches = true;
        Cover(-View.Cover.Y, Bottom / 2, sky, sky);
        Cover(Bottom / 2, View.Cover.Y, ground, ground);
        foreach (var (picture, down) in ((string, float)[])[("home/sky", 0), ("home/mountains", 100),
            ("home/town", 170), ("home/court", 170)])
            AddLand(_sheet, picture, down);
        _sheet.Picture("leagues/mountain").Object.Position = At(Vector2.Zero);
        // High windows show more ground. Let it overlap the image a little, so that no gap is visible.
        Cover(Foot - 4, View.Cover.Y, ground, ground);
        Cover(-View.Cover.Y, View.Cover.Y, Palette.Night.WithAlpha(0.2f), Palette.Night.WithAlpha(0.2f));
        Cover(-View.Cover.Y, Top, shade.WithAlpha(0.75f), shade.WithAlpha(0.75f));
        Cover(Top, 220, shade.WithAlpha(0.75f), shade.WithAlpha(0));
        // A box whose upper colour is fully transparent wouldn't be drawn.
        Cover(720, Bottom, shade.WithAlpha(0.01f), shade.WithAlpha(0.55f));
        Cover(Bottom, View.Cover.Y, shade.WithAlpha(0.55f), shade.WithAlpha(0.55f));

        void Cover(float from, float to, Color upper, Color lower)
        {
            var part = _sheet.Part("Color", View.Cover.X, to - from);
            part.Object.Position = At(new(View.Size.X / 2, (from + to) / 2));
            part.Object.Add(new Box { Color = upper, LowerColor = lower });
        }
    }

    void AddPath()
    {
        for (var league = 0; league + 1 < Places.Length; league++)
        {
            var count = (int)MathF.Round(Vector2.Distance(Places[league], Places[league + 1]) / StepPitch);
            for (var i = 1; i < count; i++)
            {
                var step = _sheet.Picture("leagues/step");
                step.Object.Position = At(Between(league, (float)i / count));
                _steps.Add((step, league));
            }
        }
    }

    void AddTitle()
    {
        _sheet.SquareButton("icons/chevron-left", "secondary", OnClose).AtTopLeft(56, 24).IsCloseButton = true;
        Write("all_leagues", 56, 156, 64, "league_all_line", 156, 126);
        var goat = _sheet.Picture("home/goat");
        goat.Object.Position = At(new(1618, 716));
        Run(LookRound());

        IEnumerator<Wait> LookRound()
        {
            while (true)
            {
                yield return Wait.RealSeconds(3 + 5 * Host.Random.NextSingle());
                goat.Object.TweenScale(new Vector2(-goat.Object.Scale.X, 1), 0.25f).Ease(Easing.InOutQuad).InRealTime();
            }
        }
    }

    void AddNews()
    {
        // The lowest league has no bonus yet. In that case, tell the player about the next league that has one.
        var line = Leagues.Skip(_own).FirstOrDefault(static league => league.HasBonus) is { } best
            ? new Wording(best == Leagues[_own] ? "league_bonus_line" : "league_bonus_ahead",
                Parameter: new object[] { best.League_Name, best.Bonus_CardsBalls })
            : "";
        Write(IsUp ? "league_moved_up" : "league_moved_down", 72, 72, 76, line, 76, game.league.EndedWeek is null ? 142 : 202);
        if (game.league.EndedWeek is { } week) WritePlace(week);
        var sign = _pin.Part("Sign", 80, 88);
        (sign.Object.Position, sign.Object.Scale) = (new(52, 114), new(0.56f));
        sign.Picture(IsUp ? "kit/round-confirm" : "kit/round-danger").Filling();
        sign.Picture(IsUp ? "icons/arrow-up" : "icons/arrow-down", 60, 60).At(0, 4);
    }

    /// <summary>Shows the rank at which the player finished the week.</summary>
    void WritePlace(LeagueWeek week)
    {
        var line = _sheet.Words(new("league_place", Parameter: new object[] { Ordinal.Write(Host, week.place), week.players }),
            TextStyles.Heading with { Size = 44, Fill = Palette.Gold });
        line.Sized(900, 62).AtTopLeft(74, 114).Align = Align.Start;
    }

    void Write(Wording title, float size, float left, float middle, Wording line, float lineLeft, float lineMiddle)
    {
        var heading = _sheet.Words(title, TextStyles.Heading with { Size = size }).Sized(900, size * 1.4f)
            .AtTopLeft(left, middle - size * 0.7f);
        var text = _sheet.Words(line, TextStyles.TextOnDark with { Weight = FontWeight.SemiBold }).Sized(900, 40)
            .AtTopLeft(lineLeft, lineMiddle - 20);
        heading.Align = text.Align = Align.Start;
    }

    /// <summary>Marks a league as the player's, and the path up to it as completed.</summary>
    void MarkOwn(int place)
    {
        for (var i = 0; i < _spots.Count; i++) _spots[i].Show(i == place);
        foreach (var (step, league) in _steps)
        {
            step.Color = league < place ? Reached : Ahead;
            step.Object.Scale = new(league < place ? 1 : 0.875f);
        }
        _shine.Object.Position = At(Places[place]);
    }

    /// <summary>
    /// Returns the pin's position above a point of the path, high enough to stand on the enlarged badge of the player's league.
    /// </summary>
    static Vector2 PinAt(Vector2 sheet) => At(sheet) + new Vector2(0, 54);

    /// <summary>
    /// Shows everything at once, and then drops the pin on the player's league. If that has changed, the pin lands on the previous league
    /// and moves from there.
    /// </summary>
    IEnumerator<Wait> Arrive()
    {
        yield return Wait.For(LoadPictures());
        _light.TweenAlpha(1, ArriveSeconds).InRealTime();
        yield return Wait.RealSeconds(ArriveSeconds);
        Drop(PinAt(Places[_start]));
        if (HasMoved) Run(Move());
    }

    IEnumerator<Wait> Move()
    {
        yield return Wait.RealSeconds(DropSeconds + 0.3f);
        var (way, hops) = (Math.Abs(_own - _start), 4 * Math.Abs(_own - _start));
        yield return Wait.For(_pin.Object.TweenNumber(0, way, HopSeconds, gone =>
        {
            var place = _start + (IsUp ? gone : -gone);
            var league = Math.Clamp((int)place, 0, Places.Length - 2);
            _pin.Object.Position = PinAt(Between(league, place - league))
                + new Vector2(0, 36 * MathF.Abs(MathF.Sin(gone * hops / way * MathF.PI)));
        }).InRealTime());
        MarkOwn(_own);
        _spots[_own].Object.PunchScale(new(0.15f), 0.4f, 1).InRealTime();
        if (IsUp)
        {
            SoundManager.Of(Host).playSound(SoundId.SOUND_ID_REWARDS_CLAIM);
            Object.FireConfetti(-700, (50, 85), [(0, 40), (0.3f, 30)], 1);
            Object.FireConfetti(500, (95, 130), [(0.1f, 40), (0.4f, 30)], 1);
        }
        yield return Wait.RealSeconds(0.4f);
        _spinner = _sheet.Spinner().At(Prize, PrizeFoot + 150);
        _since = Clock.RealNow;
    }

    void Drop(Vector2 to)
    {
        _pin.Object.IsOn = true;
        _pin.Object.Position = to + new Vector2(0, 500);
        _pin.Object.TweenPosition(to, DropSeconds).Ease(Easing.OutBack).InRealTime()
            .Then(() => SoundManager.Of(Host).playSound(SoundId.SOUND_ID_CARD_ADD_SLOT));
    }

    /// <summary>Shows the box for the week once the server has responded, or a button to close the screen if there is no box.</summary>
    void ShowPrize()
    {
        _isPrizeShown = true;
        _spinner!.Object.IsOn = false;
        if (game.LeagueRewards.Next is not { } box)
        {
            if (_open is null) AddButton("close", OnClose);
            return;
        }
        _open?.Object.Destroy();
        var glow = _sheet.Picture("boxes/glow").At(Prize, PrizeFoot + 140);
        glow.Object.Scale = new(2.2f);
        var shadow = _sheet.Picture("boxes/shadow").At(Prize, PrizeFoot + 4);
        shadow.Object.Scale = new(2);
        var look = game.CommonBoxTextureManager.GetBoxMaterialInfo(box.boxType);
        var model = BoxModel.Build(_sheet, look);
        model.Object.Scale = new(0.8f * look.StageScale);
        model.Object.Position = new(Prize, 900);
        model.Object.TweenPosition(new(Prize, PrizeFoot), 0.35f).Ease(Easing.InQuad).InRealTime().Then(() =>
        {
            model.Squash(3);
            SoundManager.Of(Host).playSound(SoundId.SOUND_ID_TAP_GATCHA_BOX, 0.5f);
        });
        if (box.Reason is { } reason)
            _sheet.Words(reason, TextStyles.TextOnDark with { Weight = FontWeight.SemiBold }).Sized(560, 40).At(Prize, PrizeFoot - 24);
        AddButton("box_open_plain", Open);
    }

    void AddButton(Wording words, Action clicked)
    {
        _open = _sheet.MainButton(words, clicked).Sized(464, 136).AtTopLeft(1400, 888);
        _open.Face!.FindBelow<Label>()!.Size = 64;
        _open.Object.Scale = Vector2.Zero;
        _open.Object.TweenScale(1, 0.3f).Ease(Easing.OutBack).InRealTime();
    }

    /// <summary>
    /// Opens the box above this screen, and closes the screen. Any further boxes are opened when the player is back at home.
    /// </summary>
    void Open()
    {
        game.LeagueRewards.Open();
        OnClose();
    }
}

/// <summary>A league on the mountain: its badge, its name and its bonus for boxes. The player's league is larger than the others.</summary>
sealed class LeagueSpot(MainGameHandler game, LeaguesInfo league, string name, Color color) : Component, IUIParent
{
    SceneObject _small = null!;
    SceneObject _large = null!;

    public void Show(bool isOwn) => (_small.IsOn, _large.IsOn) = (!isOwn, isOwn);

    protected override void OnCreated()
    {
        _small = Build(game.commonCardResourceManager.GetLeagueIconSprite(league.League_Id), 1.16f, 30, -78, 24, -112, color);
        _large = Build(game.commonCardResourceManager.GetLeagueBannerSprite(league.League_Id), 0.62f, 40, -110, 28, -152, Palette.Gold);
    }

    SceneObject Build(Picture? badge, float scale, float size, float nameY, float percentSize, float percentY, Color percentColor)
    {
        var it = this.Part("Spot");
        if (badge is not null) it.Picture(badge).Object.Scale = new(scale);
        it.Text(name, TextStyles.Heading with { Size = size }).Sized(300, size * 1.4f).At(0, nameY);
        if (league.HasBonus)
            it.Text($"+{league.Bonus_CardsBalls}%", TextStyles.Heading with { Size = percentSize, Fill = percentColor, OutlineWidth = 4 })
                .Sized(160, percentSize * 1.4f).At(0, percentY);
        return it.Object;
    }
}
