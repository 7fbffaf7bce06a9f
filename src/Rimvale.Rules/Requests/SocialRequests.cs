namespace Rimvale.Rules;

// Requests to the social network. It explains a refusal with one of the codes in SignInRules.

/// <summary>A request to sign in to a social account.</summary>
/// <param name="mustExist">Whether the server refuses an unknown name. Otherwise it creates a new account for it.</param>
[Post("social/signIn", "social-signIn")]
public sealed record SignInRequest(string name, string password, bool mustExist = false) : RestRequest<SocialAccountAnswer>
{
    /// <summary>Leaves the password out, so that no log has it.</summary>
    public override string ToString() => name;
}

/// <summary>A query for the account that a token belongs to.</summary>
/// <param name="token">The token that the player got when they signed in.</param>
[Post("social/me", "social-me", Changes = false)]
public sealed record SocialAccountRequest(string token) : RestRequest<SocialAccountAnswer>;

/// <param name="picture">The file name of the account's picture.</param>
/// <param name="token">The token that keeps the player signed in. Null unless they have just signed in.</param>
public sealed record SocialAccountAnswer(string id, string first_name = "", string picture = "", string? token = null) : RestAnswer
{
    /// <summary>Leaves the token out, so that no log has it.</summary>
    public override string ToString() => id;
}

/// <summary>A request to sign out, which makes the token invalid.</summary>
[Post("social/signOut", "social-signOut")]
public sealed record SignOutRequest(string token) : RestRequest;

/// <summary>A query for the friends of an account.</summary>
[Post("social/friends", "social-friends", Changes = false)]
public sealed record SocialFriendsRequest(string token) : RestRequest<SocialFriends>;

public sealed record SocialFriends(IReadOnlyList<SocialFriend> data) : RestAnswer;

/// <param name="picture">The file name of the friend's picture.</param>
public sealed record SocialFriend(string id, string first_name, string picture);

/// <summary>A query for the picture of any account.</summary>
[Post("social/picture", "social-picture", Changes = false)]
public sealed record FaceRequest(string id) : RestRequest<FaceAnswer>;

/// <param name="picture">The file name, or null if there is no such account.</param>
public sealed record FaceAnswer(string? picture = null) : RestAnswer;

/// <summary>A request for the reward for linking the game to a social account.</summary>
[Update("onFBLoginRewardClaim")]
public sealed record ClaimLoginRewardRequest : UpdateRequest<Granted>;
