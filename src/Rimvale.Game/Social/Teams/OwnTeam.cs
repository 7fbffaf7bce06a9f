namespace Rimvale.Game;

/// <summary>The player's own team and its members, as last received from the server.</summary>
public sealed class OwnTeam
{
    readonly MainGameHandler _game;

    /// <summary>The pictures that have been requested, by user id. Null if a player has none or it hasn't arrived yet.</summary>
    readonly Dictionary<string, Picture?> _faces = [];

    readonly LocalNotes<AnsweredLines> _answered;
    readonly AnswerOrder _answers = new();

    IDisposable? _watch;
    IReadOnlyDictionary<string, string> _accounts = new Dictionary<string, string>();

    public OwnTeam(MainGameHandler game)
    {
        (_game, _answered) = (game, new(game, "TeamChat"));
        game.teamAPIHandler.OnTeamChanged.Add(() =>
        {
            if (Known?.clanInfo.clanId != game.runTimeInfoHandler.currentUserClanId) Forget();
            if (game.teamAPIHandler.HasTeam) Load();
        });
        // When the player links an account, their picture and their user id change in the team, too.
        game.gameSessionManager.onHudProfileNameAndPicValuesChanged.Add(() =>
        {
            if (Known is null) return;
            if (Find(game.gameSessionManager.UserID) is null) Load();
            else OnChanged.Listeners?.Invoke();
        });
        game.runTimeInfoHandler.OnFaceChanged.Add(() => OnChanged.Listeners?.Invoke());
    }

    /// <summary>
    /// One of these has changed: the team's data, a member's picture or online status, or which requests in the chat the player has
    /// answered.
    /// </summary>
    public Signal<Action> OnChanged { get; } = new();

    /// <summary>Null until the server has sent the team, and if the player has none.</summary>
    public ClanUserInfoModel? Known { get; private set; }

    /// <summary>The user ids of the members who are online.</summary>
    public IReadOnlySet<string> Online { get; private set; } = new HashSet<string>();

    /// <summary>Returns the name of a role in a team.</summary>
    public static Wording NameOf(TeamRole role) => role switch
    {
        TeamRole.Leader => "team_leader",
        TeamRole.Elder => "team_elder",
        _ => "team_member",
    };

    public clanUsersDataInfo? Find(string userId) => Known?.users.FirstOrDefault(member => member.un == userId);

    public bool IsOnline(string userId) => userId == _game.gameSessionManager.UserID || Online.Contains(userId);

    /// <summary>Requests the team from the server.</summary>
    public void Load(Action<bool>? answered = null)
    {
        var (question, team) = (_answers.NextNumber(), _game.runTimeInfoHandler.currentUserClanId);
        _game.teamAPIHandler.selectedClanUsers(getUsers: true, team, answer =>
        {
            // The player may be in another team by now.
            if (answer is not null && team == _game.runTimeInfoHandler.currentUserClanId && _answers.TryAccept(question))
                ApplyServerData(answer);
            // If the player isn't among the members, they may have been removed, so ask for their current team. The chat also reports a
            // removal, but it may be disconnected.
            if (answer is not null && Find(_game.gameSessionManager.UserID) is null)
                _game.teamAPIHandler.GetCurrentUserClanDetails(static _ => { });
            answered?.Invoke(answer is not null);
        });
    }

    /// <summary>Asks the server which members are online.</summary>
    public void LoadOnline() => _game.teamAPIHandler.getOnlineTeammembers(answer =>
    {
        if (answer is null) return;
        (Online, _accounts) = (answer.activeUsers.ToHashSet(), answer.fbIdsdict);
        // Look again for the missing pictures: these players may have an account by now.
        foreach (var (id, face) in _faces)
            if (face is null)
                _faces.Remove(id);
        OnChanged.Listeners?.Invoke();
    });

    /// <summary>Handles a new chat line, and marks its writer as online.</summary>
    public void Hear(MessagesDataInfo line)
    {
        if (!IsOnline(line.userId)) SetOnline(line.userId, true);
        // A writer with an unknown id or name may have linked an account since, so reload the team.
        if (Find(line.userId)?.profileName != line.profileName) Load();
    }

    /// <summary>Shows the face of a team member, or of a player who asks to join.</summary>
    public void ShowFace(PlayerFace face, string userId)
    {
        if (userId == _game.gameSessionManager.UserID)
        {
            face.ShowOwn();
            return;
        }
        face.Show(userId, Find(userId)?.colour ?? 0, _faces.GetValueOrDefault(userId));
        if (!_faces.TryAdd(userId, null)) return;
        // The picture of a player who has linked an account is stored under the account's id.
        _game.fbManager.GetProfilePic(_accounts.GetValueOrDefault(userId, userId), picture =>
        {
            if (picture is null) return;
            LearnFace(userId, picture);
            OnChanged.Listeners?.Invoke();
        }, IsSkipLoggedIn: true);
    }

    public void LearnFace(string userId, Picture picture) => _faces[userId] = picture;

    /// <summary>
    /// Whether the player has already answered the request in a chat line: given the card or ball, or accepted or refused somebody who
    /// wants to join the team.
    /// </summary>
    public bool IsAnswered(MessagesDataInfo line) => _answered.Known.lines.Contains(KeyOf(line));

    public void MarkAnswered(MessagesDataInfo line)
    {
        var lines = _answered.Known.lines;
        lines.Add(KeyOf(line));
        if (lines.Count > AnsweredLines.Max) lines.RemoveAt(0);
        _answered.Save();
        OnChanged.Listeners?.Invoke();
    }

    public void ApplyServerData(ClanUserInfoModel team)
    {
        Known = team;
        // From now on, the chat reports when members come online or go offline.
        _watch ??= _game.friendsList.OnChanged.Add(userId =>
        {
            if (Find(userId) is not null) SetOnline(userId, _game.friendsList.GetStatus(userId) != PlayerStatus.Offline);
        });
        _game.chatServiceHelper.chatController.AddFriends(
            team.users.Select(static member => member.un).Where(id => id != _game.gameSessionManager.UserID));
        OnChanged.Listeners?.Invoke();
    }

    void SetOnline(string userId, bool isOnline)
    {
        if (Online.Contains(userId) == isOnline) return;
        Online = (isOnline ? Online.Append(userId) : Online.Where(id => id != userId)).ToHashSet();
        OnChanged.Listeners?.Invoke();
    }

    /// <summary>
    /// Returns the key under which an answered line is saved. It doesn't contain the writer's id, which can change. The line's number alone
    /// isn't enough, because the lines of other teams have the same numbers.
    /// </summary>
    static string KeyOf(MessagesDataInfo line) => $"{line.number} {line.timestamp}";

    void Forget()
    {
        (Known, Online, _accounts) = (null, new HashSet<string>(), new Dictionary<string, string>());
        OnChanged.Listeners?.Invoke();
    }
}

/// <summary>The chat lines that the player has answered, the latest last.</summary>
public sealed record AnsweredLines
{
    /// <summary>The maximum number of lines to remember. The server saves fewer lines per team, so older ones aren't needed.</summary>
    internal const int Max = 500;

    public List<string> lines { get; set; } = [];
}
