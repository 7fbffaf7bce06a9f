using System.Text.Json.Serialization;
using Rimvale.Rules;

namespace Rimvale.Game;

/// <summary>
/// Who the player is to the servers: the account, and the secret that proves it is theirs. It comes only once, with the first login, so it
/// has a file of its own. Until then the file holds that login's nonce: with it the login may be sent again, and gives the same account.
/// </summary>
public sealed class PlayerIdentity(LocalFiles files)
{
    public const string FileName = "Identity.json";

    PlayerSecret _known = files.Read(FileName, IdentityFormat.Default.PlayerSecret) ?? new("", "", "");

    /// <summary>Whether requests can be signed. Without it the player must log in, whatever else is known of them.</summary>
    public bool IsKnown => _known.Secret != "";

    /// <summary>The nonce to send the first login with, however often.</summary>
    public string LoginNonce
    {
        get
        {
            if (_known.Login == "") Keep(_known with { Login = Guid.NewGuid().ToString() });
            return _known.Login;
        }
    }

    /// <summary>Keeps what the first login gave.</summary>
    public void Learn(string account, string secret) => Keep(new("", account, secret));

    /// <summary>Adds to a request who asks, and the proof.</summary>
    public void Sign(HttpRequestMessage message, string nonce, byte[] body)
    {
        if (!IsKnown) return;
        message.Headers.Add(RequestProof.AskerHeader, _known.Account);
        message.Headers.Add(RequestProof.ProofHeader, RequestProof.Make(_known.Secret, _known.Account, nonce, message.RequestUri!.PathAndQuery, body));
    }

    void Keep(PlayerSecret secret)
    {
        _known = secret;
        files.Write(FileName, secret, IdentityFormat.Default.PlayerSecret);
    }
}

/// <param name="Login">The nonce of a first login that wasn't answered yet.</param>
sealed record PlayerSecret(string Login, string Account, string Secret)
{
    /// <summary>Leaves the secret out, so that no log has it.</summary>
    public override string ToString() => Account;
}

[JsonSerializable(typeof(PlayerSecret))]
sealed partial class IdentityFormat : JsonSerializerContext;
