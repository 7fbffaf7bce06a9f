using System.Text.Json.Serialization;

namespace Rimvale.Game;

/// <summary>
/// The server's calls about teams and friends, and the player's own team as the server told of it last. Every call is answered once, also without a
/// connection; then nothing has changed.
/// </summary>
public partial class TeamAPIHandler(MainGameHandler game)
{
    const int Attempts = 3;

    /// <summary>The answers that tell of the player's own team.</summary>
    readonly AnswerOrder _answers = new();

    // Changes go one after the other, as the player ordered them.
    int _ordered;
    int _settled;

    /// <summary>Whether an answer was lost, so that the server may have done what the player thinks has failed.</summary>
    bool _isUnsure;

    /// <summary>The player has joined or left a team, was removed, or has another role.</summary>
    public Signal<Action> onTeamChanged { get; } = new();

    /// <summary>Why the last change wasn't made, in words for the player.</summary>
    public Wording WhyNot { get; private set; } = "team_refused";

    public bool HasTeam => Run.currentUserClanId != "";

    public TeamRole Role => int.TryParse(Run.currentUserRole, out var role) ? (TeamRole)role : TeamRole.Member;

    RunTimeInfoHandler Run => game.runTimeInfoHandler;

    string Own => game.gameSessionManager.UserID;

    /// <summary>Founds a team, whose leader the player is then. The server takes the coins, and the player's purse follows.</summary>
    public void CreateTeam(string teamName, int requiredTrophies, string description, TeamType teamType, string imageId, Action<bool> answered) => Change(
        "createTeam", "clans/create", reply =>
        {
            game.gameSessionManager.UpdateHUDValues(TeamRules.Price, 0, 0, isDeduction: true, RVConstants.Creating_Team, RVConstants.Creating_team_using_coins);
            TakeTeam(_answers.Ask(), reply.clanId, reply.clanName ?? teamName, imageId, reply.role);
        }, answered,
        ("username", Own), ("name", teamName), ("description", description), ("imageId", imageId), ("capacity", Numbers.Write(TeamRules.Capacity)),
        ("joiningPoints", Numbers.Write(requiredTrophies)), ("type", Numbers.Write((int)teamType)));

    /// <summary>Asks for teams that the player may like.</summary>
    public virtual void ExistingRoomClans_(Action<IReadOnlyList<ExistingClans>?> answered) =>
        Ask("existingRoomClans", "clans/suggestions", reply => answered(reply?.clans), ("username", Own), ("limit", "50"), ("page", "1"));

    /// <summary>Asks for teams with these words in their name.</summary>
    public virtual void SearchClansWithString(string searchName, Action<IReadOnlyList<ExistingClans>?> answered) =>
        Ask("searchClans", "clans/suggestions", reply => answered(reply?.clans), ("username", Own), ("limit", "10"), ("page", "1"), ("name", searchName));

    /// <summary>Asks for a team.</summary>
    /// <param name="getUsers">Whether its members come along.</param>
    public virtual void selectedClanUsers(bool getUsers, string clanId, Action<ClanUserInfoModel?> answered) => Ask(
        "clanUsers", "clans/leaderboard", reply => answered(reply?.clanInfo is { } team ? new(team, reply.users ?? []) : null),
        ("clanId", clanId), ("limit", "10"), ("page", "1"), ("usersInfo", getUsers ? "1" : "0"));

    /// <summary>Asks for the hundred best teams.</summary>
    public virtual void GlobalLeaderBoardTeamRanking(Action<IReadOnlyList<ExistingClans>?> answered) =>
        Ask("teamGlobalLeaderboard", "clans/globalLB", reply => answered(reply?.clans), ("limit", "100"), ("page", "1"));

    /// <summary>Asks for the hundred best players.</summary>
    public virtual void GlobalLeaderBoardPlayerRanking(Action<IReadOnlyList<User>?> answered) =>
        Ask("downloadGlobalLB", "leagues/globalLB", reply => answered(reply?.global?.users), ("username", Own), ("limit", "100"), ("page", "1"));

    /// <summary>Joins an open team.</summary>
    public void JoinUserToClan(string clanId, Action<bool> answered) => Join(clanId, Own, isInvited: false, answered);

    /// <summary>Lets somebody into a team who is invited or has asked, be it the player or, by a leader or elder, somebody else.</summary>
    public void JoinUserToClanByInvite(string clanId, string userName, Action<bool> answered) => Join(clanId, userName, isInvited: true, answered);

    /// <summary>Takes somebody out of the player's team, or the player.</summary>
    public void LeaveUserFromExistingClan(string username, Action<bool> answered) => Remove("leaveUserFromClan", "clans/leave", username, answered);

    /// <summary>The same, and they can't come back.</summary>
    public void BanFromExistingClan(string username, Action<bool> answered) => Remove("blockUserFromClan", "clans/block", username, answered);

    public void UpdateUserRole(string username, TeamRole role, Action<bool> answered) =>
        Change("updatePrivilege", "clans/updatePrivilege", static _ => { }, answered, ("username", username), ("privilege", Numbers.Write((int)role)));

    /// <summary>Tells the server that a link which the player shares invites somebody, so that it lets them in.</summary>
    public void InviteByLink(string userId, Action<bool> answered) =>
        Change("inviteToClan", "clans/invite", static _ => { }, answered, ("username", Own), ("invited", userId));

    /// <summary>Asks who of the player's team is online, and for the members' accounts.</summary>
    public void getOnlineTeammembers(Action<TeamMembersStatus?> answered) =>
        Ask("getActiveOnlineUsers", "clans/activeUsers", reply => answered(reply?.data), ("clanId", Run.currentUserClanId));

    /// <summary>Asks whether the player is still in a team, as what, and what was given to them there.</summary>
    public void GetCurrentUserClanDetails(Action<bool> answered)
    {
        var question = _answers.Ask();
        Ask("getCurrentUserClanDetails", "game-info/latest-version", reply =>
        {
            if (reply is { clanId: { } id }) TakeTeam(question, id, reply.clanName ?? "", reply.clanImageId ?? "", reply.role ?? "");
            if (reply?.donatedCardsList is { } gifts) game.vdApiHandler.LearnGifts(gifts);
            if (reply is not null) MakeSure();
            answered(reply is not null);
        }, ("username", Own));
    }

    /// <summary>Gives a copy of a card or ball to a member of the player's team who has asked for it.</summary>
    public void donateCard(string receiverId, string cardId, Action<bool> answered) => Change(
        "donateCardToRequestedTeamMember", "clans/addTrade", static _ => { }, answered,
        ("sender_un", Own), ("receiver_un", receiverId), ("code", cardId), ("quantity", "1"));

    /// <summary>Lets the player have what was given to them.</summary>
    /// <param name="trades">The gifts' ids, joined by ",".</param>
    /// <param name="answered">Hears what is the player's from now on.</param>
    internal void TakeGifts(string receiverId, string trades, Action<IReadOnlyList<GivenCard>> answered)
    {
        IReadOnlyList<GivenCard> taken = [];
        Change("updateTrade", "clans/updateTrade", reply => taken = reply.donatedCardsList ?? [], _ => answered(taken), ("receiver_un", receiverId), ("trades", trades));
    }

    void Join(string clanId, string userName, bool isInvited, Action<bool> answered) => Change("joinUserIntoClan", "clans/join", reply =>
    {
        // Whoever lets somebody in stays what they are.
        if (userName == Own) TakeTeam(_answers.Ask(), clanId, reply.clanName ?? "", reply.clanImageId ?? "", reply.role);
    }, answered, ("username", userName), ("clanId", clanId), ("isInvited", isInvited ? "1" : "0"));

    void Remove(string name, string call, string username, Action<bool> answered)
    {
        // The news that the player is out may come before the answer.
        if (username == Own) game.lostTeam.Forget();
        Change(name, call, _ =>
        {
            if (username != Own) return;
            game.lostTeam.Forget();
            TakeTeam(_answers.Ask(), "", "", "", "");
        }, answered, ("username", username), ("clanId", Run.currentUserClanId));
    }

    void TakeTeam(int question, string? id, string name, string badge, string? role)
    {
        if (!_answers.Counts(question)) return;
        var team = id is null or "" ? ("", "", "", "") : (id, name, badge, role ?? "");
        if (team == (Run.currentUserClanId, Run.currentClanName, Run.currentClanIconId, Run.currentUserRole)) return;
        (Run.currentUserClanId, Run.currentClanName, Run.currentClanIconId, Run.currentUserRole) = team;
        onTeamChanged.Tell?.Invoke();
    }

    /// <summary>Reads anew what teams cost and bring, after an answer was lost.</summary>
    void MakeSure()
    {
        if (!_isUnsure || game.serverGameState.IsInMatch) return;
        _isUnsure = false;
        game.serverGameState.RefreshQuietly<UserProfile>(game.gameSessionManager.UpdateHUDUI);
        game.serverGameState.RefreshQuietly<CardsInfo>(TellCollection);
        game.serverGameState.RefreshQuietly<BallsInfo>(TellCollection);

        void TellCollection() => game.collection.onChanged.Tell?.Invoke();
    }

    void Ask(string name, string call, Action<TeamReply?> answered, params IEnumerable<(string, string)> query) => Await(game.webRequestHandler.Request(
        WEB_REQUEST_TYPE.GET, RVWebRequestHandler.AddQuery($"{game.URL_PREFIX}/{call}.json", query), name, reply => answered(Read(reply))));

    void Change(string name, string call, Action<TeamReply> done, Action<bool> answered, params IEnumerable<(string Key, string Value)> form)
    {
        var turn = _ordered++;
        Await(Steps());

        IEnumerator<Wait> Steps()
        {
            yield return Wait.Until(() => _settled == turn);
            // What the player has just got or spent may decide it.
            yield return game.outbox.Deliver();
            // When only the answer was lost, the server gives it again to the same question.
            var (nonce, result) = (game.webRequestHandler.GetNonce(), default(WebRequestInfo));
            for (var attempt = 0; attempt < Attempts && result is not { errorType: not WebRequestInfo.ERROR_TYPE.NoInternet }; attempt++)
            {
                if (attempt > 0) yield return Wait.RealSeconds(1);
                yield return Wait.For(game.Run(game.webRequestHandler.Request(
                    WEB_REQUEST_TYPE.POST, $"{game.URL_PREFIX}/{call}.json", name, reply => result = reply,
                    form.Select(static value => KeyValuePair.Create(value.Key, value.Value)), nonce: nonce)));
            }
            _settled++;
            var answer = Read(result!);
            var isUnanswered = result!.errorType is WebRequestInfo.ERROR_TYPE.NoInternet or WebRequestInfo.ERROR_TYPE.ServerDown;
            _isUnsure |= isUnanswered;
            if (answer is not null) done(answer);
            else WhyNot = isUnanswered ? RVConstants.Alert_No_internet : "team_refused";
            answered(answer is not null);
            // The player may be in another team by now, or in none.
            if (answer is null && !isUnanswered) GetCurrentUserClanDetails(static _ => { });
        }
    }

    /// <summary>A button that asks rests until then.</summary>
    void Await(IEnumerator<Wait> steps)
    {
        var routine = game.Run(steps);
        game.Host.Errand?.Await(routine);
    }

    static TeamReply? Read(WebRequestInfo reply) => reply.Read(TeamFormat.Default.TeamReply, "The answer about a team") is { status: "success" } answer ? answer : null;
}

/// <summary>A team as others see it. On the wire all values are texts.</summary>
/// <param name="imageId">Its badge, from "01".</param>
/// <param name="user_cnt">How many are in it.</param>
/// <param name="trophiesCnt">Those of all its members.</param>
/// <param name="joiningPoints">The trophies that one needs to join.</param>
/// <param name="rank">Its place in a list of the best, from 1.</param>
public sealed record ExistingClans(
    string clanId, string name, string imageId, string description = "", int type = 0, int user_cnt = 0, int capacity = TeamRules.Capacity, long trophiesCnt = 0,
    long joiningPoints = 0, int rank = 0)
{
    [JsonIgnore]
    public TeamType TeamType => (TeamType)type;
}

/// <summary>A team with those who are in it, the best first.</summary>
public sealed record ClanUserInfoModel(ExistingClans clanInfo, IReadOnlyList<clanUsersDataInfo> users);

/// <summary>Somebody in a team.</summary>
/// <param name="un">The id by which they go.</param>
/// <param name="rank">Their place in the team, from 1.</param>
public sealed record clanUsersDataInfo(
    string un, string profileName, int role = 0, int rank = 0, long trophies = 0, long win_cnt = 0, long loss_cnt = 0, long goldCoins = 0, int winStreak = 0,
    int colour = 0)
{
    [JsonIgnore]
    public TeamRole Role => (TeamRole)role;
}

/// <param name="activeUsers">The ids of those who are there now.</param>
/// <param name="fbIdsdict">The members' accounts by the members' ids.</param>
public sealed record TeamMembersStatus(IReadOnlyList<string> activeUsers, IReadOnlyDictionary<string, string> fbIdsdict);

/// <summary>What the server answers to calls about teams: its status, and whatever was asked for.</summary>
sealed record TeamReply(
    string status, string? clanId = null, string? clanName = null, string? clanImageId = null, string? role = null, IReadOnlyList<ExistingClans>? clans = null,
    ExistingClans? clanInfo = null, IReadOnlyList<clanUsersDataInfo>? users = null, PlayerRanking? global = null, TeamMembersStatus? data = null,
    long? number = null, IReadOnlyList<GivenCard>? donatedCardsList = null);

sealed record PlayerRanking(IReadOnlyList<User> users, int usersRank = 0);

[JsonSourceGenerationOptions(
    RespectNullableAnnotations = true, RespectRequiredConstructorParameters = true, NumberHandling = JsonNumberHandling.AllowReadingFromString)]
[JsonSerializable(typeof(TeamReply))]
sealed partial class TeamFormat : JsonSerializerContext;
