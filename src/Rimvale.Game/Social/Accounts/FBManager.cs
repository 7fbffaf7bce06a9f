namespace Rimvale.Game;

/// <summary>
/// The social network at which the player has an account. The game's own server stands in for it. Requests never call back before the
/// method returns, because some callers set their callbacks only afterwards.
/// </summary>
public partial class FBManager(MainGameHandler game) : Component
{
    /// <summary>
    /// The result of a sign-in that failed without a reason from the server, usually because the server can't be reached. The server's
    /// reasons are in <see cref="SignInRules"/>.
    /// </summary>
    public const string NoAnswer = "no_answer";

    /// <summary>The timeout for requesting the friends, in real seconds. After it, the last known friends are used.</summary>
    const double LongestWait = 4;

    readonly LocalNotes<SignedInAccount> _notes = new(game, "Account", isForAll: true, isSecret: true);

    /// <summary>The file names of players' pictures, by user id. Empty for players without one.</summary>
    readonly Dictionary<string, string> _faces = [];

    static readonly SocialAccountAnswer NoAccount = new("");

    int _signIns;
    IPending? _signOut;

    /// <summary>
    /// Called once with the result of the next sign-in: an empty string, or why it failed. Not called if <see cref="Logout"/> cancels it.
    /// </summary>
    public Action<string>? FacebookLogincallBack { get; set; }

    /// <summary>The player has signed in or out.</summary>
    public Signal<Action> OnLoginChanged { get; } = new();

    /// <summary>Whether the player is signed in. They stay signed in after a restart, and without a connection.</summary>
    public bool IsLoggedIn => Account.token != "";

    /// <summary>The account's id; empty while nobody is signed in.</summary>
    public string userID => Account.id;

    public string profileName => Account.name;

    /// <summary>The account's friends, as of the server's last response.</summary>
    public IReadOnlyList<SocialFriend> AppFriends { get; private set; } = [];

    SignedInAccount Account => _notes.Known;

    /// <summary>Whether the request of the last sign-out has finished, successfully or not.</summary>
    public bool HasSignedOut => _signOut is null or { IsDone: true };

    /// <summary>Makes the sign-in at this server the current one. A player who uses several servers signs in to each separately.</summary>
    /// <param name="server">The server's permanent id; empty if the server is too old to have one.</param>
    public void EnterServer(string server)
    {
        if (server == Account.server) return;
        var here = Account.elsewhere.Find(other => other.server == server);
        // Earlier versions didn't save the account's server, so assume that it is this one. If not, the server will reject the token.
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
    /// Whether to refuse a name that has no account (<see cref="SignInRules.NewName"/>). Otherwise an account is created for it.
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

    /// <summary>Returns whether the player is signed in to an account of a server.</summary>
    /// <param name="server">The server's permanent id; empty if the server is too old to have one.</param>
    public bool IsLoggedInAt(string server) =>
        server == Account.server ? IsLoggedIn : Account.elsewhere.Exists(other => other.server == server);

    /// <summary>
    /// Saves that the player is signed out, but keeps them signed in for now. Call this when the player decides to sign out. If the program
    /// is killed before <see cref="Logout"/>, the next start finishes the sign-out.
    /// </summary>
    public void SaveLogout()
    {
        // Ignore the response to CheckLogin, because it would save the sign-in again.
        _signIns++;
        _notes.Save(Account with { token = "", id = "", name = "", picture = "" });
    }

    /// <summary>Saves again that the player is signed in, after <see cref="SaveLogout"/>.</summary>
    public void CancelLogout() => _notes.Save();

    /// <summary>Signs out. The saved game stays linked to the account.</summary>
    public void Logout()
    {
        _signIns++;
        FacebookLogincallBack = null;
        if (!IsLoggedIn) return;
        // The token is deleted here even if the request fails.
        _signOut = Run(Ask(new SignOutRequest(Account.token), static (_, _) => { }));
        Take("", NoAccount);
        game.RVAnalytics.LogEvent(RVAnalytics.Event.PelloraSocialDisconnect, ("media_type", 1));
    }

    /// <summary>Requests the account's friends.</summary>
    /// <param name="friends">Called with the friends. If the request fails or takes too long, these are the last known ones.</param>
    public void GetFriendsList(Action<IReadOnlyList<SocialFriend>> friends) => Run(FindFriends(friends));

    /// <summary>Loads a player's picture.</summary>
    /// <param name="callback">Called with the picture, or with null if there is none or it can't be loaded.</param>
    /// <param name="IsSkipLoggedIn">Whether to load it even if the player isn't signed in.</param>
    public void GetProfilePic(string id, Action<Picture?> callback, bool IsSkipLoggedIn) => Run(FindPicture(id, callback, IsSkipLoggedIn));

    /// <summary>Asks the server again which picture a player has, and loads it.</summary>
    public virtual void RemoveAndUpdateNewProfilePic(string id, Action<Picture?> callback, bool IsSkipLoggedIn)
    {
        _faces.Remove(id);
        GetProfilePic(id, callback, IsSkipLoggedIn);
    }

    protected override void OnCreated() => Listen(game.OnInitializeGlobalNotifications, CheckLogin);

    /// <summary>
    /// Asks the server whether the sign-in is still valid. If it isn't, the player is signed out here, too: the server may have lost the
    /// account, or the sign-in may be from another server.
    /// </summary>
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

    /// <summary>Loads the player's picture from the saved account, so that the menu needn't wait for the server.</summary>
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
        if (isOther) OnLoginChanged.Listeners?.Invoke();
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

    /// <param name="answered">
    /// Called with the response, or with null and the reason: <see cref="NoAnswer"/>, or the server's refusal.
    /// </param>
    IEnumerator<Wait> Ask<TAnswer>(RestRequest<TAnswer> request, Action<TAnswer?, string> answered) where TAnswer : class => AskForReply(
        request, (answer, reply) => answered(answer, answer is not null ? "" : reply.Refusal is "" ? NoAnswer : reply.Refusal));

    IEnumerator<Wait> AskForReply<TAnswer>(RestRequest<TAnswer> request, Action<TAnswer?, WebRequestInfo> answered) where TAnswer : class
    {
        // Without a connection, the request fails at once. Wait a frame, because some callers set their callbacks only after this call.
        yield return Wait.NextFrame;
        yield return Wait.For(Run(game.webRequestHandler.Request(request, answered)));
    }
}

/// <summary>The account that is signed in on this machine, with the token that proves it.</summary>
public sealed record SignedInAccount
{
    public string token { get; set; } = "";
    public string id { get; set; } = "";
    public string name { get; set; } = "";

    /// <summary>The file name of the player's picture.</summary>
    public string picture { get; set; } = "";

    /// <summary>The permanent id of the account's server; empty if unknown.</summary>
    public string server { get; set; } = "";

    /// <summary>The accounts at which the player is signed in on other servers.</summary>
    public List<SignedInAccount> elsewhere { get; set; } = [];

    /// <summary>Leaves out the token, so that it never gets into a log.</summary>
    public override string ToString() => id;
}
