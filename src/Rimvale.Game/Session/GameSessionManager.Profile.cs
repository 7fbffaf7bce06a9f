using System.Text;

namespace Rimvale.Game;

/// <summary>What an update of the profile tells the server.</summary>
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
    /// <summary>The id that the player goes by; empty before the servers know them.</summary>
    public string UserID => userLocalDB.userID != "" ? userLocalDB.userID : userLocalDB.vdID;

    /// <summary>The id that the servers gave the player, whatever account it is linked to.</summary>
    public string CurrentUserGuestID => userLocalDB.vdID;

    /// <summary>Whether the player's game is linked to an account.</summary>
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

    /// <summary>The matches won and lost. Draws don't count.</summary>
    public long NumberOfMatchesPlayed => UserProfile.stats.matches_won + UserProfile.stats.matches_lost;

    /// <summary>Whether the player has come far enough for the lesson on leagues.</summary>
    public bool CanAllowTriggerWeeklyLeaguesTutorial =>
        Rooms.Count >= RVConstants.ROOMS_TO_BE_UNLOCKED_TO_TRIGGER_WEEKLY_LEAGUES
        && NumberOfMatchesPlayed > RVConstants.FTUE_MATCHES_TO_BE_PLAYED;

    /// <summary>Whether a lesson is finished.</summary>
    public bool TutorialFinished(TutorialType tutorialType) => TutorialSessionData.IsFinished(tutorialType);

    /// <summary>
    /// From now on the player goes by this id. The server tells it: the account's as long as that holds this game, and then the player's own one again.
    /// </summary>
    public void TakeUserID(string id)
    {
        (userLocalDB.userID, userLocalDB.guestID) = (id, id == CurrentUserGuestID ? id : "");
        SaveUserLocalDB();
    }

    /// <summary>Names the player. A name from a social account never replaces one that they chose.</summary>
    public void SetProfileName(string profileName, bool isFromFBSync)
    {
        if (isFromFBSync && userLocalDB.isProfileNameModified) return;
        UserProfile.name = profileName;
        onProfileNameChanged.Tell?.Invoke();
    }

    /// <summary>Lets the screens show the player's name and picture anew, after the account was changed.</summary>
    public void UpdateProfileNameAndPic() => onHudProfileNameAndPicValuesChanged.Tell?.Invoke();

    /// <summary>Lets the screens show the player's colour anew.</summary>
    public void UpdateProfileColor() => onProfileImageColorChanged.Tell?.Invoke();

    /// <summary>Sends the server the name of this device, unless it has it already.</summary>
    public void SetDeviceName()
    {
        var name = game.RVNativeHelper.DeviceName;
        // After a change of accounts, the profile can hold another name than the one that this device sent last.
        if (userLocalDB.deviceName == name && UserProfile.device_name == name) return;
        userLocalDB.deviceName = UserProfile.device_name = name;
        UpdateUserProfileInfo(UPDATE_PRIFILE_TYPE.DEVICE_NAME);
    }

    /// <summary>Sends one side of the profile to the server.</summary>
    /// <param name="onProfileUpdate">Hears whether the server took it.</param>
    public void UpdateUserProfileInfo(UPDATE_PRIFILE_TYPE type, Action<bool>? onProfileUpdate = null)
    {
        var profile = UserProfile;
        SendProfile(onProfileUpdate, type switch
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
            _ => throw new ArgumentOutOfRangeException(nameof(type), type, "is no side of the profile"),
        });
    }

    /// <summary>Gives the player a name that they chose, if the server takes it. No account brings them another one after that.</summary>
    public void UpdateNewUserName(string newName, Action<bool> callback) => SendProfile(isTaken =>
    {
        if (isTaken) TakeNewName(newName);
        callback(isTaken);
    }, new(name: newName));

    /// <summary>Sends the address under which push messages reach this machine.</summary>
    public void SendDeviceTokenToServer(string deviceToken, Action<bool> callback) => SendProfile(callback, new(deviceToken: deviceToken));

    /// <summary>Lets the player hear and feel what their profile says.</summary>
    public void ApplySwitches() => SoundManager.Of(game.Host).Switches = new(UserProfile.music, UserProfile.sounds, UserProfile.haptic);

    void TakeNewName(string name)
    {
        userLocalDB.isProfileNameModified = true;
        SaveUserLocalDB();
        game.RVAnalytics.LogEvent(RVAnalytics.Event.PelloraProfileChange, ("old_name", ProfileName), ("new_name", name));
        if (game.IsLessonPending(TutorialType.PROFILE_NAME)) game.tutorialManager!.UpdateTutorialLevelStatus(TutorialType.PROFILE_NAME);
        SetProfileName(name, isFromFBSync: false);
    }

    static string ToBase64(string text) => Convert.ToBase64String(Encoding.UTF8.GetBytes(NotEmpty(text)));

    // The server takes an empty text for a missing one.
    static string NotEmpty(string text) => text is "" ? " " : text;

    void SendProfile(Action<bool>? callback, UpdateProfileRequest change) =>
        game.serverGameState.UpdateGameState(change, callback is null ? null : answer => callback(answer is not null));
}
