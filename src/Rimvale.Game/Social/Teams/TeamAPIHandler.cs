namespace Rimvale.Game;

/// <summary>
/// The requests about teams and friends, and the player's own team as last received from the server. Every request calls back exactly once,
/// even without a connection. If it failed, the game hasn't changed anything.
/// </summary>
public partial class TeamAPIHandler(MainGameHandler game)
{
    /// <summary>If the response to a change was lost, the server is asked for the result at this interval, in real seconds.</summary>
    const float Pause = 15;

    /// <summary>Finds out which responses about the player's own team are outdated.</summary>
    readonly AnswerOrder _answers = new();

    readonly AnswerOrder _giftAnswers = new();

    // Changes are sent one after the other, in the order in which the player made them. These are the numbers of changes requested and
    // finished.
    int _ordered;
    int _settled;

    /// <summary>Whether a response was lost. The server may then have made a change that the player believes has failed.</summary>
    bool _isUnsure;

    /// <summary>Whether the last change failed because the server didn't respond.</summary>
    bool _isUnanswered;

    /// <summary>The player has joined or left a team, was removed, or has another role.</summary>
    public Signal<Action> OnTeamChanged { get; } = new();

    /// <summary>Why the last change failed, as a text for the player.</summary>
    public Wording WhyNot => ExplainFailure("team_refused");

    public bool HasTeam => Run.currentUserClanId != "";

    public TeamRole Role => int.TryParse(Run.currentUserRole, out var role) ? (TeamRole)role : TeamRole.Member;

    RunTimeInfoHandler Run => game.runTimeInfoHandler;

    string Own => game.gameSessionManager.UserID;

    /// <summary>Returns why the last change failed: the given text if the server refused it, or else that there is no connection.</summary>
    public Wording ExplainFailure(Wording refusal) => _isUnanswered ? RVConstants.Alert_No_internet : refusal;

    /// <summary>
    /// Creates a team with the player as its leader. The server takes the price in coins, and the game then shows the player's new amount.
    /// </summary>
    public void CreateTeam(string teamName, int requiredTrophies, string description, TeamType teamType, string imageId,
        Action<bool> answered) =>
        Change(
            new CreateTeamRequest(Own, teamName, description, imageId, requiredTrophies, teamType), team =>
            {
                game.gameSessionManager.UpdateHUDValues(TeamRules.Price, 0, 0, isDeduction: true, RVConstants.Creating_Team,
                    RVConstants.Creating_team_using_coins);
                TakeTeam(_answers.NextNumber(), team);
            }, answered);

    /// <summary>Requests teams that the player may like.</summary>
    public virtual void ExistingRoomClans_(Action<IReadOnlyList<ExistingClans>?> answered) =>
        Ask(new SuggestTeamsRequest(Own, 50, 1), found => answered(found?.clans));

    /// <summary>Requests teams whose name contains this text.</summary>
    public virtual void SearchClansWithString(string searchName, Action<IReadOnlyList<ExistingClans>?> answered) =>
        Ask(new FindTeamsRequest(Own, 10, 1, searchName), found => answered(found?.clans));

    /// <summary>Requests the data of a team.</summary>
    /// <param name="getUsers">Whether to include its members.</param>
    public virtual void selectedClanUsers(bool getUsers, string clanId, Action<ClanUserInfoModel?> answered) =>
        Ask(new TeamRequest(clanId, usersInfo: getUsers), answered);

    /// <summary>Requests the hundred best teams.</summary>
    public virtual void GlobalLeaderBoardTeamRanking(Action<IReadOnlyList<ExistingClans>?> answered) =>
        Ask(new BestTeamsRequest(100, 1), found => answered(found?.clans));

    /// <summary>Requests the hundred best players.</summary>
    public virtual void GlobalLeaderBoardPlayerRanking(Action<IReadOnlyList<User>?> answered) =>
        Ask(new BestPlayersRequest(Own, 100, 1), found => answered(found?.global.users));

    /// <summary>Joins an open team.</summary>
    public void JoinUserToClan(string clanId, Action<bool> answered) => Join(clanId, Own, isInvited: false, answered);

    /// <summary>
    /// Joins a team to which the player was invited. As the leader or an elder of their team, the player can also accept somebody who has
    /// asked to join it.
    /// </summary>
    public void JoinUserToClanByInvite(string clanId, string userName, Action<bool> answered) =>
        Join(clanId, userName, isInvited: true, answered);

    /// <summary>Removes somebody from the player's team. With the player's own id, the player leaves it.</summary>
    public void LeaveUserFromExistingClan(string username, Action<bool> answered) =>
        Remove(new LeaveTeamRequest(username, Run.currentUserClanId), username, answered);

    /// <summary>Removes somebody from the player's team. They can't come back until they are invited.</summary>
    public void BanFromExistingClan(string username, Action<bool> answered) =>
        Remove(new BanFromTeamRequest(username, Run.currentUserClanId), username, answered);

    public void UpdateUserRole(string username, TeamRole role, Action<bool> answered) =>
        Change(new SetTeamRoleRequest(username, role), static _ => { }, answered);

    /// <summary>Tells the server that the player invites somebody by a link. Without this, the link only works for open teams.</summary>
    public void InviteByLink(string userId, Action<bool> answered) =>
        Change(new InviteToTeamRequest(Own, userId), static _ => { }, answered);

    /// <summary>Requests which members of the player's team are online, and the ids of the members' accounts.</summary>
    public void getOnlineTeammembers(Action<TeamMembersStatus?> answered) =>
        Ask(new ActiveMembersRequest(Run.currentUserClanId), members => answered(members?.data));

    /// <summary>Requests the player's current team, their role in it, and the gifts from its members.</summary>
    public void GetCurrentUserClanDetails(Action<bool> answered)
    {
        var (question, giftQuestion) = (_answers.NextNumber(), _giftAnswers.NextNumber());
        Ask(new OwnTeamRequest(Own), team =>
        {
            if (team is not null)
            {
                game.TeamRemovalNotice.RemovedFrom = team.removedFrom;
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

    /// <summary>Collects the gifts that the player has received from their team.</summary>
    /// <param name="trades">The gifts' ids.</param>
    /// <param name="answered">Called with the gifts that the player now owns.</param>
    internal void TakeGifts(string receiverId, List<string> trades, Action<IReadOnlyList<GivenCard>> answered)
    {
        IReadOnlyList<GivenCard> taken = [];
        Change(new TakeCardsRequest(receiverId, trades), gifts => taken = gifts.donatedCardsList, _ => answered(taken));
    }

    void Join(string clanId, string userName, bool isInvited, Action<bool> answered) =>
        Change(new JoinTeamRequest(userName, clanId, isInvited), team =>
        {
            // If the player has accepted somebody else into the team, the player's own team stays the same.
            if (userName == Own) TakeTeam(_answers.NextNumber(), team with { clanId = clanId });
        }, answered);

    void Remove(RestRequest request, string username, Action<bool> answered)
    {
        // Forget the team now, because the chat may report the change before the response arrives. Otherwise the player would be told that
        // somebody has removed them.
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
        OnTeamChanged.Listeners?.Invoke();
    }

    /// <summary>After a lost response, reloads everything that the change may have altered: coins, cards and balls.</summary>
    void MakeSure()
    {
        if (!_isUnsure || game.serverGameState.IsInMatch) return;
        _isUnsure = false;
        game.serverGameState.RefreshQuietly<UserProfile>(game.gameSessionManager.UpdateHUDUI);
        game.serverGameState.RefreshQuietly<CardsInfo>(TellCollection);
        game.serverGameState.RefreshQuietly<BallsInfo>(TellCollection);

        void TellCollection() => game.collection.OnChanged.Listeners?.Invoke();
    }

    void Ask<TAnswer>(RestRequest<TAnswer> request, Action<TAnswer?> answered) where TAnswer : RestAnswer =>
        game.webRequestHandler.SendRequest(request, answered);

    void Change<TAnswer>(RestRequest<TAnswer> request, Action<TAnswer> done, Action<bool> answered) where TAnswer : RestAnswer
    {
        var turn = _ordered++;
        // The button that the player clicked stays pressed, and ignores other clicks, until the change has finished.
        var routine = game.Run(Steps());
        game.Host.CurrentAction?.Await(routine);

        IEnumerator<Wait> Steps()
        {
            yield return Wait.Until(() => _settled == turn);
            // Send the updates in the outbox first. Whether the server allows this change may depend on what the player has just received
            // or spent.
            yield return game.Outbox.Deliver();
            var (answer, result) = (default(TAnswer), default(WebRequestInfo));
            yield return Wait.For(game.Run(game.webRequestHandler.Request(request, (given, reply) => (answer, result) = (given, reply))));
            _settled++;
            _isUnanswered = result!.errorType == WebRequestInfo.ERROR_TYPE.NoInternet;
            if (_isUnanswered && !_isUnsure)
            {
                _isUnsure = true;
                game.Run(FindOut());
            }
            if (answer is not null) done(answer);
            answered(answer is not null);
            // The server has refused the change, perhaps because the player is in another team by now, or in none.
            if (answer is null && !_isUnanswered) GetCurrentUserClanDetails(static _ => { });
        }

        // Requests the player's team until the server responds, because the server may have made the change although its response was lost.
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
