using System.Text.Json;
using System.Text.Json.Serialization;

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
        if (game.playerIdentity.LoginNonce is not { } nonce)
        {
            AskToTryAgain(RVConstants.Alert_UnableToSave, RVConstants.Alert_UnableToSave, () => AddUser(username, onAdded));
            return;
        }
        var device = game.RVNativeHelper;
        var url = RVWebRequestHandler.AddQuery(
            $"{game.URL_PREFIX}/users/login.json",
            ("username", username),
            ("deviceId", device.DeviceName),
            ("facebookId", ""),
            ("installAppVersion", device.GameVersion),
            ("useridfa", ""),
            ("deviceType", device.DeviceModel),
            ("osVersion", device.OSVersion),
            ("platform", "Android"));
        Run(game.webRequestHandler.Request(WEB_REQUEST_TYPE.GET, url, "addUser", Answer, nonce: nonce));

        void Answer(WebRequestInfo reply)
        {
            if (reply.Read(UserDetailsFormat.Default.NewUser, "The new account") is { userDet: { } user }) AddUserSuccess(user, onAdded);
            else if (reply.isForbidden && username != "") AskToBeginAnew();
            else AddUserFail(reply, () => AddUser(username, onAdded));
        }

        // The secret is lost, and the server gives it only once. Who leaves may still find the file.
        void AskToBeginAnew() => game.CreateAlert(new(RVConstants.Alert_SecretLost, [RVConstants.No, RVConstants.Yes], answer =>
        {
            if (answer == RVConstants.No) Host.Quit();
            else AddUser(answer == RVConstants.Yes ? "" : username, onAdded);
        }));
    }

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
            if (!game.gameSessionManager.SaveUserLocalDB() || !game.playerIdentity.Learn(user.username, user.secret))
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
        if (reply.isInterNetConnectionAvailable) AskToTryAgain(RVConstants.Alert_UnableToCreateUser, RVConstants.Alert_ADD_USER_FAILED, tryAgain);
        else AskToTryAgain(RVConstants.Alert_No_internet, RVConstants.Alert_No_internet, tryAgain);
    }

    void AskToTryAgain(string text, string analyticsId, Action tryAgain) => game.CreateAlert(new(
        text,
        [RVConstants.Try_Again],
        // Also when a more urgent alert took its place, for nobody else goes on.
        _ => tryAgain())
    {
        AnalyticsId = analyticsId,
    });
}

sealed record NewUser(UserDetails userDet);

/// <summary>A new account as the server tells of it.</summary>
/// <param name="intms">When it was made, in milliseconds since 1970.</param>
/// <param name="version">The version of the configuration.</param>
sealed record UserDetails(
    string username, string secret = "", string name = "", string bucketName = "", string bucketCode = "", string? intms = null, string? version = null);

[JsonSourceGenerationOptions(RespectNullableAnnotations = true, RespectRequiredConstructorParameters = true)]
[JsonSerializable(typeof(NewUser))]
sealed partial class UserDetailsFormat : JsonSerializerContext;
