using System.Text.Json.Serialization;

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

    int _signIns;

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

    /// <summary>Signs in. A name that nobody has makes a new account.</summary>
    public void Login(string name, string password)
    {
        var signIn = ++_signIns;
        Run(Ask("signIn", reply =>
        {
            if (signIn != _signIns) return;
            if (reply.IsSuccess) Take(reply.token, reply);
            var callback = FacebookLogincallBack;
            FacebookLogincallBack = null;
            callback?.Invoke(reply.errorDescription);
        }, ("name", name), ("password", password)));
    }

    /// <summary>Signs out. The game stays linked to the account.</summary>
    public void Logout()
    {
        _signIns++;
        FacebookLogincallBack = null;
        if (!IsLoggedIn) return;
        // Without an answer the token is forgotten here all the same.
        Run(Ask("signOut", static _ => { }, ("token", Account.token)));
        Take("", new());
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
        Run(Ask("me", reply =>
        {
            if (signIn != _signIns) return;
            if (reply.IsSuccess) Take(token, reply);
            else if (reply.errorDescription == SignInRules.SignedOut) Take("", new());
        }, ("token", token)));
    }

    /// <summary>The menu is to open with the player's own face, without waiting for the server.</summary>
    void ShowFace()
    {
        if (Account.picture is "") return;
        _faces[userID] = Account.picture;
        GetProfilePic(userID, picture => game.runTimeInfoHandler.profilePic ??= picture, IsSkipLoggedIn: false);
    }

    void Take(string token, SocialReply reply)
    {
        var isOther = (token, reply.id) != (Account.token, Account.id);
        (Account.token, Account.id, Account.name, Account.picture) = (token, reply.id, reply.first_name, reply.picture);
        if (reply.id != "") _faces[reply.id] = reply.picture;
        _notes.Save();
        if (isOther) AppFriends = [];
        if (isOther) OnLoginChanged.Tell?.Invoke();
    }

    IEnumerator<Wait> FindFriends(Action<IReadOnlyList<SocialFriend>> callback)
    {
        SocialReply? reply = null;
        var (token, end) = (Account.token, Host.Clock.RealNow + LongestWait);
        Run(Ask("friends", it => reply = it, ("token", token)));
        yield return Wait.Until(() => reply is not null || Host.Clock.RealNow >= end);
        if (reply is { IsSuccess: true, data: { } friends } && token == Account.token)
        {
            AppFriends = friends;
            foreach (var friend in friends) _faces[friend.id] = friend.picture;
        }
        callback(AppFriends);
    }

    IEnumerator<Wait> FindPicture(string id, Action<Picture?> callback, bool isForAll)
    {
        yield return Wait.NextFrame;
        Picture? picture = null;
        if (isForAll || IsLoggedIn)
        {
            if (!_faces.ContainsKey(id)) yield return Wait.For(Run(Ask("picture", reply =>
            {
                if (reply.IsSuccess) _faces[id] = reply.picture;
            }, ("id", id))));
            yield return Wait.For(Run(new BotPictures(game).Find(_faces.GetValueOrDefault(id, ""), found => picture = found)));
        }
        callback(picture);
    }

    IEnumerator<Wait> Ask(string call, Action<SocialReply> answered, params (string Key, string Value)[] form) =>
        Post($"{game.URL_PREFIX}/social/{call}.json", $"social-{call}", reply => answered(SocialReply.Read(reply)), form);

    IEnumerator<Wait> Post(string url, string name, Action<WebRequestInfo> answered, params (string Key, string Value)[] form)
    {
        // Without a connection, the request would answer at once.
        yield return Wait.NextFrame;
        yield return Wait.For(Run(game.webRequestHandler.Request(
            WEB_REQUEST_TYPE.POST, url, name, answered, form.Select(static value => KeyValuePair.Create(value.Key, value.Value)))));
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

    /// <summary>Leaves the token out, so that no log has it.</summary>
    public override string ToString() => id;
}

/// <param name="picture">The file with their face.</param>
public sealed record SocialFriend(string id, string first_name, string picture);

/// <summary>What the social network answers.</summary>
/// <param name="errorDescription">Why it does nothing.</param>
/// <param name="picture">The file with the account's face.</param>
/// <param name="data">The account's friends, for who asked for them.</param>
sealed record SocialReply(
    string status = "", string errorDescription = "", string token = "", string id = "", string first_name = "", string picture = "",
    IReadOnlyList<SocialFriend>? data = null)
{
    public bool IsSuccess => status == "success";

    public static SocialReply Read(WebRequestInfo reply) =>
        reply.Read(SocialFormat.Default.SocialReply, "The social network's answer") ?? new(errorDescription: FBManager.NoAnswer);
}

[JsonSourceGenerationOptions(RespectNullableAnnotations = true)]
[JsonSerializable(typeof(SocialReply))]
sealed partial class SocialFormat : JsonSerializerContext;
