namespace Rimvale.Rules;

// What the social network is asked. When it does nothing, it tells why in the words of the SignInRules.

/// <summary>Signs in.</summary>
/// <param name="mustExist">Whether a name that nobody has is refused. Otherwise it makes a new account.</param>
[Post("social/signIn", "social-signIn")]
public sealed record SignInRequest(string name, string password, bool mustExist = false) : RestRequest<SocialAccountAnswer>
{
    /// <summary>Leaves the password out, so that no log has it.</summary>
    public override string ToString() => name;
}

/// <summary>Asks whose account it is.</summary>
/// <param name="token">What the sign-in gave, here as below.</param>
[Post("social/me", "social-me", Changes = false)]
public sealed record SocialAccountRequest(string token) : RestRequest<SocialAccountAnswer>;

/// <param name="picture">The file with the account's face.</param>
/// <param name="token">What keeps the player signed in, for who has just signed in.</param>
public sealed record SocialAccountAnswer(string id, string first_name = "", string picture = "", string? token = null) : RestAnswer
{
    /// <summary>Leaves the token out, so that no log has it.</summary>
    public override string ToString() => id;
}

/// <summary>Makes the token worthless.</summary>
[Post("social/signOut", "social-signOut")]
public sealed record SignOutRequest(string token) : RestRequest;

/// <summary>Asks for the account's friends.</summary>
[Post("social/friends", "social-friends", Changes = false)]
public sealed record SocialFriendsRequest(string token) : RestRequest<SocialFriends>;

public sealed record SocialFriends(IReadOnlyList<SocialFriend> data) : RestAnswer;

/// <param name="picture">The file with their face.</param>
public sealed record SocialFriend(string id, string first_name, string picture);

/// <summary>Asks for anybody's face.</summary>
[Post("social/picture", "social-picture", Changes = false)]
public sealed record FaceRequest(string id) : RestRequest<FaceAnswer>;

/// <param name="picture">The file; nothing for who has no account.</param>
public sealed record FaceAnswer(string? picture) : RestAnswer;

/// <summary>Claims the reward for linking the game to an account.</summary>
[Update("onFBLoginRewardClaim")]
public sealed record ClaimLoginRewardRequest : UpdateRequest<Granted>;
