using System.Globalization;

namespace Rimvale.Game;

/// <summary>The player's profile: a card with their picture, name and league, and beside it their statistics.</summary>
/// <param name="openMatches">Opens the latest matches. If null, the panel has no button for them.</param>
/// <param name="openAccount">Opens the panel for linking an account. If null, the panel has no button for it.</param>
public sealed class ProfilePanel(Action? openMatches = null, Action? openAccount = null) : WholeViewPanel
{
    const float ArriveSeconds = 0.3f;
    const float LeaveSeconds = 0.2f;

    // Sizes, positions and distances, in points of the design sheet.
    const float Face = 245;
    const float CardMiddle = 368;
    const float CardWidth = 464;
    static readonly Vector2 CardWay = new(-720, 0);
    static readonly Vector2 SheetWay = new(1480, 0);

    Area _card = null!;
    Area? _buttons;
    Area _sheet = null!;
    PlayerFace _face = null!;
    Label _name = null!;
    Area _pencil = null!;
    Button? _leftArrow;
    Button? _rightArrow;
    StatisticsPanel _statistics = null!;
    CupsPanel _cups = null!;
    int _colorBefore;

    protected internal override float Darkness => 0.35f;

    GameSessionManager Session => game.gameSessionManager;

    IReadOnlyList<Color> Colors => game.runTimeInfoHandler.profileColors;

    public override void OnClose()
    {
        if (IsClosing) return;
        base.OnClose();
        Move(CardWay, SheetWay, LeaveSeconds, Easing.InQuad);
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        _colorBefore = Session.UserProfileColorIndex;
        _sheet = this.Part("Sheet", View.Size.X, View.Size.Y);
        _statistics = _sheet.Part("Statistics", View.Size.X, View.Size.Y).Object.Add(new StatisticsPanel(game, OnClose));
        _card = this.Part("Card", View.Size.X, View.Size.Y);
        AddCard();
        // Add the trophies after the card, because one of their arrows overlaps the card's edge.
        _cups = this.Part("Cups", View.Size.X, View.Size.Y).Object.Add(new CupsPanel(game));
        _card.Object.Position = CardWay;
        _sheet.Object.Position = _cups.Object.Position = SheetWay;
        Listen(Session.onProfileNameChanged, ShowName);
        Listen(Session.onProfileImageColorChanged, ShowColor);
        ShowName();
    }

    protected override void OnStarted()
    {
        Run(Arrive());

        IEnumerator<Wait> Arrive()
        {
            yield return Wait.For(LoadPictures());
            if (IsClosing) yield break;
            Move(Vector2.Zero, Vector2.Zero, ArriveSeconds, Easing.OutBack);
            yield return Wait.RealSeconds(ArriveSeconds);
            _statistics.Cheer();
            _cups.Arrive();
        }
    }

    protected override void OnRvDestroy() => SendColor();

    protected override void OnQuitting() => SendColor();

    void Move(Vector2 card, Vector2 sheet, float seconds, Func<float, float> easing)
    {
        foreach (var (it, to) in ((SceneObject, Vector2)[])[(_card.Object, card), (_sheet.Object, sheet), (_cups.Object, sheet)])
        {
            it.StopTweens();
            it.TweenPosition(to, seconds).Ease(easing).InRealTime();
        }
    }

    void AddCard()
    {
        var tile = _card.Part("Tile", CardWidth, 912).AtTopLeft(136, 96);
        tile.TakesTouches = true;
        tile.Picture("kit/shadow").Filling(top: 10, bottom: -10);
        tile.Picture("kit/tile-grape").Filling();
        var window = Rays.Build(tile, 239, 1.9f, 0.8f);
        var glow = window.Picture("boxes/glow");
        (glow.Object.Position, glow.Object.Scale) = (new(0, 235), new(2.4f));

        // If the card has no buttons at the bottom, there is more space between its other parts.
        var matches = game.rgVDDataHolder.RGMasterValues.showReplays ? openMatches : null;
        var room = matches is null && openAccount is null ? 1 : 0;
        AddFace(292 + 24 * room);
        AddName(508 + 52 * room);
        AddLeague(684 + 92 * room);
        Listen(game.fbManager.OnLoginChanged, () => ShowButtons(matches));
        ShowButtons(matches);
    }

    /// <summary>
    /// Shows the buttons at the bottom of the card. The button for signing in to an account is left out if the player is signed in.
    /// </summary>
    void ShowButtons(Action? matches)
    {
        _buttons?.Object.Destroy();
        _buttons = _card.Part("Buttons", _card.Width, _card.Height);
        var account = game.fbManager.IsLoggedIn ? null : openAccount;
        if (matches is not null) AddButton(_buttons.MainButton("matches", OpenMatches), 156, account is null ? 424 : 296).IsMain = true;
        if (account is null) return;
        AddButton(_buttons.SecondaryButton(Wording.Plain(""), account), matches is null ? 312 : 468, 112).Face!.Get<Area>()
            .Picture("icons/friends", 72, 72);

        // The list of matches has no background of its own, so the profile would be visible behind it.
        void OpenMatches()
        {
            Hide();
            matches();
        }

        static Button AddButton(Button button, float left, float width) => button.Sized(width, 112).AtTopLeft(left, 868);
    }

    void AddFace(float y)
    {
        var frame = _card.Picture("profile/frame");
        frame.Object.Position = Place(CardMiddle, y);
        _face = _card.Part("Face").Object.Add(new PlayerFace(game, Face)).AtTopLeft(CardMiddle - Face / 2, y - Face / 2);
        _face.ShowOwn();
        // The player's colour is visible only without a profile picture.
        if (game.runTimeInfoHandler.profilePic is not null) return;
        _leftArrow = AddArrow("icons/chevron-left", -1);
        _rightArrow = AddArrow("icons/chevron-right", 1);
        ShowArrows();

        Button AddArrow(string icon, int step)
        {
            var arrow = _card.RoundButton(icon, "secondary", () => ChooseColor(Session.UserProfileColorIndex + step))
                .AtTopLeft(CardMiddle + 168 * step - 40, y - 40);
            (arrow.Repeats, arrow.Object.Scale) = (true, new(0.9f));
            return arrow;
        }
    }

    void AddName(float y)
    {
        _name = _card.Text("", TextStyles.Heading with { Size = 72, OutlineWidth = 8 }).AtTopLeft(CardMiddle, y);
        _name.SmallestSize = 28;
        _pencil = _card.SquareButton("icons/pencil", "secondary", () => game.OpenPanel(new UserNameChangeController()))
            .AtTopLeft(CardMiddle, y - 34).Object.Get<Area>();
        _pencil.Object.Scale = new(0.88f);
        _card.Text(FindCountry(), TextStyles.TextOnDark).Sized(CardWidth - 60, 40)
            .AtTopLeft(CardMiddle - CardWidth / 2 + 30, y + 46);
    }

    /// <summary>Returns the name of the player's country in the language of the game's texts.</summary>
    string FindCountry()
    {
        var (language, country) = (LocalizationManager.Of(Host).GetCurrentLanguage.Split('-')[0], Session.UserProfile.country_name);
        if (country is "") return "";
        // The native name of a region is in the language of its culture, such as "Alemania" for "es-DE". Older Windows versions and Wine
        // only know the usual combinations of language and country.
        return Find($"{language}-{country}")?.NativeName ?? Find(country)?.EnglishName ?? country;

        static RegionInfo? Find(string name)
        {
            try
            {
                return new(name);
            }
            catch (ArgumentException)
            {
                return null;
            }
        }
    }

    void AddLeague(float y)
    {
        var id = game.league.currentLeagueId;
        var league = game.rgVDDataHolder.leaguesModel.leaguesInfo.Find(league => league.League_Id == id);
        var x = CardMiddle;
        if (league is not null && game.commonCardResourceManager.GetLeagueIconSprite(id) is { } icon)
        {
            _card.Picture(icon).Sized(136, 136).AtTopLeft(260 - 68, y - 68);
            _card.Paragraph(Wording.Plain(league.League_Name), 212, 88, TextStyles.Button).AtTopLeft(260 - 106, y + 68);
            x = 476;
        }
        _card.Picture("icons/trophy", 126, 126).AtTopLeft(x - 63, y - 63);
        _card.Text($"{Session.HudInfo.trophies:N0}", TextStyles.Button).Sized(204, 52).AtTopLeft(x - 102, y + 67);
        _card.Words(new("profile_trophies", Parameter: Session.HudInfo.trophies), TextStyles.TextOnDark).Sized(204, 40)
            .AtTopLeft(x - 102, y + 116);
    }

    /// <summary>Shows the player's name with the pencil button after it, and centres both.</summary>
    void ShowName()
    {
        const float Pencil = 64;
        const float Gap = 20;
        const float Most = CardWidth - Pencil - Gap - 72;
        _name.Text = Session.ProfileName is "" ? Session.UserProfile.device_name : Session.ProfileName;
        var top = View.Size.Y / 2 - _pencil.Object.Position.Y;
        _name.Sized(0, 0);
        var width = Math.Min(_name.Measure().X + 8, Most);
        var left = CardMiddle - (width + Gap + Pencil) / 2;
        _name.Sized(width, 92).AtTopLeft(left, top - 48);
        _pencil.AtTopLeft(left + width + Gap - 4, top - 40);
    }

    void ChooseColor(int index)
    {
        Session.UserProfileColorIndex = Math.Clamp(index, 0, Colors.Count - 1);
        game.runTimeInfoHandler.selectedProfileColor = Colors[Session.UserProfileColorIndex];
        Session.UpdateProfileColor();
    }

    void ShowColor()
    {
        if (_leftArrow is null) return;
        _face.ShowOwn();
        _face.Object.StopTweens();
        _face.Object.Scale = Vector2.One;
        _face.Object.PunchScale(new(0.08f), 0.3f, 1).InRealTime();
        ShowArrows();
    }

    void ShowArrows()
    {
        _leftArrow!.IsEnabled = Session.UserProfileColorIndex > 0;
        _rightArrow!.IsEnabled = Session.UserProfileColorIndex < Colors.Count - 1;
    }

    /// <summary>Sends the player's colour to the server if the player has changed it.</summary>
    void SendColor()
    {
        if (Session.UserProfileColorIndex == _colorBefore) return;
        _colorBefore = Session.UserProfileColorIndex;
        Session.UpdateUserProfileInfo(UPDATE_PRIFILE_TYPE.PROFILE_COLOR);
    }
}
