namespace Rimvale.Game;

/// <summary>
/// The social network at which a player has an account. The game's own server stands in for it. It never answers within the call: callers set their
/// callbacks afterwards.
/// </summary>
public partial class FBManager(MainGameHandler game) : Component
{
    /// <summary>What a sign-in ends with when the server can't be reached. The other reasons are those of the <see cref="SignInRules"/>.</summary>
    public const string NoAnswer = "no_answer";

    /// <summary>The real seconds after which the friends who are known already must do.</summary>
    const double LongestWait = 4;

    readonly LocalNotes<SignedInAccount> _notes = new(game, "Account", isForAll: true);

    /// <summary>The faces that were asked for, by the ids of their accounts.</summary>
    readonly Dictionary<string, string> _faces = [];

    static readonly SocialAccountAnswer NoAccount = new("");

    int _signIns;
    IPending? _signOut;

    /// <summary>Hears once how the next sign-in ends: an empty text, or why it failed. Nobody hears of one that <see cref="Logout"/> has ended.</summary>
    public Action<string>? FacebookLogincallBack { get; set; }

    /// <summary>The player has signed in or out.</summary>
    public Signal<Action> OnLoginChanged { get; } = new();

    /// <summary>The player stays signed in over restarts, with and without a connection.</summary>
    public bool IsLoggedIn => Account.token != "";

    /// <summary>The account's id; empty while nobody is signed in.</summary>
    public string userID => Account.id;

    public string profileName => Account.name;

    /// <summary>The account's friends, as they were told last.</summary>
    public IReadOnlyList<SocialFriend> AppFriends { get; private set; } = [];

    SignedInAccount Account => _notes.Known;

    /// <summary>Whether the server has heard of the last sign-out, or can't be told.</summary>
    public bool HasSignedOut => _signOut is null or { IsDone: true };

    /// <summary>
    /// From now on only the sign-in at this server counts. A player who plays on several servers is signed in at each by itself.
    /// </summary>
    /// <param name="server">The server's lasting identity; empty if it is too old to have one.</param>
    public void EnterServer(string server)
    {
        if (server == Account.server) return;
        var here = Account.elsewhere.Find(other => other.server == server);
        // Earlier versions didn't note where the account is. The server will say so if it is elsewhere.
        if (Account.server != "" || here is not null)
        {
            here ??= new();
            Account.elsewhere.Remove(here);
            if (IsLoggedIn) Account.elsewhere.Add(Account with { elsewhere = [] });
            (Account.token, Account.id, Account.name, Account.picture) = (here.token, here.id, here.name, here.picture);
        }
        Account.server = server;
        _notes.Save();
    }

    /// <summary>Signs in.</summary>
    /// <param name="mustExist">
    /// Whether a name that nobody has is refused (<see cref="SignInRules.NewName"/>). Otherwise it makes an account.
    /// </param>
    public void Login(string name, string password, bool mustExist = false)
    {
        var signIn = ++_signIns;
        Run(Ask(new SignInRequest(name, password, mustExist), (account, fault) =>
        {
            if (signIn != _signIns) return;
            if (account is not null) Take(account.token ?? "", account);
            var callback = FacebookLogincallBack;
            FacebookLogincallBack = null;
            callback?.Invoke(fault);
        }));
    }

    /// <summary>Signs out. The game stays linked to the account.</summary>
    public void Logout()
    {
        _signIns++;
        FacebookLogincallBack = null;
        if (!IsLoggedIn) return;
        // Without an answer the token is forgotten here all the same.
        _signOut = Run(Ask(new SignOutRequest(Account.token), static (_, _) => { }));
        Take("", NoAccount);
        game.RVAnalytics.LogEvent(RVAnalytics.Event.PelloraSocialDisconnect, ("media_type", 1));
    }

    /// <summary>Asks for the account's friends.</summary>
    /// <param name="friends">Hears of them soon, whatever becomes of the question: then it is those who were known.</param>
    public void GetFriendsList(Action<IReadOnlyList<SocialFriend>> friends) => Run(FindFriends(friends));

    /// <summary>Finds the face of an account.</summary>
    /// <param name="callback">Hears the picture, or that there is none.</param>
    /// <param name="IsSkipLoggedIn">Whether it is found for somebody who isn't signed in, too.</param>
    public void GetProfilePic(string id, Action<Picture?> callback, bool IsSkipLoggedIn) => Run(FindPicture(id, callback, IsSkipLoggedIn));

    /// <summary>The same, but asks anew.</summary>
    public virtual void RemoveAndUpdateNewProfilePic(string id, Action<Picture?> callback, bool IsSkipLoggedIn)
    {
        _faces.Remove(id);
        GetProfilePic(id, callback, IsSkipLoggedIn);
    }

    protected override void OnCreated() => Listen(game.OnInitializeGlobalNotifications, CheckLogin);

    /// <summary>The account may have been signed out elsewhere, or belong to a server that is gone.</summary>
    void CheckLogin()
    {
        if (!IsLoggedIn) return;
        if (userID == game.gameSessionManager.UserID) ShowFace();
        var (signIn, token) = (_signIns, Account.token);
        Run(Ask(new SocialAccountRequest(token), (account, fault) =>
        {
            if (signIn != _signIns) return;
            if (account is not null) Take(token, account);
            else if (fault == SignInRules.SignedOut) Take("", NoAccount);
        }));
    }

    /// <summary>The menu is to open with the player's own face, without waiting for the server.</summary>
    void ShowFace()
    {
        if (Account.picture is "") return;
        _faces[userID] = Account.picture;
        GetProfilePic(userID, picture => game.runTimeInfoHandler.profilePic ??= picture, IsSkipLoggedIn: false);
    }

    void Take(string token, SocialAccountAnswer account)
    {
        var isOther = (token, account.id) != (Account.token, Account.id);
        (Account.token, Account.id, Account.name, Account.picture) = (token, account.id, account.first_name, account.picture);
        if (account.id != "") _faces[account.id] = account.picture;
        _notes.Save();
        if (isOther) AppFriends = [];
        if (isOther) OnLoginChanged.Tell?.Invoke();
    }

    IEnumerator<Wait> FindFriends(Action<IReadOnlyList<SocialFriend>> callback)
    {
        SocialFriends? friends = null;
        var (token, end) = (Account.token, Host.Clock.RealNow + LongestWait);
        var question = Run(Ask(new SocialFriendsRequest(token), (answer, _) => friends = answer));
        yield return Wait.Until(() => question.IsDone || Host.Clock.RealNow >= end);
        if (friends is not null && token == Account.token)
        {
            AppFriends = friends.data;
            foreach (var friend in AppFriends) _faces[friend.id] = friend.picture;
        }
        callback(AppFriends);
    }

    IEnumerator<Wait> FindPicture(string id, Action<Picture?> callback, bool isForAll)
    {
        yield return Wait.NextFrame;
        Picture? picture = null;
        if (isForAll || IsLoggedIn)
        {
            if (!_faces.ContainsKey(id)) yield return Wait.For(Run(Ask(new FaceRequest(id), (face, _) =>
            {
                if (face is not null) _faces[id] = face.picture ?? "";
            })));
            yield return Wait.For(Run(new PlayerPictures(game).Find(_faces.GetValueOrDefault(id, ""), found => picture = found)));
        }
        callback(picture);
    }

    /// <param name="answered">Hears the answer, or an empty one and why: <see cref="NoAnswer"/>, or what the network says.</param>
    IEnumerator<Wait> Ask<TAnswer>(RestRequest<TAnswer> request, Action<TAnswer?, string> answered) where TAnswer : class => AskForReply(
        request, (answer, reply) => answered(answer, answer is not null ? "" : reply.Refusal is "" ? NoAnswer : reply.Refusal));

    IEnumerator<Wait> AskForReply<TAnswer>(RestRequest<TAnswer> request, Action<TAnswer?, WebRequestInfo> answered) where TAnswer : class
    {
        // Without a connection, the request would answer at once.
        yield return Wait.NextFrame;
        yield return Wait.For(Run(game.webRequestHandler.Request(request, answered)));
    }
}

/// <summary>Who is signed in on this machine, and the token that keeps them so.</summary>
public sealed record SignedInAccount
{
    public string token { get; set; } = "";
    public string id { get; set; } = "";
    public string name { get; set; } = "";

    /// <summary>The file with the player's face.</summary>
    public string picture { get; set; } = "";

    /// <summary>The lasting identity of the account's server; empty if it isn't known.</summary>
    public string server { get; set; } = "";

    /// <summary>The accounts at which the player is signed in on other servers.</summary>
    public List<SignedInAccount> elsewhere { get; set; } = [];

    /// <summary>Leaves the token out, so that no log has it.</summary>
    public override string ToString() => id;
}
