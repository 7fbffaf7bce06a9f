using System.Text.Json.Serialization;

namespace Rimvale.Rules;

/// <summary>
/// Adds a player when there is no name yet, or none that is known. Links the game when a social account comes along, with the token of its sign-in.
/// The first login of an account gives its secret; sent again with the same nonce, it gives the same.
/// </summary>
/// <param name="fbname">Stands there when the player is to go by the account's name.</param>
/// <param name="replaced">The id of the player whose game the account is to give up for this one.</param>
[Get("users/login", "addUser", Changes = true)]
public record LoginRequest(
    string username, string? deviceId = null, string facebookId = "", string installAppVersion = "",
    string? useridfa = null, string? deviceType = null,
    string? osVersion = null, string? platform = null, string? token = null, string? fbname = null, string? replaced = null)
    : RestRequest<NewUser>;

/// <summary>The login that links the player's game to an account.</summary>
[Post("users/login", "linkGame")]
public sealed record LinkGameRequest(string username, string facebookId, string token, string fbname, string replaced)
    : LoginRequest(username, facebookId: facebookId, token: token, fbname: fbname, replaced: replaced);

public sealed record NewUser(UserDetails userDet);

/// <summary>An account, for the player whose it is.</summary>
/// <param name="secret">What proves that it is theirs; nothing for who has it already.</param>
/// <param name="intms">When it was made, in milliseconds since 1970.</param>
/// <param name="version">The version of the configuration.</param>
public sealed record UserDetails(
    string username, string? secret = null, string name = "", string vdUDID = "", string bucketName = "", string bucketCode = "",
    string? intms = null, string? version = null)
{
    /// <summary>Leaves the secret out, so that no log has it.</summary>
    public override string ToString() => username;
}

/// <summary>Ends an account, and all that the player has.</summary>
[Get("users/delete", "deleteUser", Changes = true)]
public sealed record DeleteAccountRequest(string username) : RestRequest;

/// <summary>Asks which game an account has.</summary>
/// <param name="username">The account's own id, or the social one.</param>
[Post("users/check", "checkUser", Changes = false)]
public sealed record AccountGameRequest(string username) : RestRequest<AccountGame>;

/// <summary>The game that an account has, as everybody may see it.</summary>
/// <param name="isLogin">Whether it has one.</param>
/// <param name="vdUDID">The id that the servers gave the game's player.</param>
public sealed record AccountGame(bool isLogin, string name = "", string vdUDID = "", long trophies = 0, long coins = 0, long gems = 0);

/// <summary>
/// Lets another machine play the account's game. The secret proves from then on that it is the player's, so only who is signed in at the account hears it.
/// </summary>
[Post("users/recover", "recoverGame", Changes = false)]
public sealed record RecoverGameRequest(string token) : RestRequest<AccountKey>;

/// <param name="username">The player whose game it is.</param>
/// <param name="secret">What proves that it is theirs.</param>
public sealed record AccountKey(string username, string secret)
{
    /// <summary>Leaves the secret out, so that no log has it.</summary>
    public override string ToString() => username;
}

/// <summary>Asks for the server's time.</summary>
[Get("users/getTimeStamp", "getTimeStamp")]
public sealed record TimeRequest : RestRequest<TimeAnswer>;

/// <param name="ctms">Milliseconds since 1970.</param>
[JsonNumberHandling(JsonNumberHandling.AllowReadingFromString | JsonNumberHandling.WriteAsString)]
public sealed record TimeAnswer(long ctms);
