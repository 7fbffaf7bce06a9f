using System.Text.Json.Serialization;

namespace Rimvale.Rules;

/// <summary>
/// A request to log in. If <c>username</c> is empty or unknown, the server adds a new player. If a social account is given, with the token
/// of its sign-in, the server links the player's game to it. The response to the first login contains the account's secret. If that
/// response is lost, the game repeats the request with the same nonce to get the secret.
/// </summary>
/// <param name="fbname">If this isn't empty, the player gets the name of their social account.</param>
/// <param name="replaced">
/// The id of the player whose saved game has been linked to the social account so far. The server removes that link.
/// </param>
[Get("users/login", "addUser", Changes = true)]
public record LoginRequest(
    string username, string? deviceId = null, string facebookId = "", string installAppVersion = "",
    string? useridfa = null, string? deviceType = null,
    string? osVersion = null, string? platform = null, string? token = null, string? fbname = null, string? replaced = null)
    : RestRequest<NewUser>;

/// <summary>A login that links the player's game to a social account.</summary>
[Post("users/login", "linkGame")]
public sealed record LinkGameRequest(string username, string facebookId, string token, string fbname, string replaced)
    : LoginRequest(username, facebookId: facebookId, token: token, fbname: fbname, replaced: replaced);

public sealed record NewUser(UserDetails userDet);

/// <summary>A player's account, in the form that only the player receives.</summary>
/// <param name="secret">The key that proves that the account is theirs. Null if they already have it.</param>
/// <param name="intms">When the account was made, in milliseconds since 1970.</param>
/// <param name="version">The version of the configuration.</param>
public sealed record UserDetails(
    string username, string? secret = null, string name = "", string vdUDID = "", string bucketName = "", string bucketCode = "",
    string? intms = null, string? version = null)
{
    /// <summary>Leaves the secret out, so that no log has it.</summary>
    public override string ToString() => username;
}

/// <summary>A request to delete the player's account, with everything that they have.</summary>
[Get("users/delete", "deleteUser", Changes = true)]
public sealed record DeleteAccountRequest(string username) : RestRequest;

/// <summary>A query for the saved game that belongs to an account.</summary>
/// <param name="username">The id of the player, or of their social account.</param>
[Post("users/check", "checkUser", Changes = false)]
public sealed record AccountGameRequest(string username) : RestRequest<AccountGame>;

/// <summary>The public data of the saved game that belongs to an account.</summary>
/// <param name="isLogin">Whether the account has a saved game.</param>
/// <param name="vdUDID">The player's id on the server.</param>
public sealed record AccountGame(bool isLogin, string name = "", string vdUDID = "", long trophies = 0, long coins = 0, long gems = 0);

/// <summary>
/// A request to continue an account's saved game on another machine. The response contains the secret that proves the player's identity, so
/// the server sends it only to somebody who is signed in to the social account.
/// </summary>
[Post("users/recover", "recoverGame", Changes = false)]
public sealed record RecoverGameRequest(string token) : RestRequest<AccountKey>;

/// <param name="username">The player's id.</param>
/// <param name="secret">The key that proves that the sender of a request is this player.</param>
public sealed record AccountKey(string username, string secret)
{
    /// <summary>Leaves the secret out, so that no log has it.</summary>
    public override string ToString() => username;
}

/// <summary>A query for the server's time.</summary>
[Get("users/getTimeStamp", "getTimeStamp")]
public sealed record TimeRequest : RestRequest<TimeAnswer>;

/// <param name="ctms">The server's time, in milliseconds since 1970.</param>
[JsonNumberHandling(JsonNumberHandling.AllowReadingFromString | JsonNumberHandling.WriteAsString)]
public sealed record TimeAnswer(long ctms);
