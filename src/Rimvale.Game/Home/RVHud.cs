namespace Rimvale.Game;

/// <summary>The buttons in the menu's top bar.</summary>
public enum HudButton { PROFILE, MESSAGES, COINS, GEMS, SETTINGS }

/// <summary>
/// The menu's top bar, with the player's profile and currencies. When an amount changes, its display counts to the new one.
/// </summary>
/// <param name="leads">
/// Returns whether a button leads anywhere. If not, it is hidden or can't be pressed. Without this function, all buttons work.
/// </param>
public sealed class RVHud(MainGameHandler game, Predicate<HudButton>? leads = null) : Component, IUIParent
{
    PlayerFace _profileImage = null!;
    Label _profileName = null!;
    Area _league = null!;
    Chip _softCurrency = null!;
    Chip _hardCurrency = null!;
    Chip _crowns = null!;
    NoticeBadge _messages = null!;

    public event Action<HudButton>? Pressed;

    GameSessionManager Session => game.gameSessionManager;

    /// <summary>Returns the pictures of the bar, which are loaded before the scene opens.</summary>
    public static IEnumerable<Picture> PicturesOf(MainGameHandler game)
    {
        string[] names =
        [
            "home/profile-plate", "portraits/plain", "portraits/ball", "icons/mail", "icons/gear", "icons/coin", "icons/gem",
            "icons/trophy", "icons/plus", "kit/chip", "kit/shadow", "kit/square-secondary", "kit/square-confirm",
            "kit/notice-badge", "kit/notice-badge-wide",
        ];
        var league = game.commonCardResourceManager.GetLeagueIconSprite(game.league.currentLeagueId);
        Picture?[] own = [league, game.runTimeInfoHandler.profilePic];
        return [.. names.Select(name => game.Host.Art[name]), .. own.OfType<Picture>()];
    }

    /// <summary>Shows the number of new messages, or hides it.</summary>
    public void ShowMessagesNotifyBadge(bool isShown, int count = 0) => _messages.Count = isShown ? count : 0;

    /// <summary>
    /// Lets coins or gems fly from a position in the world to their display, which begins to count when the first one arrives. To keep the
    /// old amount on the display until then, add the new one with <c>session.UpdateHUDValues(…, isNotRequiredToUpdateUI: true)</c>.
    /// </summary>
    public void AnimateCurrency(SG_REWARD_TYPE currency, Vector2 from) =>
        CoinFlight.Begin(this, game, currency, from, currency == SG_REWARD_TYPE.CASH ? _hardCurrency : _softCurrency);

    protected override void OnCreated()
    {
        this.Sized(View.Size.X, View.Size.Y);
        AddProfile();
        var messages = AddButton("icons/mail", 616, HudButton.MESSAGES);
        _messages = messages.Badge().AtTopRight(-18, -16);
        _softCurrency = AddChip("icons/coin", 1000, 274, HudButton.COINS);
        _hardCurrency = AddChip("icons/gem", 1312, 212, HudButton.GEMS);
        _crowns = AddChip("icons/trophy", 1568, 200, null);
        (_crowns.Left, _hardCurrency.Left) = (_hardCurrency, _softCurrency);
        AddButton("icons/gear", 1792, HudButton.SETTINGS);
    }

    protected override void OnSwitchedOn()
    {
        Listen(Session.onHudValuesChanged, UpdateHUDData);
        Listen(Session.onProfileNameChanged, UpdateProfileName);
        Listen(Session.onHudProfileNameAndPicValuesChanged, UpdateProfileNameAndPic);
        Listen(Session.onProfileImageColorChanged, _profileImage.ShowOwn);
        Listen(game.LeaderboardController.OnChanged, UpdateLeague);
        UpdateLeague();
        if (game.runTimeInfoHandler.ShownAmounts is { } before)
        {
            // Show the amounts from the last visit to the menu first. Once the menu is visible, they count to the new amounts.
            Show(before);
            Listen(game.sceneSwitcher.OnFinishLoadingCallBack, UpdateHUDData);
        }
        else
        {
            UpdateHUDData();
        }
        UpdateProfileNameAndPic();
    }

    bool Leads(HudButton button) => leads?.Invoke(button) ?? true;

    void UpdateHUDData()
    {
        var hud = Session.HudInfo;
        Show((hud.coins, hud.cash, hud.trophies));
        UpdateLeague();
    }

    void Show((long Coins, long Gems, long Trophies) amounts)
    {
        game.runTimeInfoHandler.ShownAmounts = amounts;
        _softCurrency.CountTo(amounts.Coins);
        _hardCurrency.CountTo(amounts.Gems);
        _crowns.CountTo(amounts.Trophies);
    }

    void UpdateLeague()
    {
        var league = game.commonCardResourceManager.GetLeagueIconSprite(game.league.currentLeagueId);
        _league.Object.IsOn = league is not null;
        _league.Object.Get<Sprite>().Picture = league;
    }

    void UpdateProfileName() => _profileName.ShowName(Session.ProfileName);

    void UpdateProfileNameAndPic()
    {
        UpdateProfileName();
        _profileImage.ShowOwn();
        if (Session.UserProfile.facebook_id is "") return;
        game.fbManager.RemoveAndUpdateNewProfilePic(Session.UserID, OnceWhileAlive<Picture?>(picture =>
        {
            // If the picture can't be loaded, keep the one that is already shown.
            if (picture is null) return;
            game.runTimeInfoHandler.profilePic = picture;
            _profileImage.ShowOwn();
        }), IsSkipLoggedIn: true);
    }

    void AddProfile()
    {
        var plate = this.Part("Profile", 352, 120).AtTopLeft(228, 16);
        if (Leads(HudButton.PROFILE)) plate.MakeButton(() => Pressed?.Invoke(HudButton.PROFILE));
        plate.Picture("home/profile-plate").Filling();
        _profileImage = plate.Part("Face").Object.Add(new PlayerFace(game, 84)).AtTopLeft(14, 14);
        _profileName = plate.Text("", TextStyles.Button with { UpperCase = false }).Sized(146, 60).AtTopLeft(120, 26);
        _profileName.Align = Align.Start;
        _league = plate.Picture("leagues/pebble", 92, 92).AtTopLeft(264, 10).Object.Get<Area>();
    }

    Area AddButton(string icon, float left, HudButton kind)
    {
        var place = this.Part($"{kind}", 72, 80).AtTopLeft(left, 24);
        place.Picture("kit/shadow").Filling(top: 8, bottom: -8);
        place.SquareButton(icon, "secondary", () => Pressed?.Invoke(kind));
        if (!Leads(kind)) place.Object.IsOn = false;
        return place;
    }

    Chip AddChip(string icon, float left, float width, HudButton? more) =>
        this.Chip(icon, "", width, more is { } kind && Leads(kind) ? () => Pressed?.Invoke(kind) : null).AtTopLeft(left, 32);
}
