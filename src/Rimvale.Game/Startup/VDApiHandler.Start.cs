using System.Text.Json;
using System.Text.Json.Nodes;

namespace Rimvale.Game;

// The way from the first call to the player's session. What fails is asked again when the player wants it, and nothing else.
partial class VDApiHandler
{
    Action _userBasicDetailsLoadSuccess = null!;
    Action _gameInfoLoadCallBack = null!;
    Action _sessionLoadCallBack = null!;
    Task<RG_VDDataHolder?>? _savedGameInfo;
    bool _isPendingGameApitriggered;

    /// <summary>Where the player is, as the server sees it.</summary>
    public string countryName { get; private set; } = "";

    /// <summary>Signs the player in, and calls back in this order.</summary>
    /// <param name="userBasicDetailsLoadSuccess">The player is known.</param>
    /// <param name="gameInfoCallBack">The configuration is there.</param>
    /// <param name="sessionCallBack">The player's session is there, and with it everything.</param>
    public void ProcessVdOperations(Action userBasicDetailsLoadSuccess, Action gameInfoCallBack, Action sessionCallBack)
    {
        (_userBasicDetailsLoadSuccess, _gameInfoLoadCallBack, _sessionLoadCallBack) = (userBasicDetailsLoadSuccess, gameInfoCallBack, sessionCallBack);
        // Most likely it is still the right one, and there is nothing else to do while the server thinks.
        if (game.gameInfoFiles.HasRefinedCopy) _savedGameInfo = Task.Run(game.gameInfoFiles.LoadSavedData);
        GetCurrentUserDetails();
    }

    void GetCurrentUserDetails() => Run(game.webRequestHandler.Request(
        WEB_REQUEST_TYPE.POST,
        $"{game.Servers.RestHost}/users/gameStart.json",
        "gameStartAPI",
        reply =>
        {
            if (reply.isSuccess && StartReply.Read(reply.callBackData) is { } start)
            {
                UserDetailsSuccess(start);
                return;
            }
            ReportFailure("gameStart", reply);
            AskToTryAgain(
                RVConstants.Alert_No_internet,
                reply.isInterNetConnectionAvailable ? RVConstants.Alert_USER_DETAILS_FAILED : RVConstants.Alert_No_internet,
                GetCurrentUserDetails);
        },
        form: new Dictionary<string, string>
        {
            ["gameVersion"] = game.RVNativeHelper.GameVersion,
            ["username"] = game.gameSessionManager.UserID,
            ["platform"] = "android",
            ["buildtype"] = "production",
        }));

    void UserDetailsSuccess(StartReply start)
    {
        var run = game.runTimeInfoHandler;
        if (start.serverDownAlert != "")
        {
            End(Wording.Plain(start.serverDownAlert), RVConstants.Alert, [], static _ => { });
            return;
        }
        if (!start.isGameVersionExists)
        {
            End(
                RVConstants.Alert_Download_Latest_Version,
                RVConstants.Alert_Update_Available,
                [RVConstants.UpgradeNow],
                _ => game.RVNativeHelper.OpenLink(start.gameLink));
            return;
        }

        run.gameCode = start.gameCode;
        run.ABTestingId = start.ABTestingId;
        run.installTimeStamp = start.installTime;
        (run.currentUserClanId, run.currentClanName, run.currentClanIconId, run.currentUserRole) =
            (start.clanId, start.clanName, start.clanImageId, start.role);
        LearnGifts(start.donatedCardsList);
        run.gameSubVersion = start.version;
        if (start.serverTime > 0) game.serverTimer.ServerStartTimeInMilliSec = start.serverTime;
        guestName = start.vdName;
        countryName = start.country;
        if (start.isLogin && start.username != "") game.gameSessionManager.TakeUserID(start.username);
        // Who has lost the secret of their account logs in as well.
        if (start.isLogin && game.playerIdentity.IsKnown) CheckAndDownloadGameInfo();
        else AddUser(CheckAndDownloadGameInfo);
    }

    /// <summary>Tells why the player can't go on in this run. It also stays on the splash.</summary>
    void End(Wording why, Wording title, AlertButton[] buttons, Action<string> closed)
    {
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
            && !(RVConstants.IsDevelopment && Host.Settings.GetText(RVConstants.RefineGameInfo) != ""))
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

    /// <summary>Takes the archive over once all of it is read. Until then the old configuration stays as it is.</summary>
    IEnumerator<Wait> RefineGameInfo(byte[] archive)
    {
        var refining = Task.Run(() => game.gameInfoFiles.RefineGameInfo(archive));
        yield return Wait.For(refining);
        if (!refining.IsCompletedSuccessfully)
        {
            Log.Error($"The downloaded configuration can't be used: {refining.Exception?.InnerException?.Message}");
            DownloadGameInfoFailed();
            yield break;
        }
        // Only now, or the next start would take the old copy for the new one.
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
        Host.Settings.Set(RVConstants.RefineGameInfo, "");
        game.InstallConfiguration(configuration);
        _gameInfoLoadCallBack();

        var local = game.gameSessionManager.userLocalDB.gameLocalData;
        if (local.gameMatchId == "")
        {
            game.serverGameState.InitiateSessionDownload(OnSessionLoadCompletion);
            return;
        }
        game.serverGameState.PendingGameResultAPI(local.gameMatchId, _ =>
        {
            local.gameMatchId = "";
            game.gameSessionManager.SaveUserLocalDB();
            _isPendingGameApitriggered = true;
            game.serverGameState.InitiateSessionDownload(OnSessionLoadCompletion);
        });
    }

    void OnSessionLoadCompletion()
    {
        var session = game.gameSessionManager;
        if (session.ProfileName == "") session.SetProfileName(guestName, isFromFBSync: false);
        if (countryName != "") session.UserProfile.country_name = countryName;
        // On another machine, perhaps.
        if (session.UserProfile is { facebook_id: not "" } profile && profile.name != profile.social_name) session.userLocalDB.isProfileNameModified = true;
        session.SaveUserLocalDB();
        _sessionLoadCallBack();
        if (_isPendingGameApitriggered) ReportPendingGame();
        _isPendingGameApitriggered = false;
    }

    /// <summary>The match that was left open is a finished game for the quests all the same.</summary>
    void ReportPendingGame()
    {
        var ball = game.gameSessionManager.selectedBallID is { Length: > 0 } selected ? selected : VDConstants.DEFAULT_BALL;
        MatchQuests.ReportBall(game, QuestEventType.COMPLETE_GAMES, ball);
    }

    void ReportFailure(string api, WebRequestInfo reply) => game.RVAnalytics.LogEvent(
        RVAnalytics.Event.NoNetworkOnLaunch,
        ("api", api),
        ("error", reply.isInterNetConnectionAvailable && game.internetValidator.IsInternetAvailable ? "Server Error" : "No Network"),
        ("error_description", reply.errorDescription));

    /// <summary>What the server answers to the first call.</summary>
    /// <param name="isLogin">Whether it knows the player.</param>
    sealed record StartReply(bool isLogin)
    {
        public string serverDownAlert { get; init; } = "";
        public string gameLink { get; init; } = "";

        /// <summary>The id that the player goes by.</summary>
        public string username { get; init; } = "";

        public bool isGameVersionExists { get; init; }
        public string gameCode { get; init; } = "";
        public string ABTestingId { get; init; } = "";
        public string version { get; init; } = "";
        public string vdName { get; init; } = "";
        public string country { get; init; } = "";
        public string clanId { get; init; } = "";
        public string clanName { get; init; } = "";
        public string clanImageId { get; init; } = "";
        public string role { get; init; } = "";

        public IReadOnlyList<GivenCard> donatedCardsList { get; init; } = [];

        // Milliseconds since 1970.
        public long serverTime { get; init; }
        public long installTime { get; init; }

        /// <summary>Reads the answer, whose values may be texts. Without the player there is none.</summary>
        public static StartReply? Read(byte[] reply)
        {
            try
            {
                if (JsonNode.Parse(reply, documentOptions: new() { AllowDuplicateProperties = false }) is JsonObject values && Flag("isLogin") is { } isLogin)
                {
                    return new(isLogin)
                    {
                        serverDownAlert = Text("serverDownAlert"),
                        gameLink = Text("gameLink"),
                        username = Text("username"),
                        isGameVersionExists = Flag("isGameVersionExists") ?? true,
                        gameCode = Text("gameCode"),
                        ABTestingId = Text("ABTestingId"),
                        version = Text("version"),
                        vdName = Text("vdName"),
                        country = Text("country", "IN"),
                        clanId = Text("clanId"),
                        clanName = Text("clanName"),
                        clanImageId = Text("clanImageId"),
                        role = Text("role"),
                        donatedCardsList = values[nameof(donatedCardsList)].Deserialize(MailFormat.Default.IReadOnlyListGivenCard) ?? [],
                        serverTime = Number("ctms"),
                        installTime = Number("intms"),
                    };
                }
                Log.Warning("The server's first answer doesn't say whether it knows the player.");
                return null;

                string Text(string name, string missing = "") => values[name]?.ToString() ?? missing;

                long Number(string name) => Numbers.Read(Text(name));

                bool? Flag(string name) => Text(name).ToLowerInvariant() switch
                {
                    "" => null,
                    "false" or "0" => false,
                    _ => true,
                };
            }
            catch (JsonException error)
            {
                Log.Warning($"The server's first answer can't be read: {error.Message}");
                return null;
            }
        }
    }
}
