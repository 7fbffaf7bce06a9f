namespace Rimvale.Game;

// The steps of the start, from the first request to the player's session. After a failure, the player can retry the failed step. The
// earlier steps aren't repeated.
partial class VDApiHandler
{
    /// <summary>
    /// The time after which the player can start again if the server doesn't respond, in real seconds. Each response starts it again.
    /// </summary>
    const float Patience = 8;

    Action _userBasicDetailsLoadSuccess = null!;
    Action _gameInfoLoadCallBack = null!;
    Action _sessionLoadCallBack = null!;
    Task<RG_VDDataHolder?>? _savedGameInfo;
    Routine? _restartOffer;
    bool _isPendingGameApitriggered;

    /// <summary>
    /// Whether the open saved game belongs to a guest who has signed out, because the last run was ended before it could close that game.
    /// </summary>
    bool HasGuestLeft => game.PlayerIdentity.Keys.Current is { IsVisit: true } key && !game.fbManager.IsLoggedInAt(key.Server);

    /// <summary>
    /// Signs the player in, and then loads the configuration and the player's session. The callbacks are called in this order.
    /// </summary>
    /// <param name="userBasicDetailsLoadSuccess">Called when the player is signed in.</param>
    /// <param name="gameInfoCallBack">Called when the configuration has loaded.</param>
    /// <param name="sessionCallBack">Called when the player's session has loaded, which is the last step.</param>
    public void ProcessVdOperations(Action userBasicDetailsLoadSuccess, Action gameInfoCallBack, Action sessionCallBack)
    {
        (_userBasicDetailsLoadSuccess, _gameInfoLoadCallBack, _sessionLoadCallBack) =
            (userBasicDetailsLoadSuccess, gameInfoCallBack, sessionCallBack);
        // If there are still changes to send, the guest's key is needed for that first.
        if (HasGuestLeft && game.Outbox.Waiting.Count == 0 && game.PlayerIdentity.Keys.EndVisit())
        {
            game.ReloadGame();
            return;
        }
        // Read the saved configuration while waiting for the server. Most likely it is still up to date.
        if (game.GameInfoFiles.HasRefinedCopy) _savedGameInfo = Task.Run(game.GameInfoFiles.LoadSavedData);
        _restartOffer = Run(OfferToStartAgain());
        GetCurrentUserDetails();
    }

    /// <summary>
    /// Tells the player if the server doesn't respond, and offers to begin the start again. The request itself would only fail much later.
    /// </summary>
    IEnumerator<Wait> OfferToStartAgain()
    {
        var (since, contacts) = (Clock.RealNow, game.InternetValidator.Contacts);
        while (!IsComplete())
        {
            yield return Wait.NextFrame;
            // If a step has failed, there is an alert about that already.
            if (game.popupController.Unanswered is not [] || contacts != game.InternetValidator.Contacts)
                (since, contacts) = (Clock.RealNow, game.InternetValidator.Contacts);
            if (Clock.RealNow - since < Patience || IsComplete()) continue;
            var lastContacts = contacts;
            game.CreateAlert(new(RVConstants.Alert_No_internet, [RVConstants.Try_Again], _ =>
            {
                if (IsStuck()) game.ReloadGame();
            })
            { IsStillValid = IsStuck });

            bool IsStuck() => !IsComplete() && lastContacts == game.InternetValidator.Contacts;
        }

        bool IsComplete() => game.runTimeInfoHandler.launchOperationsCompleted;
    }

    void GetCurrentUserDetails() => Run(game.webRequestHandler.Request(
        new StartRequest(FindUserName(), game.RVNativeHelper.GameVersion),
        (start, reply) =>
        {
            if (start is not null)
            {
                UserDetailsSuccess(start);
                return;
            }
            ReportFailure("gameStart", reply);
            AskToTryAgain(
                RVConstants.Alert_No_internet,
                reply.isInterNetConnectionAvailable ? RVConstants.Alert_USER_DETAILS_FAILED : RVConstants.Alert_No_internet,
                GetCurrentUserDetails);
        }));

    /// <summary>
    /// Returns the player's id for the start request. If the start is trying the key to another saved game, returns the id in that key.
    /// </summary>
    string FindUserName()
    {
        var (session, account) = (game.gameSessionManager, game.PlayerIdentity.Account);
        return account == "" || account == session.CurrentUserGuestID ? session.UserID : account;
    }

    void UserDetailsSuccess(StartAnswer start)
    {
        var run = game.runTimeInfoHandler;
        game.ServerCompatibility.LearnVersion(start.serverVersion);
        if (start.serverDownAlert != "")
        {
            game.CreateAlert(new(Wording.Plain(start.serverDownAlert), [RVConstants.Try_Again], _ => GetCurrentUserDetails()));
            return;
        }
        if (!start.isGameVersionExists)
        {
            // Some servers send no link to the new version.
            var hasLink = start.gameLink is not "";
            End(
                hasLink ? RVConstants.Alert_Download_Latest_Version : RVConstants.Alert_Ask_For_Latest_Version,
                RVConstants.Alert_Update_Available,
                hasLink ? [RVConstants.UpgradeNow] : [],
                _ =>
                {
                    if (hasLink) game.OpenLink(start.gameLink);
                });
            return;
        }

        if (HasGuestLeft && game.PlayerIdentity.Keys.Current.Server == start.serverId && game.Outbox.Waiting.Count > 0)
        {
            run.gameCode = start.gameCode;
            Run(SendChangesOfGuest());
            return;
        }
        if (!TryConfirmGame(start)) return;

        run.gameCode = start.gameCode;
        run.ABTestingId = start.ABTestingId;
        run.installTimeStamp = start.intms ?? 0;
        (run.currentUserClanId, run.currentClanName, run.currentClanIconId, run.currentUserRole) =
            (start.clanId ?? "", start.clanName ?? "", start.clanImageId ?? "", start.role ?? "");
        LearnGifts(start.donatedCardsList ?? []);
        run.gameSubVersion = start.version;
        if (start.ctms > 0) game.serverTimer.TakeFirstTime(start.ctms);
        guestName = start.vdName ?? "";
        if (start is { isLogin: true, username: { Length: > 0 } id }) game.gameSessionManager.TakeUserID(id);
        Run(SignIn());

        IEnumerator<Wait> SignIn()
        {
            if (game.Servers.GameCode is not "" and var code)
                yield return Wait.For(Run(VdPathOverRideInitilizer.OverRideGameCode(game, code)));
            // Even if the server knows the player, they must log in again when this machine has lost their secret.
            if (start.isLogin && game.PlayerIdentity.IsKnown) CheckAndDownloadGameInfo();
            else if (!game.fbManager.IsLoggedIn) AddUser(CheckAndDownloadGameInfo);
            // Older servers send no id. They only send the key to the account's saved game if the request comes from a player with a key,
            // so create a player first.
            else if (start.serverId == "") AddUserForAccount();
            else AddUserOfAccount();
        }
    }

    /// <summary>Sends the last changes to the game of a guest who has signed out, and restarts with a game of this machine.</summary>
    IEnumerator<Wait> SendChangesOfGuest()
    {
        yield return game.Outbox.Deliver();
        if (game.Outbox.Waiting.Count == 0) game.ReloadGame();
        else AskToTryAgain(RVConstants.Alert_No_internet, RVConstants.Alert_No_internet, () => Run(SendChangesOfGuest()));
    }

    /// <summary>
    /// Returns whether the open saved game is the one to play on this server. If not, the start continues with another key.
    /// </summary>
    bool TryConfirmGame(StartAnswer start)
    {
        game.fbManager.EnterServer(start.serverId);
        var identity = game.PlayerIdentity;
        switch (identity.Keys.Judge(start.serverId, start.isLogin, game.fbManager.IsLoggedIn, identity.FindKeysOfOtherAddresses()))
        {
            case StartStep.AskAgain:
                GetCurrentUserDetails();
                return false;
            case StartStep.Restart:
                game.ReloadGame();
                return false;
            case StartStep.Unsaved:
                AskToTryAgain(RVConstants.Alert_UnableToSave, RVConstants.Alert_UnableToSave, GetCurrentUserDetails);
                return false;
            default:
                return true;
        }
    }

    /// <summary>Stops the start, and shows the reason in an alert and on the splash screen.</summary>
    void End(Wording why, Wording title, AlertButton[] buttons, Action<string> closed)
    {
        _restartOffer?.Stop();
        game.splashLoading?.ShowReason(why);
        game.CreateAlert(new(why, buttons, closed) { Title = title });
    }

    void CheckAndDownloadGameInfo()
    {
        _userBasicDetailsLoadSuccess();
        var local = game.gameSessionManager.userLocalDB;
        if (_savedGameInfo is not null
            && local.gameInfoVersion == game.runTimeInfoHandler.gameSubVersion
            && local.gameVersion == game.RVNativeHelper.GameVersion
            && local.gameLocalData.currentLanguage == Language
            && Host.Settings.GetText(RVConstants.RefineGameInfo) == "")
            Run(ReadGameInfo(_savedGameInfo));
        else
            DownloadGameInfo();
    }

    IEnumerator<Wait> ReadGameInfo(Task<RG_VDDataHolder?> reading)
    {
        yield return Wait.For(reading);
        if (reading is { IsCompletedSuccessfully: true, Result: { } saved }) GameinfoLoadedSuccessfully(saved);
        else DownloadGameInfo();
    }

    string Language => LocalizationManager.Of(Host).GetCurrentLanguage;

    void DownloadGameInfo()
    {
        var url = RVWebRequestHandler.AddQuery(
            $"{game.URL_PREFIX}/game-info/download.json", ("username", game.gameSessionManager.UserID), ("language", Language));
        Run(game.webRequestHandler.Request(WEB_REQUEST_TYPE.GET, url, "gameInfoDownload", reply =>
        {
            if (reply.isSuccess)
            {
                Run(RefineGameInfo(reply.callBackData));
                return;
            }
            ReportFailure("gameinfo", reply);
            if (reply.isInterNetConnectionAvailable) DownloadGameInfoFailed();
            else AskToTryAgain(RVConstants.Alert_No_internet, RVConstants.Alert_No_internet, DownloadGameInfo);
        }));
    }

    /// <summary>
    /// Replaces the saved configuration with a downloaded archive. If the archive can't be read, the old configuration is kept.
    /// </summary>
    IEnumerator<Wait> RefineGameInfo(byte[] archive)
    {
        var refining = Task.Run(() => game.GameInfoFiles.RefineGameInfo(archive));
        yield return Wait.For(refining);
        if (!refining.IsCompletedSuccessfully)
        {
            Log.Error($"The downloaded configuration can't be used: {refining.Exception?.InnerException?.Message}");
            game.ServerCompatibility.NoteUnreadable();
            DownloadGameInfoFailed();
            yield break;
        }
        // Save the new version number only after the archive was read. Otherwise, after a failure, the next start would take the old copy
        // for the new version.
        var local = game.gameSessionManager.userLocalDB;
        (local.gameInfoVersion, local.gameVersion, local.gameLocalData.currentLanguage) =
            (game.runTimeInfoHandler.gameSubVersion, game.RVNativeHelper.GameVersion, Language);
        game.gameSessionManager.SaveUserLocalDB();
        GameinfoLoadedSuccessfully(refining.Result);
    }

    void DownloadGameInfoFailed() =>
        AskToTryAgain(RVConstants.Alert_UnableToDownloadTheGameContent, RVConstants.Alert_DOWNLOAD_GAMEINFO_FAILED, DownloadGameInfo);

    void GameinfoLoadedSuccessfully(RG_VDDataHolder configuration)
    {
        _savedGameInfo = null;
        if (game.Servers.GameCode == "") Host.Settings.Set(RVConstants.RefineGameInfo, "");
        game.InstallConfiguration(configuration);
        _gameInfoLoadCallBack();

        var local = game.gameSessionManager.userLocalDB.gameLocalData;
        if (local.gameMatchId != "")
        {
            // The session is downloaded after this update has arrived, so it includes the match's result.
            game.serverGameState.PendingGameResultAPI(local.gameMatchId);
            local.gameMatchId = "";
            game.gameSessionManager.SaveUserLocalDB();
            _isPendingGameApitriggered = true;
        }
        game.serverGameState.InitiateSessionDownload(OnSessionLoadCompletion);
    }

    void OnSessionLoadCompletion()
    {
        var session = game.gameSessionManager;
        if (session.ProfileName == "") session.SetProfileName(guestName, isFromFBSync: false);
        // The player may have changed their name on another machine.
        if (session.UserProfile is { facebook_id: not "" } profile && profile.name != profile.social_name)
            session.userLocalDB.isProfileNameModified = true;
        session.SaveUserLocalDB();
        _sessionLoadCallBack();
        if (_isPendingGameApitriggered) ReportPendingGame();
        _isPendingGameApitriggered = false;
    }

    /// <summary>Counts one completed game for the quests: the match whose result an earlier run couldn't report.</summary>
    void ReportPendingGame()
    {
        var ball = game.gameSessionManager.selectedBallID is { Length: > 0 } selected ? selected : VDConstants.DEFAULT_BALL;
        game.questTaskHandler.ReportBall(QuestEventType.COMPLETE_GAMES, ball);
    }

    void ReportFailure(string api, WebRequestInfo reply) => game.RVAnalytics.LogEvent(
        RVAnalytics.Event.NoNetworkOnLaunch,
        ("api", api),
        ("error", reply.isInterNetConnectionAvailable && game.InternetValidator.IsInternetAvailable ? "Server Error" : "No Network"),
        ("error_description", reply.errorDescription));
}
