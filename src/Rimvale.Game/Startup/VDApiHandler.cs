namespace Rimvale.Game;

/// <summary>
/// The client that signs the player in and loads the configuration when the game starts. It also handles the player's mail.
/// </summary>
public sealed partial class VDApiHandler(MainGameHandler game) : Component
{
    /// <summary>The player's name, as the server sent it during the start. A new player gets their name from the server.</summary>
    public string guestName { get; private set; } = "";

    /// <summary>
    /// Creates an account for the player, or fetches the secret of an account that was created before there were secrets. If the response
    /// is lost or can't be saved, retries get the same account: the login's nonce is saved before it is sent, and kept until the account is
    /// saved.
    /// </summary>
    /// <param name="onAdded">Called once the account is saved. After a failure, the player is asked to try again.</param>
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

        // The player's secret is lost, and the server sends it only once. A player who quits now may still find the file that contains it.
        void AskToBeginAnew() => game.CreateAlert(new(RVConstants.Alert_SecretLost, [RVConstants.No, RVConstants.Yes], answer =>
        {
            if (answer == RVConstants.No) Host.Quit();
            else AddUser(answer == RVConstants.Yes ? "" : username, onAdded);
        }));
    }

    /// <summary>
    /// Requests the key to the signed-in account's saved game, which this machine doesn't have. If the account has no saved game, creates
    /// one.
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
            // Learn deletes the saved nonce of the login, so it must come last: if saving fails, the login must be repeatable.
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

    /// <summary>Asks the player to try again. They can't cancel, because the game can't start without this step.</summary>
    void AskToTryAgain(string why, string analyticsId, Action tryAgain) =>
        game.AskToTryAgain(tryAgain, canLeave: false, why: why, analyticsId: analyticsId);
}
