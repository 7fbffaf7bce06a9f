/*
 * Builds the settings from top to bottom and handles the player's changes. OnCreated places each
 * section at _filled, which then grows by the section's height and gap, so the order of the calls
 * is the order on the screen and the last value is the panel's height. The panel is built above
 * its resting place, and OnStarted slides it in once the pictures are loaded. The handlers of the
 * switches write to the session's UserProfile first and then call ApplySwitches.
 */
using System.Globalization;

namespace Rimvale.Game;

/// <summary>
/// The settings: music, sounds, vibration, account, and links to help. Changes take effect at once. The language is only shown.
/// </summary>
public sealed class RVSettingsPanel : WholeViewPanel
{
    const float ArriveSeconds = 0.3f;
    const float LeaveSeconds = 0.2f;

    // Sizes and positions in points.
    const float Width = 976;
    const float RowHeight = 96;
    const float LinkHeight = 88;
    const float Gap = 16;
    /// <summary>
    /// The panel starts here and leaves to here. Its resting place is Vector2.Zero.
    /// </summary>
    static readonly Vector2 Above = new(0, 900);
    /// <summary>
    /// 896 points leave a margin of 40 at both sides of the 976-point panel. Every row is cut from
    /// this section.
    /// </summary>
    static readonly Stretch Whole = new(0, 896);
    static readonly Stretch Left = Whole.Part(0, 2);
    static readonly Stretch Right = Whole.Part(1, 2);

    static readonly TextStyle QuietStyle = TextStyles.Text with { Fill = Color.FromHex("#5E6B8C") };

    Area _panel = null!;
    SleepingCat _cat = null!;

    /// <summary>The distance from the panel's top to the next row, in points.</summary>
    float _filled = 88;

    protected internal override float Darkness => 0.45f;

    GameSessionManager Session => game.gameSessionManager;

    UserProfile Profile => Session.UserProfile;

    RGMasterValues Values => game.rgVDDataHolder.RGMasterValues;

    /// <summary>Whether the panel shows the account. The configuration enables accounts and matches with friends together.</summary>
    bool HasAccounts => Values.isVsFriendsEnabled;

    public override void OnClose()
    {
        // A second call during the 0.2 seconds of leaving would restart the movement and ask for
        // another ad.
        if (IsClosing) return;
        base.OnClose();
        Move(Above, LeaveSeconds, Easing.InQuad);
        game.adManager.ShowInterstitialAd(AdPlacement.OnSettingsClose, isPaced: true);
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        // This setting isn't saved, so vibration is on again whenever the panel opens.
        Profile.haptic = true;
        Session.ApplySwitches();

        // The height is 0 until all sections are in place, because several of them are optional.
        _panel = this.Panel("settings", Width, 0, OnClose);
        _cat = _panel.Part("Cat").AtTop(-4, 312).Object.Add(new SleepingCat());
        AddSwitch("icons/music", "settings_music", Left, Profile.music, OnClickMusic);
        AddSwitch("icons/sound", "settings_sounds", Right, Profile.sounds, OnClickSounds);
        _filled += RowHeight + Gap;
        // If the machine can't vibrate, the language takes the whole row, so no hole is left at
        // the left.
        var canVibrate = SoundManager.Of(Host).hapticsManager.IsAvailable;
        if (canVibrate) AddSwitch("icons/vibration", "settings_vibration", Left, Profile.haptic, OnClickHaptic);
        AddLanguage(canVibrate ? Right : Whole);
        _filled += RowHeight + Gap;
        if (HasAccounts) AddAccount();
        if (game.gameCenterManager is { } services) AddServices(services);
        AddLinks();
        AddFoot();
        // With links but without account and services, the height is 88 + 112 + 112 + 104 + 80 =
        // 496. The account adds 200 and the services add 112.
        _panel.Sized(Width, _filled);
        _panel.Object.Position = Above;
    }

    protected override void OnStarted()
    {
        Run(Arrive());

        IEnumerator<Wait> Arrive()
        {
            yield return Wait.For(LoadPictures());
            // The player may close the panel while the pictures load. Without this check, Move
            // would stop the leaving movement and bring the closing panel back.
            if (!IsClosing) Move(Vector2.Zero, ArriveSeconds, Easing.OutBack);
        }
    }

    /// <summary>
    /// Stops the running movement first, so that a panel closed while it arrives turns round from
    /// where it is, and two tweens don't compete for its position.
    /// </summary>
    void Move(Vector2 to, float seconds, Func<float, float> easing)
    {
        _panel.Object.StopTweens();
        _panel.Object.TweenPosition(to, seconds).Ease(easing).InRealTime();
    }

    /// <summary>
    /// Adds a row at _filled but doesn't advance it, because two rows can stand side by side. The
    /// caller adds RowHeight + Gap once both are there.
    /// </summary>
    Area AddRow(string icon, Wording words, Stretch at)
    {
        var row = _panel.Part("Row", at.Width, RowHeight).AtTop(_filled, at.X);
        row.Picture("kit/list-row").Filling();
        var tile = row.Part("Tile", 72, 76).AtLeft(12);
        tile.Picture("kit/tile-grape").Filling();
        tile.Picture(icon, 62, 62).At(0, 4);
        row.Words(words).Sized(at.Width - 250, 40).AtLeft(104, 2).Align = Align.Start;
        return row;
    }

    void AddSwitch(string icon, Wording words, Stretch at, bool isOn, Action<bool> changed) =>
        AddRow(icon, words, at).Switch(isOn, changed).AtRight(20, 2);

    /// <summary>
    /// ToTitleCase leaves words in capitals as they are, so the name is put in small letters first:
    /// "ENGLISH" becomes "english" and then "English".
    /// </summary>
    void AddLanguage(Stretch at)
    {
        // Some names of languages are in capitals.
        var name = CultureInfo.InvariantCulture.TextInfo.ToTitleCase(
            LocalizationManager.Of(Host).GetCurrentLanguageName.ToLowerInvariant());
        AddRow("icons/globe", "settings_language", at).Text(name, QuietStyle).Sized(170, 40).AtRight(24, 2).Align = Align.End;
    }

    void AddAccount()
    {
        // Extra space makes the account stand out from the rows.
        const float Space = Gap / 2;
        // The height is read from the tile, so a change there moves the sections below by itself.
        // At present, 168 + 16 + 2 * 8 = 200 points are added.
        var account = _panel.Part("Account").Object.Add(new AccountTile(game)).AtTop(_filled + Space);
        _filled += account.Object.Get<Area>().Height + Gap + 2 * Space;
    }

    void AddServices(GameCenterManager services)
    {
        var row = AddRow("icons/computer", "settings_services", Whole);
        _filled += RowHeight + Gap;
        var name = row.Text("", QuietStyle).Sized(380, 40).AtRight(252, 2);
        name.Align = Align.End;
        // The variable needs a value before OnClickSignIn is passed on in the next statement,
        // because that function uses it. The real button is there before anyone can click.
        SceneObject signIn = null!;
        signIn = row.SecondaryButton("sign_in", OnClickSignIn).Object.Get<Area>().Sized(216, 80).AtRight(16, 1).Object;
        var signOut = row.SecondaryButton("sign_out", services.SignoutUser).Object.Get<Area>().Sized(216, 80).AtRight(16, 1).Object;
        // Both buttons have the same place, and Show turns on exactly one of them. The call after
        // this one sets the first state, since the signal only reports later changes.
        Listen(services.OnUserChanged, Show);
        Show();

        void Show()
        {
            (signIn.IsOn, signOut.IsOn) = (!services.IsUserAuthenticated, services.IsUserAuthenticated);
            name.Text = services.UserName;
        }

        void OnClickSignIn()
        {
            var waiting = DisposeAtEnd(new ResponseWait(game, static () => { }));
            // Only a failure is handled here. After a success, the name and buttons change when
            // OnUserChanged calls Show.
            services.AuthenticateUser(OnceWhileAlive<bool>(isSignedIn =>
            {
                Release(waiting);
                if (!isSignedIn) signIn.Get<Area>().Tooltip("failed_to_update");
            }));
        }
    }

    void AddLinks()
    {
        (string Icon, string Words, string Address)[] links =
        [
            (IsMail(Values.supportMail) ? "icons/mail" : "icons/question", "settings_help", Values.supportMail),
            ("icons/lock", "settings_privacy", Values.PrivacyPolicy),
            ("icons/quests", "settings_terms", Values.TermsofService),
        ];
        // Links without an address are left out, and the others share the whole width: three get
        // 288 points each, two get 440, and one gets 896. If none is left, the row takes no height
        // either.
        links = [.. links.Where(static link => link.Address is not "")];
        for (var i = 0; i < links.Length; i++) AddLink(links[i].Icon, links[i].Words, Whole.Part(i, links.Length), links[i].Address);
        if (links is not []) _filled += LinkHeight + Gap;
    }

    void AddLink(string icon, Wording words, Stretch at, string address)
    {
        const float Icon = 52;
        var link = _panel.Part("Link", at.Width, LinkHeight).AtTop(_filled, at.X);
        link.MakeButton(() => Open(address));
        link.Picture("kit/list-row").Filling();
        var label = link.Words(words);
        // Icon, gap and label are centred as one group. In a link 288 points wide, a label that
        // measures 120 gets 124, so the group starts at (288 - 52 - 16 - 124) / 2 = 48 and the
        // label at 116. The limit of 190 keeps a long label inside even the narrowest link, where
        // 15 points remain at both sides.
        var width = Math.Min(label.Measure().X + 4, 190);
        var left = (link.Width - Icon - Gap - width) / 2;
        link.Picture(icon, Icon, Icon).AtLeft(left, 4);
        label.Sized(width, 40).AtLeft(left + Icon + Gap, 2);
    }

    /// <summary>
    /// The slash tells the two apart, because a web address may contain an "@" too. AddLinks
    /// chooses the icon by this, and Open decides by it whether to write a mail.
    /// </summary>
    static bool IsMail(string address) => address.Contains('@') && !address.Contains('/');

    /// <summary>Opens a web page, which may be on the game's own server, or a new mail.</summary>
    void Open(string address) => game.OpenLink(
        IsMail(address)
            ? new SupportMail(Session.UserID, Session.ProfileName, game.fbManager.profileName, game.gameCenterManager?.UserName ?? "",
                game.RVNativeHelper).GetMailtoLink(address)
        : address.StartsWith('/') ? $"{game.Servers.Locate(address)}?language={LocalizationManager.Of(Host).GetCurrentLanguage}"
        : address);

    void AddFoot()
    {
        const float Height = 56;
        var style = QuietStyle with { Size = 22 };
        // Must be the last section: what it adds to _filled includes the margin at the panel's
        // bottom.
        var foot = _panel.Part("Foot", Whole.Width - Gap, Height).AtTop(_filled - Gap / 4);
        foot.Words(new("version_number", Parameter: game.RVNativeHelper.GameVersion), style).Sized(240, 36).AtLeft().Align = Align.Start;
        var id = foot.Part("UserId", 660, Height).AtRight();
        var sheets = id.Picture("icons/copy", 40, 40).AtRight();
        // The whole area with the id is the button, but the tooltip appears at the copy icon.
        id.MakeButton(() => OnClickUserID(sheets.Object.Get<Area>()));
        id.Words(new("userid", Parameter: Session.UserID), style).Filling(0, 0, 48, 0).Align = Align.End;
        _filled += Height + 24;
    }

    void OnClickMusic(bool isOn)
    {
        Profile.music = isOn;
        // The new value is applied before the music is started or stopped, so that the sound
        // manager isn't asked to play under the old setting.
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
        // The tap is requested whichever way the switch went, but only after ApplySwitches, so the
        // new setting already counts for it.
        SoundManager.Of(Host).playSound(SoundId.SOUND_ID_SFX_RIMVALE_BUTTON_TAP);
        if (isOn) _cat.LookUp();
        Session.UpdateUserProfileInfo(UPDATE_PRIFILE_TYPE.SOUNDS);
    }

    /// <summary>
    /// Doesn't call UpdateUserProfileInfo as the other switches do, because the choice lasts only
    /// until the panel opens again.
    /// </summary>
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

    /// <summary>A horizontal section of the panel, with its centre and width in points.</summary>
    readonly record struct Stretch(float X, float Width)
    {
        /// <summary>Divides this section into equal parts with gaps between them, and returns one of the parts.</summary>
        public Stretch Part(int number, int count)
        {
            // Half of the whole section: (896 - 16) / 2 = 440 points, with centres at -448 + 220 =
            // -228 and, 456 further right, at 228. The count must be at least 1.
            var width = (Width - (count - 1) * Gap) / count;
            return new(X - Width / 2 + width / 2 + number * (width + Gap), width);
        }
    }
}
