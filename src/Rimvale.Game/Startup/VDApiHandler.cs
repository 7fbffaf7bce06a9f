namespace Rimvale.Game;

/// <summary>Talks to the server of accounts while the game starts.</summary>
public sealed partial class VDApiHandler(MainGameHandler game) : Component
{
    /// <summary>The name that the server gave a new player.</summary>
    public string guestName { get; private set; } = "";

    /// <summary>
    /// Makes the player an account, or fetches the secret of one that is older than secrets. It is the same account however often the answer is
    /// lost or can't be saved: the login is on file before it is sent, and stays there until the account is.
    /// </summary>
    /// <param name="onAdded">Called once the account is on file. Until then the player is asked to try again.</param>
    public void AddUser(Action onAdded) => AddUser(game.gameSessionManager.UserID, onAdded);

    void AddUser(string username, Action onAdded)
    {
        if (game.PlayerIdentity.LoginNonce is not { } nonce)
        {
            AskToTryAgain(RVConstants.Alert_UnableToSave, RVConstants.Alert_UnableToSave, () => AddUser(username, onAdded));
            return;
        }
        var device = game.RVNativeHelper;
        var login = new LoginRequest(
            username, device.DeviceName, installAppVersion: device.GameVersion, useridfa: "", deviceType: device.DeviceModel,
            osVersion: device.OSVersion, platform: "Android");
        Run(game.webRequestHandler.Request(login, Answer, nonce));

        void Answer(NewUser? answer, WebRequestInfo reply)
        {
            if (answer is not null) AddUserSuccess(answer.userDet, onAdded);
            else if (reply.IsForbidden && username != "") AskToBeginAnew();
            else AddUserFail(reply, () => AddUser(username, onAdded));
        }

        // The secret is lost, and the server gives it only once. Who leaves may still find the file.
        void AskToBeginAnew() => game.CreateAlert(new(RVConstants.Alert_SecretLost, [RVConstants.No, RVConstants.Yes], answer =>
        {
            if (answer == RVConstants.No) Host.Quit();
            else AddUser(answer == RVConstants.Yes ? "" : username, onAdded);
        }));
    }

    /// <summary>
    /// Gets the key to the game of the account at which the player is signed in, because this machine has lost it. An account without a
    /// game gets a new one.
    /// </summary>
    void AddUserOfAccount() => game.fbManager.RecoverGame((key, reply) =>
    {
        if (key is not null) Keep(key);
        else if (reply.IsForbidden) AddUserForAccount();
        else AddUserFail(reply, AddUserOfAccount);

        void Keep(AccountKey key)
        {
            var local = game.gameSessionManager.userLocalDB;
            local.vdID = local.guestID = local.userID = key.username;
            if (game.gameSessionManager.SaveUserLocalDB() && game.PlayerIdentity.Learn(key.username, key.secret)) GetCurrentUserDetails();
            else AskToTryAgain(RVConstants.Alert_UnableToSave, RVConstants.Alert_UnableToSave, () => Keep(key));
        }
    });

    void AddUserForAccount() => AddUser(() => game.fbManager.LinkGame(_ => CheckAndDownloadGameInfo()));

    void AddUserSuccess(UserDetails user, Action onAdded)
    {
        var local = game.gameSessionManager.userLocalDB;
        local.vdID = local.guestID = local.userID = user.username;
        (local.bucketName, local.bucketCode, guestName) = (user.bucketName, user.bucketCode, user.name);
        game.runTimeInfoHandler.installTimeStamp = Numbers.Read(user.intms);
        game.runTimeInfoHandler.gameSubVersion = user.version ?? game.runTimeInfoHandler.gameSubVersion;
        Keep();

        void Keep()
        {
            // The second of these forgets the login, so it must be the last.
            if (!game.gameSessionManager.SaveUserLocalDB() || !game.PlayerIdentity.Learn(user.username, user.secret ?? ""))
            {
                AskToTryAgain(RVConstants.Alert_UnableToSave, RVConstants.Alert_UnableToSave, Keep);
                return;
            }
            game.RVAnalytics.LogEvent(
                RVAnalytics.Event.FirstLaunch,
                ("user_name", guestName),
                ("vd_id", local.vdID),
                ("app_version", game.RVNativeHelper.GameVersion),
                ("bucket_code", local.bucketCode),
                ("bucket_name", local.bucketName));
            onAdded();
        }
    }

    void AddUserFail(WebRequestInfo reply, Action tryAgain)
    {
        ReportFailure("addUser", reply);
        if (reply.isInterNetConnectionAvailable)
            AskToTryAgain(RVConstants.Alert_UnableToCreateUser, RVConstants.Alert_ADD_USER_FAILED, tryAgain);
        else AskToTryAgain(RVConstants.Alert_No_internet, RVConstants.Alert_No_internet, tryAgain);
    }

    /// <summary>The game can't start without it.</summary>
    void AskToTryAgain(string why, string analyticsId, Action tryAgain) =>
        game.AskToTryAgain(tryAgain, canLeave: false, why: why, analyticsId: analyticsId);
}
