namespace Rimvale.Game;

/// <summary>The player's own team with those who are in it, as the server told last.</summary>
public sealed class OwnTeam
{
    readonly MainGameHandler _game;

    /// <summary>The faces that were asked for, by the ids of their owners. Who has none, or none yet, has nothing here.</summary>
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
        // With an account the player has another face, and goes by another id, also in the team.
        game.gameSessionManager.onHudProfileNameAndPicValuesChanged.Add(() =>
        {
            if (Known is null) return;
            if (Find(game.gameSessionManager.UserID) is null) Load();
            else OnChanged.Tell?.Invoke();
        });
        game.runTimeInfoHandler.OnFaceChanged.Add(() => OnChanged.Tell?.Invoke());
    }

    /// <summary>Something of the team has changed, or who of it is there.</summary>
    public Signal<Action> OnChanged { get; } = new();

    /// <summary>Nothing before the server has told of it, and without a team.</summary>
    public ClanUserInfoModel? Known { get; private set; }

    /// <summary>The ids of those who are there now.</summary>
    public IReadOnlySet<string> Online { get; private set; } = new HashSet<string>();

    /// <summary>The word for what somebody is in a team.</summary>
    public static Wording NameOf(TeamRole role) => role switch
    {
        TeamRole.Leader => "team_leader",
        TeamRole.Elder => "team_elder",
        _ => "team_member",
    };

    public clanUsersDataInfo? Find(string userId) => Known?.users.FirstOrDefault(member => member.un == userId);

    public bool IsOnline(string userId) => userId == _game.gameSessionManager.UserID || Online.Contains(userId);

    /// <summary>Asks the server for the team.</summary>
    public void Load(Action<bool>? answered = null)
    {
        var (question, team) = (_answers.NextNumber(), _game.runTimeInfoHandler.currentUserClanId);
        _game.teamAPIHandler.selectedClanUsers(getUsers: true, team, answer =>
        {
            // The player may be elsewhere by now.
            if (answer is not null && team == _game.runTimeInfoHandler.currentUserClanId && _answers.TryAccept(question))
                ApplyServerData(answer);
            // Who isn't at the chat hears nowhere else that they were removed.
            if (answer is not null && Find(_game.gameSessionManager.UserID) is null)
                _game.teamAPIHandler.GetCurrentUserClanDetails(static _ => { });
            answered?.Invoke(answer is not null);
        });
    }

    /// <summary>Asks the server who is there.</summary>
    public void LoadOnline() => _game.teamAPIHandler.getOnlineTeammembers(answer =>
    {
        if (answer is null) return;
        (Online, _accounts) = (answer.activeUsers.ToHashSet(), answer.fbIdsdict);
        // They may have an account by now.
        foreach (var (id, face) in _faces)
            if (face is null)
                _faces.Remove(id);
        OnChanged.Tell?.Invoke();
    });

    /// <summary>Somebody in the team has just written, so they are there.</summary>
    public void Hear(MessagesDataInfo line)
    {
        if (!IsOnline(line.userId)) SetOnline(line.userId, true);
        // With an account they have another id and name since.
        if (Find(line.userId)?.profileName != line.profileName) Load();
    }

    /// <summary>Shows somebody of the team, or who would like to be in it.</summary>
    public void ShowFace(PlayerFace face, string userId)
    {
        if (userId == _game.gameSessionManager.UserID)
        {
            face.ShowOwn();
            return;
        }
        face.Show(userId, Find(userId)?.colour ?? 0, _faces.GetValueOrDefault(userId));
        if (!_faces.TryAdd(userId, null)) return;
        // Who has linked their game to an account goes by its id.
        _game.fbManager.GetProfilePic(_accounts.GetValueOrDefault(userId, userId), picture =>
        {
            if (picture is null) return;
            LearnFace(userId, picture);
            OnChanged.Tell?.Invoke();
        }, IsSkipLoggedIn: true);
    }

    public void LearnFace(string userId, Picture picture) => _faces[userId] = picture;

    /// <summary>Whether the player has given what a line of the chat asks for, or decided about who wrote it.</summary>
    public bool IsAnswered(MessagesDataInfo line) => _answered.Known.lines.Contains(KeyOf(line));

    public void MarkAnswered(MessagesDataInfo line)
    {
        var lines = _answered.Known.lines;
        lines.Add(KeyOf(line));
        if (lines.Count > AnsweredLines.Most) lines.RemoveAt(0);
        _answered.Save();
        OnChanged.Tell?.Invoke();
    }

    public void ApplyServerData(ClanUserInfoModel team)
    {
        Known = team;
        // From now on the chat tells who comes and goes.
        _watch ??= _game.friendsList.OnChanged.Add(userId =>
        {
            if (Find(userId) is not null) SetOnline(userId, _game.friendsList.GetStatus(userId) != PlayerStatus.Offline);
        });
        _game.chatServiceHelper.chatController.AddFriends(
            team.users.Select(static member => member.un).Where(id => id != _game.gameSessionManager.UserID));
        OnChanged.Tell?.Invoke();
    }

    void SetOnline(string userId, bool isOnline)
    {
        if (Online.Contains(userId) == isOnline) return;
        Online = (isOnline ? Online.Append(userId) : Online.Where(id => id != userId)).ToHashSet();
        OnChanged.Tell?.Invoke();
    }

    /// <summary>Whoever wrote a line may go by another id since, and another team has lines of the same numbers.</summary>
    static string KeyOf(MessagesDataInfo line) => $"{line.number} {line.timestamp}";

    void Forget()
    {
        (Known, Online, _accounts) = (null, new HashSet<string>(), new Dictionary<string, string>());
        OnChanged.Tell?.Invoke();
    }
}

/// <summary>The lines of a team's chat that the player has answered, the latest last.</summary>
public sealed record AnsweredLines
{
    /// <summary>No chat keeps older ones.</summary>
    internal const int Most = 500;

    public List<string> lines { get; set; } = [];
}
