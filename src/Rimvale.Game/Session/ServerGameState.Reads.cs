using System.Text.Json;

namespace Rimvale.Game;

partial class ServerGameState
{
    /// <summary>The delay before a part of the session is requested again after a failure, in real seconds.</summary>
    const float RefreshPause = 15;

    /// <summary>The time that the server may need for a change that is due, in seconds.</summary>
    const int ServersDelay = 3;

    /// <summary>The parts of the session that are being refreshed. Another request for one of them does nothing.</summary>
    readonly HashSet<Type> _refreshing = [];

    /// <summary>The ids of the timers that refresh parts of the session when the server is due to change them.</summary>
    readonly Dictionary<Type, string> _changes = [];

    /// <summary>Downloads the global leaderboard. The callback gets an empty text if that fails.</summary>
    public void DownloadGlobalLB(Action<string> callBack) =>
        Ask(new GlobalBoardQuestion(1, 100), (board, reply) =>
        {
            callBack(board?.leaderboardInfo ?? "");
            if (!reply.isSuccess) DisplayPopUp();
        });

    /// <summary>
    /// Downloads the player's league group, including all points so far. The callback gets an empty text if that fails. There is no alert
    /// then, because this also runs in the background.
    /// </summary>
    public void DownloadLeagueLB(Action<string> callBack) =>
        AskAfterUpdates(new LeagueBoardQuestion(1, 100), board => callBack(board?.leagueLbInfo ?? ""));

    /// <summary>Claims the reward for linking a social account.</summary>
    /// <param name="callBack">
    /// Called with the rewards when the server has sent them, and must give them to the player. Not called if the server granted none.
    /// </param>
    public void OnFbLoginRewardClaim(Action<MatchRewards> callBack)
    {
        // The claim will certainly reach the server, so don't offer the reward again.
        game.gameSessionManager.SpecialStats.fb_login_reward = true;
        UpdateGameState(new ClaimLoginRewardRequest(), granted =>
        {
            if (SessionReader.ReadRewards(granted.rewardDetails) is { } rewards) callBack(rewards);
        });
    }

    /// <summary>
    /// Requests the id for the next rewarded video. It is empty if none is left today. If the callback gets false, the request failed, and
    /// the caller must tell the player.
    /// </summary>
    public void DownloadStartRewardVideo_UniqueID(Action<bool> callBack) => AskAfterUpdates(new StartVideoQuestion(), video =>
    {
        if (video is not null)
            (game.runTimeInfoHandler.rewardVideoUniqueId, game.runTimeInfoHandler.avilableRewardVideoAds) =
                (video.uniqueAdId, video.availableVideoAds);
        callBack(video is not null);
    });

    /// <summary>
    /// Asks the server for an opponent on a court. If the callback gets null, the request failed: the caller must find another opponent,
    /// and tell the player if necessary.
    /// </summary>
    /// <param name="room">The room in which the player already waits, if the game asks again.</param>
    public void GetPVPMatchMakingInfo(string entityID, RGGameType kind, string? room, Action<PVPMatchMakingInfo?> callBack) =>
        Ask(new FindOpponentQuestion(entityID, game_type: kind, room: room), (found, _) =>
            callBack(found is null ? null : SessionReader.ReadMatchMaking(found.pvpMatchMaking)));

    /// <summary>Tells the server that the player no longer waits for an opponent on the chosen court.</summary>
    public void EndPVPMatch() => Ask(new EndSearchQuestion(game.gameSessionManager.challengeInfo?.ID ?? ""), static (_, _) => { });

    /// <summary>Downloads the free boxes again, and calls back with whether that succeeded.</summary>
    public void DownloadSpecialBoxesInfo(Action<bool> callBack) => RefreshPart<FreeBoxesInfo>(callBack);

    /// <summary>Downloads a part of the session again. Repeats a failed request without telling the player.</summary>
    public void Refresh<TPart>()
    {
        if (!_refreshing.Add(typeof(TPart))) return;
        SendAfterUpdates(GetQuestion(typeof(TPart)), SessionPartAttribute.Of(typeof(TPart)).Query, reply =>
        {
            _refreshing.Remove(typeof(TPart));
            if (GetResult(reply) is { } result) game.SessionParts.Read(typeof(TPart), result);
            else Run(TryAgain());
        });

        IEnumerator<Wait> TryAgain()
        {
            yield return Wait.RealSeconds(RefreshPause);
            Refresh<TPart>();
        }
    }

    /// <summary>Refreshes a part of the session when the server is due to change it. A later call replaces the time.</summary>
    /// <param name="due">The server's time of the change, in seconds since 1970. Null if the part stays as it is.</param>
    public void RefreshAt<TPart>(long? due)
    {
        if (_changes.Remove(typeof(TPart), out var last)) game.timerManager.RemoveTimer(last);
        if (due is not { } end) return;
        var now = game.serverTimer.ServerTimeStamp;
        // Pass an update callback, even an empty one: without it, the timer never completes.
        _changes[typeof(TPart)] = game.timerManager.AddTimer(now, Math.Max(0, end - now) + ServersDelay,
            Refresh<TPart>, static (_, _) => { });
    }

    /// <summary>Downloads the counters of streaks, videos and tickets again. If that fails, they stay as they are.</summary>
    public void RefreshSpecialStats() => RefreshQuietly<SpecialStats>();

    /// <summary>Downloads a part of the session again. If that fails, it stays as it is, and the player isn't told.</summary>
    /// <param name="done">Called when the part has been replaced.</param>
    public void RefreshQuietly<TPart>(Action? done = null) => RefreshPart<TPart>(isRead =>
    {
        if (isRead) done?.Invoke();
    });

    /// <summary>Downloads the counters of streaks, videos and tickets again, and calls back with whether that succeeded.</summary>
    public void DownloadSpecialStatsInfo(Action<bool> callBack) => RefreshPart<SpecialStats>(callBack);

    /// <summary>
    /// Downloads a part of the session again and replaces it, then calls back with whether that succeeded. If not, the part stays as it is,
    /// and the caller must tell the player if they are waiting for it.
    /// </summary>
    public void RefreshPart<TPart>(Action<bool> callBack) =>
        SendAfterUpdates(GetQuestion(typeof(TPart)), SessionPartAttribute.Of(typeof(TPart)).Query, reply =>
            callBack(GetResult(reply) is { } result && game.SessionParts.Read(typeof(TPart), result)));

    internal bool IsInMatch => Host.Scenes.Open is [.., { Name: GameScene.Name }];

    void Ask<TAnswer>(StateQuestion<TAnswer> question, Action<TAnswer?, WebRequestInfo> answered) where TAnswer : class
    {
        var query = new QueryData(question);
        Send(query.ConstructQuery(game.ServerCompatibility.ServerVersion), query.Kind, reply => answered(Read<TAnswer>(reply), reply));
    }

    void AskAfterUpdates<TAnswer>(StateQuestion<TAnswer> question, Action<TAnswer?> answered) where TAnswer : class
    {
        var query = new QueryData(question);
        SendAfterUpdates(query.ConstructQuery(game.ServerCompatibility.ServerVersion), query.Kind, reply => answered(Read<TAnswer>(reply)));
    }

    static TAnswer? Read<TAnswer>(WebRequestInfo reply) where TAnswer : class
    {
        try
        {
            return GetResult(reply)?.Deserialize<TAnswer>(RVWebRequestHandler.AnswerFormat);
        }
        catch (JsonException error)
        {
            Log.Warning($"The server's response can't be read: {error.Message}");
            return null;
        }
    }

    string GetQuestion(Type part) => $"{{{SessionPartAttribute.GetQuestion(part, game.ServerCompatibility.ServerVersion)}}}";

    /// <summary>Tells the player that there is no connection, unless they are in a match.</summary>
    void DisplayPopUp()
    {
        if (!IsInMatch) game.AskToTryAgain(static () => { }, canLeave: false);
    }
}
