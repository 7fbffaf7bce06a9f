namespace Rimvale.Game;

/// <summary>
/// The server's calls about teams and friends, and the player's own team as the server told of it last. Every call is answered once, also without a
/// connection; then nothing has changed.
/// </summary>
public partial class TeamAPIHandler(MainGameHandler game)
{
    /// <summary>The real seconds between two questions what has become of a change whose answer was lost.</summary>
    const float Pause = 15;

    /// <summary>The answers that tell of the player's own team.</summary>
    readonly AnswerOrder _answers = new();

    readonly AnswerOrder _giftAnswers = new();

    // Changes go one after the other, as the player ordered them.
    int _ordered;
    int _settled;

    /// <summary>Whether an answer was lost, so that the server may have done what the player thinks has failed.</summary>
    bool _isUnsure;

    /// <summary>The player has joined or left a team, was removed, or has another role.</summary>
    public Signal<Action> OnTeamChanged { get; } = new();

    /// <summary>Why the last change wasn't made, in words for the player.</summary>
    public Wording WhyNot { get; private set; } = "team_refused";

    public bool HasTeam => Run.currentUserClanId != "";

    public TeamRole Role => int.TryParse(Run.currentUserRole, out var role) ? (TeamRole)role : TeamRole.Member;

    RunTimeInfoHandler Run => game.runTimeInfoHandler;

    string Own => game.gameSessionManager.UserID;

    /// <summary>Founds a team, whose leader the player is then. The server takes the coins, and the player's purse follows.</summary>
    public void CreateTeam(string teamName, int requiredTrophies, string description, TeamType teamType, string imageId,
        Action<bool> answered) =>
        Change(
            new CreateTeamRequest(Own, teamName, description, imageId, requiredTrophies, teamType), team =>
            {
                game.gameSessionManager.UpdateHUDValues(TeamRules.Price, 0, 0, isDeduction: true, RVConstants.Creating_Team,
                    RVConstants.Creating_team_using_coins);
                TakeTeam(_answers.NextNumber(), team);
            }, answered);

    /// <summary>Asks for teams that the player may like.</summary>
    public virtual void ExistingRoomClans_(Action<IReadOnlyList<ExistingClans>?> answered) =>
        Ask(new SuggestTeamsRequest(Own, 50, 1), found => answered(found?.clans));

    /// <summary>Asks for teams with these words in their name.</summary>
    public virtual void SearchClansWithString(string searchName, Action<IReadOnlyList<ExistingClans>?> answered) =>
        Ask(new FindTeamsRequest(Own, 10, 1, searchName), found => answered(found?.clans));

    /// <summary>Asks for a team.</summary>
    /// <param name="getUsers">Whether its members come along.</param>
    public virtual void selectedClanUsers(bool getUsers, string clanId, Action<ClanUserInfoModel?> answered) =>
        Ask(new TeamRequest(clanId, usersInfo: getUsers), answered);

    /// <summary>Asks for the hundred best teams.</summary>
    public virtual void GlobalLeaderBoardTeamRanking(Action<IReadOnlyList<ExistingClans>?> answered) =>
        Ask(new BestTeamsRequest(100, 1), found => answered(found?.clans));

    /// <summary>Asks for the hundred best players.</summary>
    public virtual void GlobalLeaderBoardPlayerRanking(Action<IReadOnlyList<User>?> answered) =>
        Ask(new BestPlayersRequest(Own, 100, 1), found => answered(found?.global.users));

    /// <summary>Joins an open team.</summary>
    public void JoinUserToClan(string clanId, Action<bool> answered) => Join(clanId, Own, isInvited: false, answered);

    /// <summary>Lets somebody into a team who is invited or has asked, be it the player or, by a leader or elder, somebody else.</summary>
    public void JoinUserToClanByInvite(string clanId, string userName, Action<bool> answered) =>
        Join(clanId, userName, isInvited: true, answered);

    /// <summary>Takes somebody out of the player's team, or the player.</summary>
    public void LeaveUserFromExistingClan(string username, Action<bool> answered) =>
        Remove(new LeaveTeamRequest(username, Run.currentUserClanId), username, answered);

    /// <summary>The same, and they can't come back until somebody invites them.</summary>
    public void BanFromExistingClan(string username, Action<bool> answered) =>
        Remove(new BanFromTeamRequest(username, Run.currentUserClanId), username, answered);

    public void UpdateUserRole(string username, TeamRole role, Action<bool> answered) =>
        Change(new SetTeamRoleRequest(username, role), static _ => { }, answered);

    /// <summary>Tells the server that a link which the player shares invites somebody, so that it lets them in.</summary>
    public void InviteByLink(string userId, Action<bool> answered) =>
        Change(new InviteToTeamRequest(Own, userId), static _ => { }, answered);

    /// <summary>Asks who of the player's team is online, and for the members' accounts.</summary>
    public void getOnlineTeammembers(Action<TeamMembersStatus?> answered) =>
        Ask(new ActiveMembersRequest(Run.currentUserClanId), members => answered(members?.data));

    /// <summary>Asks whether the player is still in a team, as what, and what was given to them there.</summary>
    public void GetCurrentUserClanDetails(Action<bool> answered)
    {
        var (question, giftQuestion) = (_answers.NextNumber(), _giftAnswers.NextNumber());
        Ask(new OwnTeamRequest(Own), team =>
        {
            if (team is not null)
            {
                if (team.clanId is not null) TakeTeam(question, team);
                if (team.donatedCardsList is { } gifts && _giftAnswers.TryAccept(giftQuestion)) game.vdApiHandler.LearnGifts(gifts);
                MakeSure();
            }
            answered(team is not null);
        });
    }

    /// <summary>Gives a copy of a card or ball to a member of the player's team who has asked for it.</summary>
    public void donateCard(string receiverId, string cardId, Action<bool> answered) =>
        Change(new GiveCardRequest(Own, receiverId, cardId), static _ => { }, answered);

    /// <summary>Lets the player have what was given to them.</summary>
    /// <param name="trades">The gifts' ids.</param>
    /// <param name="answered">Hears what is the player's from now on.</param>
    internal void TakeGifts(string receiverId, List<string> trades, Action<IReadOnlyList<GivenCard>> answered)
    {
        IReadOnlyList<GivenCard> taken = [];
        Change(new TakeCardsRequest(receiverId, trades), gifts => taken = gifts.donatedCardsList, _ => answered(taken));
    }

    void Join(string clanId, string userName, bool isInvited, Action<bool> answered) =>
        Change(new JoinTeamRequest(userName, clanId, isInvited), team =>
        {
            // Whoever lets somebody in stays what they are.
            if (userName == Own) TakeTeam(_answers.NextNumber(), team with { clanId = clanId });
        }, answered);

    void Remove(RestRequest request, string username, Action<bool> answered)
    {
        // The news that the player is out may come before the answer.
        if (username == Own) game.TeamRemovalNotice.Forget();
        Change(request, _ =>
        {
            if (username != Own) return;
            game.TeamRemovalNotice.Forget();
            TakeTeam(_answers.NextNumber(), new(""));
        }, answered);
    }

    void TakeTeam(int question, TeamPlace place)
    {
        if (!_answers.TryAccept(question)) return;
        var team = (place.clanId ?? "", place.clanName, place.clanImageId, place.role);
        if (team == (Run.currentUserClanId, Run.currentClanName, Run.currentClanIconId, Run.currentUserRole)) return;
        (Run.currentUserClanId, Run.currentClanName, Run.currentClanIconId, Run.currentUserRole) = team;
        OnTeamChanged.Tell?.Invoke();
    }

    /// <summary>Reads anew what teams cost and bring, after an answer was lost.</summary>
    void MakeSure()
    {
        if (!_isUnsure || game.serverGameState.IsInMatch) return;
        _isUnsure = false;
        game.serverGameState.RefreshQuietly<UserProfile>(game.gameSessionManager.UpdateHUDUI);
        game.serverGameState.RefreshQuietly<CardsInfo>(TellCollection);
        game.serverGameState.RefreshQuietly<BallsInfo>(TellCollection);

        void TellCollection() => game.collection.OnChanged.Tell?.Invoke();
    }

    void Ask<TAnswer>(RestRequest<TAnswer> request, Action<TAnswer?> answered) where TAnswer : RestAnswer =>
        game.webRequestHandler.SendRequest(request, answered);

    void Change<TAnswer>(RestRequest<TAnswer> request, Action<TAnswer> done, Action<bool> answered) where TAnswer : RestAnswer
    {
        var turn = _ordered++;
        // A button that asks rests until then.
        var routine = game.Run(Steps());
        game.Host.CurrentAction?.Await(routine);

        IEnumerator<Wait> Steps()
        {
            yield return Wait.Until(() => _settled == turn);
            // What the player has just got or spent may decide it.
            yield return game.Outbox.Deliver();
            var (answer, result) = (default(TAnswer), default(WebRequestInfo));
            yield return Wait.For(game.Run(game.webRequestHandler.Request(request, (given, reply) => (answer, result) = (given, reply))));
            _settled++;
            var isUnanswered = result!.errorType == WebRequestInfo.ERROR_TYPE.NoInternet;
            if (isUnanswered && !_isUnsure)
            {
                _isUnsure = true;
                game.Run(FindOut());
            }
            if (answer is not null) done(answer);
            else WhyNot = isUnanswered ? RVConstants.Alert_No_internet : "team_refused";
            answered(answer is not null);
            // The player may be in another team by now, or in none.
            if (answer is null && !isUnanswered) GetCurrentUserClanDetails(static _ => { });
        }

        // The server may have made a change whose response was lost.
        IEnumerator<Wait> FindOut()
        {
            while (_isUnsure)
            {
                yield return Wait.RealSeconds(Pause);
                if (_isUnsure) GetCurrentUserClanDetails(static _ => { });
            }
        }
    }
}
