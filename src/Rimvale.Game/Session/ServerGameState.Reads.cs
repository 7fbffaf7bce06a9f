using System.Text.Json;

namespace Rimvale.Game;

partial class ServerGameState
{
    /// <summary>The real seconds after which a part that couldn't be read is asked for again.</summary>
    const float RefreshPause = 15;

    /// <summary>The seconds that the server may take until what is due has happened.</summary>
    const int ServersDelay = 3;

    /// <summary>The parts that are on their way. Who asks for one again gets the same.</summary>
    readonly HashSet<Type> _refreshing = [];

    /// <summary>The countdowns to the next change of a part.</summary>
    readonly Dictionary<Type, string> _changes = [];

    /// <summary>Reads the best players of all. An empty text says that it failed, here as below.</summary>
    public void DownloadGlobalLB(Action<string> callBack) =>
        Ask(new GlobalBoardQuestion(1, 100), (board, reply) =>
        {
            callBack(board?.leaderboardInfo ?? "");
            if (!reply.isSuccess) DisplayPopUp();
        });

    /// <summary>
    /// Reads the player's group of their league, with all points that were made so far. It is read now and then by itself, so nobody is disturbed when
    /// that fails.
    /// </summary>
    public void DownloadLeagueLB(Action<string> callBack) =>
        AskAfterUpdates(new LeagueBoardQuestion(1, 100), board => callBack(board?.leagueLbInfo ?? ""));

    /// <summary>Claims the reward for linking a social account.</summary>
    /// <param name="callBack">Gives the player what it hears, which may be nothing.</param>
    public void OnFbLoginRewardClaim(Action<MatchRewards?> callBack, bool isAwaited = true)
    {
        // The claim arrives whatever happens, so nobody is offered it again.
        game.gameSessionManager.SpecialStats.fb_login_reward = true;
        UpdateGameState(new ClaimLoginRewardRequest(),
            granted => callBack(SessionReader.ReadRewards(granted?.rewardDetails ?? "")), isAwaited);
    }

    /// <summary>
    /// Asks under which id the next rewarded video counts; an empty one says that there is none left today. When it failed, who asks tells the player.
    /// </summary>
    public void DownloadStartRewardVideo_UniqueID(Action<bool> callBack) => AskAfterUpdates(new StartVideoQuestion(), video =>
    {
        if (video is not null)
            (game.runTimeInfoHandler.rewardVideoUniqueId, game.runTimeInfoHandler.avilableRewardVideoAds) =
                (video.uniqueAdId, video.availableVideoAds);
        callBack(video is not null);
    });

    /// <summary>
    /// Asks whom to play against on a court, in a match of a kind. Who gets no answer must find somebody else, and tells the player what they need to know.
    /// </summary>
    /// <param name="room">The room in which the player already waits, if the game asks again.</param>
    public void GetPVPMatchMakingInfo(string entityID, RGGameType kind, string? room, Action<PVPMatchMakingInfo?> callBack) =>
        Ask(new FindOpponentQuestion(entityID, game_type: kind, room: room), (found, _) =>
            callBack(found is null ? null : SessionReader.ReadMatchMaking(found.pvpMatchMaking)));

    /// <summary>Tells that the player no longer waits for an opponent on the chosen court.</summary>
    public void EndPVPMatch() => Ask(new EndSearchQuestion(game.gameSessionManager.challengeInfo?.ID ?? ""), static (_, _) => { });

    /// <summary>Reads the free boxes anew.</summary>
    public void DownloadSpecialBoxesInfo(Action<bool> callBack) => RefreshPart<FreeBoxesInfo>(callBack);

    /// <summary>Reads a part of the session anew, as soon as it can be done without disturbing the player.</summary>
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

    /// <summary>Reads a part of the session anew when the server changes it by itself. Only the time that was told last counts.</summary>
    /// <param name="due">In seconds of the server's time; nothing if it stays as it is.</param>
    public void RefreshAt<TPart>(long? due)
    {
        if (_changes.Remove(typeof(TPart), out var last)) game.timerManager.RemoveTimer(last);
        if (due is not { } end) return;
        var now = game.serverTimer.ServerTimeStamp;
        // A countdown that nobody watches rests.
        _changes[typeof(TPart)] = game.timerManager.AddTimer(now, Math.Max(0, end - now) + ServersDelay,
            Refresh<TPart>, static (_, _) => { });
    }

    /// <summary>Reads the counters of streaks, videos and tickets anew, if it can be done without disturbing the player.</summary>
    public void RefreshSpecialStats() => RefreshQuietly<SpecialStats>();

    /// <summary>Reads a part of the session anew, if it can be done without disturbing the player.</summary>
    /// <param name="done">Called when its owner has it.</param>
    public void RefreshQuietly<TPart>(Action? done = null) =>
        SendAfterUpdates(GetQuestion(typeof(TPart)), SessionPartAttribute.Of(typeof(TPart)).Query, reply =>
        {
            if (GetResult(reply) is { } result && game.SessionParts.Read(typeof(TPart), result)) done?.Invoke();
        });

    /// <summary>Reads the counters of streaks, videos and tickets anew.</summary>
    public void DownloadSpecialStatsInfo(Action<bool> callBack) => RefreshPart<SpecialStats>(callBack);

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
            Log.Warning($"The server's answer can't be read: {error.Message}");
            return null;
        }
    }

    /// <summary>Reads a part of the session anew, and lets its owner take it over before the callback hears whether that went well.</summary>
    public void RefreshPart<TPart>(Action<bool> callBack) => ReadPart<TPart>(isRead =>
    {
        callBack(isRead);
        if (!isRead) game.AskToTryAgain(DownloadUserSession, canLeave: false);
    });

    void ReadPart<TPart>(Action<bool> callBack) => ReadOwn(
        GetQuestion(typeof(TPart)),
        SessionPartAttribute.Of(typeof(TPart)).Query,
        result => callBack(result is { } found && game.SessionParts.Read(typeof(TPart), found)));

    string GetQuestion(Type part) => $"{{{SessionPartAttribute.GetQuestion(part, game.ServerCompatibility.ServerVersion)}}}";

    void ReadOwn(string query, string requestAPI, Action<JsonElement?> callBack) =>
        SendAfterUpdates(query, requestAPI, reply => Answer(reply, callBack));

    void Answer(WebRequestInfo reply, Action<JsonElement?> callBack)
    {
        callBack(GetResult(reply));
        if (!reply.isSuccess) DisplayPopUp();
    }

    /// <summary>Tells the player that there was no connection. A match isn't disturbed with it.</summary>
    void DisplayPopUp()
    {
        if (!IsInMatch) game.AskToTryAgain(static () => { }, canLeave: false);
    }
}
