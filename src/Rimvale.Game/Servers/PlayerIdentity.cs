using System.Text.Json.Serialization;
using Rimvale.Rules;

namespace Rimvale.Game;

/// <summary>
/// Who the player is to the servers: the account, and the secret that proves it is theirs. It comes only once, with the first login, so it
/// has a file of its own. Until then the file holds that login's nonce: with it the login may be sent again, and gives the same account.
/// </summary>
public sealed class PlayerIdentity(MainGameHandler game)
{
    public const string FileName = "Identity.json";

    PlayerSecret _known = game.ReadPlayersFile(FileName, IdentityFormat.Default.PlayerSecret) ?? new("", "", "");

    /// <summary>The account; empty before the first login.</summary>
    public string Account => _known.Account;

    /// <summary>Whether the player has logged in. If not they must, whatever else is known of them.</summary>
    public bool IsKnown => _known is { Login: "", Secret: not "" };

    /// <summary>
    /// The nonce to send the first login with, however often. There is none while it can't be saved: the account would be lost with its answer.
    /// </summary>
    public string? LoginNonce => _known.Login != "" || Keep(_known with { Login = Guid.NewGuid().ToString() }) ? _known.Login : null;

    /// <summary>Keeps what the first login gave. While that can't be saved, the login stays the one to send.</summary>
    public bool Learn(string account, string secret)
    {
        // The server tells it only once.
        if (secret == "" && _known.Account == account) return Keep(_known with { Login = "" });
        // Another account's secret comes from nowhere else, should its server be back.
        return (_known.Secret == "" || _known.Account == account || Write($"Identity of {_known.Account}.json", _known)) && Keep(new("", account, secret));
    }

    /// <summary>What the player's links carry, so that whoever opens one becomes a friend.</summary>
    public string FriendCode => FriendLink.MakeCode(_known.Secret);

    /// <summary>Adds to a request who asks, and the proof.</summary>
    public void Sign(HttpRequestMessage message, string nonce, byte[] body)
    {
        if (_known.Secret == "") return;
        message.Headers.Add(RequestProof.AskerHeader, _known.Account);
        message.Headers.Add(RequestProof.ProofHeader, RequestProof.Make(_known.Secret, _known.Account, nonce, message.RequestUri!.PathAndQuery, body));
    }

    /// <summary>Makes the seal of a line to the rooms, which proves who plays.</summary>
    public RoomSeal SealRooms(byte[] salt) => new(_known.Secret, salt, isServer: false);

    bool Keep(PlayerSecret secret)
    {
        if (!Write(FileName, secret)) return false;
        _known = secret;
        return true;
    }

    bool Write(string name, PlayerSecret secret) => game.localFiles.Write(name, secret, IdentityFormat.Default.PlayerSecret);
}

/// <param name="Login">The nonce of a first login that wasn't answered yet.</param>
sealed record PlayerSecret(string Login, string Account, string Secret)
{
    /// <summary>Leaves the secret out, so that no log has it.</summary>
    public override string ToString() => Account;
}

[JsonSourceGenerationOptions(RespectNullableAnnotations = true, RespectRequiredConstructorParameters = true)]
[JsonSerializable(typeof(PlayerSecret))]
sealed partial class IdentityFormat : JsonSerializerContext;
