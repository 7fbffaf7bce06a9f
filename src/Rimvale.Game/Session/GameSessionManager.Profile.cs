using System.Text;

namespace Rimvale.Game;

/// <summary>The parts of the profile that can be sent to the server.</summary>
public enum UPDATE_PRIFILE_TYPE
{
    DEVICE_NAME = 0,
    PROFILE_NAME = 1,
    SOCIAL_NAME = 2,
    MUSIC = 4,
    SOUNDS = 5,
    PUSH_NOTIFICATION = 6,
    APP_VERSION = 8,
    PROFILE_COLOR = 10,
}

partial class GameSessionManager
{
    /// <summary>The player's id: the linked account's, or else the one that the server gave them. Empty before the first login.</summary>
    public string UserID => userLocalDB.userID != "" ? userLocalDB.userID : userLocalDB.vdID;

    /// <summary>The id that the server gave the player, whether or not their game is linked to an account.</summary>
    public string CurrentUserGuestID => userLocalDB.vdID;

    /// <summary>Whether the player's saved game is linked to an account.</summary>
    public bool IsLinked => UserID != CurrentUserGuestID;

    /// <summary>The ball chosen for matches.</summary>
    public string selectedBallID
    {
        get => UserProfile.stats.selected_ball_id;
        set => UserProfile.stats.selected_ball_id = SessionReader.AddPrefix(value);
    }

    public string ProfileName => UserProfile.name;

    public string SocialName
    {
        get => UserProfile.social_name;
        set
        {
            UserProfile.social_name = value;
            UpdateUserProfileInfo(UPDATE_PRIFILE_TYPE.SOCIAL_NAME);
        }
    }

    public int UserProfileColorIndex
    {
        get => UserProfile.profile_pic_colour;
        set => UserProfile.profile_pic_colour = value;
    }

    /// <summary>The number of regular matches that the player has won or lost, including lessons with an opponent.</summary>
    public long NumberOfMatchesPlayed => UserProfile.stats.matches_won + UserProfile.stats.matches_lost;

    /// <summary>Whether the player has come far enough for the lesson on leagues.</summary>
    public bool CanAllowTriggerWeeklyLeaguesTutorial =>
        Rooms.Count >= RVConstants.ROOMS_TO_BE_UNLOCKED_TO_TRIGGER_WEEKLY_LEAGUES
        && NumberOfMatchesPlayed > RVConstants.FTUE_MATCHES_TO_BE_PLAYED;

    /// <summary>Returns whether a lesson is finished.</summary>
    public bool TutorialFinished(TutorialType tutorialType) => TutorialSessionData.IsFinished(tutorialType);

    /// <summary>
    /// Saves the id that the server uses for the player: the account's while the game is linked to one, and otherwise the player's own.
    /// </summary>
    public void TakeUserID(string id)
    {
        (userLocalDB.userID, userLocalDB.guestID) = (id, id == CurrentUserGuestID ? id : "");
        SaveUserLocalDB();
    }

    /// <summary>Changes the player's name. A name from a social account never replaces one that the player chose.</summary>
    public void SetProfileName(string profileName, bool isFromFBSync)
    {
        if (isFromFBSync && userLocalDB.isProfileNameModified) return;
        UserProfile.name = profileName;
        onProfileNameChanged.Listeners?.Invoke();
    }

    /// <summary>Makes the screens show the player's current name and picture, after the account has changed.</summary>
    public void UpdateProfileNameAndPic() => onHudProfileNameAndPicValuesChanged.Listeners?.Invoke();

    /// <summary>Makes the screens show the player's current colour.</summary>
    public void UpdateProfileColor() => onProfileImageColorChanged.Listeners?.Invoke();

    /// <summary>Sends the server the name of this device, unless the server has it already.</summary>
    public void SetDeviceName()
    {
        var name = game.RVNativeHelper.DeviceName;
        // After a change of accounts, the profile can hold another name than the one that this device sent last.
        if (userLocalDB.deviceName == name && UserProfile.device_name == name) return;
        userLocalDB.deviceName = UserProfile.device_name = name;
        UpdateUserProfileInfo(UPDATE_PRIFILE_TYPE.DEVICE_NAME);
    }

    /// <summary>Sends one part of the profile to the server.</summary>
    public void UpdateUserProfileInfo(UPDATE_PRIFILE_TYPE type)
    {
        var profile = UserProfile;
        UpdateProfileRequest change = type switch
        {
            UPDATE_PRIFILE_TYPE.DEVICE_NAME =>
                new(device_name: ToBase64(profile.device_name), deviceModel: game.RVNativeHelper.DeviceModel),
            UPDATE_PRIFILE_TYPE.PROFILE_NAME => new(
                name: userLocalDB.isProfileNameModified ? null : profile.name, facebook_id: NotEmpty(profile.facebook_id)),
            UPDATE_PRIFILE_TYPE.SOCIAL_NAME => new(social_name: ToBase64(profile.social_name)),
            UPDATE_PRIFILE_TYPE.MUSIC => new(music: profile.music),
            UPDATE_PRIFILE_TYPE.SOUNDS => new(sounds: profile.sounds),
            UPDATE_PRIFILE_TYPE.PUSH_NOTIFICATION => new(push_notification: profile.push_notification),
            UPDATE_PRIFILE_TYPE.APP_VERSION => new(
                appVersion: game.RVNativeHelper.GameVersion, osVersion: game.RVNativeHelper.OSVersion,
                time_zone: game.RVNativeHelper.TimeZone),
            UPDATE_PRIFILE_TYPE.PROFILE_COLOR => new(profilePicColour: profile.profile_pic_colour),
            _ => throw new ArgumentOutOfRangeException(nameof(type), type, "There is no such part of the profile."),
        };
        game.serverGameState.UpdateGameState(change);
    }

    /// <summary>
    /// Changes the player's name to one that they typed, if the server accepts it. From then on, signing in to a social account doesn't
    /// change the name.
    /// </summary>
    /// <param name="callback">Called with whether the name was changed. If the player stops waiting, this comes later.</param>
    /// <param name="left">Called if the player cancels or stops waiting.</param>
    public void UpdateNewUserName(string newName, Action<bool> callback, Action? left = null) =>
        game.serverGameState.SendAndWait(new UpdateProfileRequest(name: newName), answer =>
        {
            if (answer is not null) TakeNewName(newName);
            callback(answer is not null);
        }, left);

    /// <summary>Sends the server the token that it needs to send push messages to this machine.</summary>
    /// <param name="saved">Called when the server has the token.</param>
    public void SendDeviceTokenToServer(string deviceToken, Action saved) =>
        game.serverGameState.UpdateGameState(new UpdateProfileRequest(deviceToken: deviceToken), _ => saved(), failed: static () => { });

    /// <summary>Applies the profile's settings for music, sounds and vibration.</summary>
    public void ApplySwitches() => SoundManager.Of(game.Host).Switches = new(UserProfile.music, UserProfile.sounds, UserProfile.haptic);

    void TakeNewName(string name)
    {
        userLocalDB.isProfileNameModified = true;
        SaveUserLocalDB();
        game.RVAnalytics.LogEvent(RVAnalytics.Event.PelloraProfileChange, ("old_name", ProfileName), ("new_name", name));
        SetProfileName(name, isFromFBSync: false);
    }

    static string ToBase64(string text) => Convert.ToBase64String(Encoding.UTF8.GetBytes(NotEmpty(text)));

    // An empty text is sent as a space, which the server trims or ignores.
    static string NotEmpty(string text) => text is "" ? " " : text;
}
