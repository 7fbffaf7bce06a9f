using System.Globalization;

namespace Rimvale.Game;

/// <summary>What the player hears and feels, and where they find help. What they switch works at once.</summary>
public sealed class RVSettingsPanel : WholeViewPanel
{
    const float ArriveSeconds = 0.3f;
    const float LeaveSeconds = 0.2f;

    // Points.
    const float Width = 976;
    const float Height = 808;
    const float RowWidth = 440;
    const float AccountHeight = 200;
    static readonly Vector2 Above = new(0, 900);

    static readonly TextStyle QuietStyle = TextStyles.Text with { Fill = Color.FromHex("#5E6B8C") };

    Area _panel = null!;
    SleepingCat _cat = null!;

    protected internal override float Darkness => 0.45f;

    GameSessionManager Session => game.gameSessionManager;

    UserProfile Profile => Session.UserProfile;

    RGMasterValues Values => game.rgVDDataHolder.RGMasterValues;

    /// <summary>Whether the player can have an account. It is there for friends, and goes with them.</summary>
    bool HasAccounts => Values.isVsFriendsEnabled;

    public override void OnClose()
    {
        if (IsClosing) return;
        base.OnClose();
        Move(Above, LeaveSeconds, Easing.InQuad);
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        // Nobody keeps this one.
        Profile.haptic = true;
        Session.ApplySwitches();

        _panel = this.Panel("settings", Width, HasAccounts ? Height : Height - AccountHeight, OnClose);
        _panel.Object.Position = Above;
        _cat = _panel.Part("Cat").AtTop(-4, 312).Object.Add(new SleepingCat());
        AddSwitch("icons/music", "settings_music", -228, 268, Profile.music, OnClickMusic);
        AddSwitch("icons/sound", "settings_sounds", 228, 268, Profile.sounds, OnClickSounds);
        AddSwitch("icons/vibration", "settings_vibration", -228, 156, Profile.haptic, OnClickHaptic);
        var language = AddRow("icons/globe", "settings_language", 228, 156);
        // Their names are written like headings.
        var name = CultureInfo.InvariantCulture.TextInfo.ToTitleCase(LocalizationManager.Of(Host).GetCurrentLanguageName.ToLowerInvariant());
        language.Text(name, QuietStyle).Sized(170, 40).AtRight(24, 2).Align = Align.End;
        if (HasAccounts) _panel.Part("Account").Object.Add(new AccountTile(game)).At(0, 2);
        AddServices();
        AddLink("icons/mail", "settings_help", -304, OnClickSupportMail);
        AddLink("icons/lock", "settings_privacy", 0, () => game.RVNativeHelper.OpenLink(Values.PrivacyPolicy));
        AddLink("icons/quests", "settings_terms", 304, () => game.RVNativeHelper.OpenLink(Values.TermsofService));
        AddFoot();
    }

    protected override void OnCloseButtonAction() => game.adManager.ShowInterstitialAd(AdPlacement.OnSettingsClose, isPaced: true);

    protected override void OnStarted()
    {
        Run(Arrive());

        IEnumerator<Wait> Arrive()
        {
            yield return Wait.For(LoadPictures());
            if (!IsClosing) Move(Vector2.Zero, ArriveSeconds, Easing.OutBack);
        }
    }

    void Move(Vector2 to, float seconds, Func<float, float> easing)
    {
        _panel.Object.StopTweens();
        _panel.Object.TweenPosition(to, seconds).Ease(easing).InRealTime();
    }

    /// <summary>Where something stands, which moves to the middle when the account isn't there.</summary>
    float Close(float y) => HasAccounts ? y : y - MathF.CopySign(AccountHeight / 2, y);

    Area AddRow(string icon, Wording words, float x, float y, float width = RowWidth)
    {
        var row = _panel.Part("Row", width, 96).At(x, Close(y));
        row.Picture("kit/list-row").Filling();
        var tile = row.Part("Tile", 72, 76).AtLeft(12);
        tile.Picture("kit/tile-grape").Filling();
        tile.Picture(icon, 62, 62).At(0, 4);
        row.Words(words).Sized(width - 250, 40).AtLeft(104, 2).Align = Align.Start;
        return row;
    }

    void AddSwitch(string icon, Wording words, float x, float y, bool isOn, Action<bool> changed) => AddRow(icon, words, x, y).Switch(isOn, changed).AtRight(20, 2);

    void AddServices()
    {
        var services = game.gameCenterManager;
        var row = AddRow("icons/computer", "settings_services", 0, -156, 2 * RowWidth + 16);
        var name = row.Text("", QuietStyle).Sized(380, 40).AtRight(252, 2);
        name.Align = Align.End;
        SceneObject signIn = null!;
        signIn = row.SecondaryButton("sign_in", OnClickSignIn).Object.Get<Area>().Sized(216, 80).AtRight(16, 1).Object;
        var signOut = row.SecondaryButton("sign_out", services.SignoutUser).Object.Get<Area>().Sized(216, 80).AtRight(16, 1).Object;
        Listen(services.OnUserChanged, Show);
        Show();

        void Show()
        {
            (signIn.IsOn, signOut.IsOn) = (!services.IsUserAuthenticated, services.IsUserAuthenticated);
            name.Text = services.UserName;
        }

        void OnClickSignIn()
        {
            var waiting = Keep(RVPopupCanvas.Of(Host).EnableLoadingSpinner());
            services.AuthenticateUser(Answer<bool>(isSignedIn =>
            {
                Release(waiting);
                if (!isSignedIn) signIn.Get<Area>().Tooltip("failed_to_update");
            }));
        }
    }

    void AddLink(string icon, Wording words, float x, Action clicked)
    {
        const float Icon = 52;
        const float Gap = 16;
        var link = _panel.Part("Link", 288, 88).At(x, Close(-264));
        link.Pressable(clicked);
        link.Picture("kit/list-row").Filling();
        var label = link.Words(words);
        var width = Math.Min(label.Measure().X + 4, 190);
        var left = (link.Width - Icon - Gap - width) / 2;
        link.Picture(icon, Icon, Icon).AtLeft(left, 4);
        label.Sized(width, 40).AtLeft(left + Icon + Gap, 2);
    }

    void AddFoot()
    {
        var y = Close(-348);
        var style = QuietStyle with { Size = 22 };
        _panel.Words(new("version_number", Parameter: game.RVNativeHelper.GameVersion), style).Sized(240, 36).At(-320, y).Align = Align.Start;
        var id = _panel.Part("UserId", 660, 56).At(118, y);
        var sheets = id.Picture("icons/copy", 40, 40).AtRight();
        id.Pressable(() => OnClickUserID(sheets.Object.Get<Area>()));
        id.Words(new("userid", Parameter: Session.UserID), style).Filling(0, 0, 48, 0).Align = Align.End;
    }

    void OnClickMusic(bool isOn)
    {
        Profile.music = isOn;
        Session.ApplySwitches();
        var sounds = SoundManager.Of(Host);
        if (isOn) sounds.playMusic(SoundMusicId.SOUND_ID_RIMVALE_MENU_MUSIC, 0.7f);
        else sounds.StopMusic();
        Session.UpdateUserProfileInfo(UPDATE_PRIFILE_TYPE.MUSIC);
    }

    void OnClickSounds(bool isOn)
    {
        Profile.sounds = isOn;
        Session.ApplySwitches();
        SoundManager.Of(Host).playSound(SoundId.SOUND_ID_SFX_RIMVALE_BUTTON_TAP);
        if (isOn) _cat.LookUp();
        Session.UpdateUserProfileInfo(UPDATE_PRIFILE_TYPE.SOUNDS);
    }

    void OnClickHaptic(bool isOn)
    {
        Profile.haptic = isOn;
        Session.ApplySwitches();
    }

    void OnClickUserID(Area sheets)
    {
        Host.Input.Clipboard.Text = Session.UserID;
        sheets.Tooltip("user_id_copy_to_clipboard");
    }

    void OnClickSupportMail() => game.RVNativeHelper.OpenLink(
        new SupportMail(Session.UserID, Session.ProfileName, Session.SocialName, game.RVNativeHelper).WriteTo(Values.supportMail));
}
