namespace Rimvale.Game;

partial class ServerGameState
{
    Action? _sessionDownloadCompleteCallBack;

    string SessionQuestion => game.SessionParts.GetQuestion(game.ServerCompatibility.ServerVersion);

    /// <summary>Downloads the player's session, and calls back once it is complete. After each failure, the player can try again.</summary>
    public void InitiateSessionDownload(Action callBack)
    {
        _sessionDownloadCompleteCallBack = callBack;
        DownloadUserSession();
    }

    /// <summary>Downloads the player's session again, and replaces the current one.</summary>
    public void DownloadUserSession() => SendAfterUpdates(SessionQuestion, "getUserSession", reply =>
    {
        if (reply.isSuccess && game.SessionParts.ReadAll(reply.responseObj) is var missing)
        {
            if (missing is [])
            {
                CompleteSession();
                return;
            }
            Log.Warning($"These parts of the session are missing or can't be read: {string.Join(", ", missing)}");
        }
        game.RVAnalytics.LogEvent(
            RVAnalytics.Event.NoNetworkOnLaunch,
            ("api", "session_download"),
            ("error", game.InternetValidator.IsInternetAvailable ? "Server Error" : "No Network"));
        game.AskToTryAgain(DownloadUserSession, canLeave: false);
    });

    void CompleteSession()
    {
        var session = game.gameSessionManager;
        var device = game.RVNativeHelper;
        var knownAs = session.UserProfile.device_name;
        if (knownAs != device.DeviceName && knownAs != device.DeviceModel) session.SetDeviceName();
        if (session.UserProfile.app_version != device.GameVersion || session.UserProfile.time_zone != device.TimeZone)
            session.UpdateUserProfileInfo(UPDATE_PRIFILE_TYPE.APP_VERSION);

        // Only the start waits for the session. Later downloads just replace it.
        var callBack = _sessionDownloadCompleteCallBack;
        _sessionDownloadCompleteCallBack = null;
        callBack?.Invoke();
    }
}
