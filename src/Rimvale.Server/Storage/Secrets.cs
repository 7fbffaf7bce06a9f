using System.Collections.Concurrent;
using System.Security.Cryptography;

namespace Rimvale.Server;

/// <summary>
/// The secrets with which players prove who they are. They are kept in memory, so that a request with a wrong proof is refused quickly.
/// </summary>
sealed class Secrets(DataFile file)
{
    /// <summary>
    /// The minimum time for which the secret of a deleted account is kept, in seconds. Until then, the game can repeat its request to
    /// delete the account.
    /// </summary>
    const int DeletedSecretLifetime = 90 * 24 * 60 * 60;

    readonly ConcurrentDictionary<string, string> _known =
        new(file.Read("SELECT id, secret FROM accounts", static row => KeyValuePair.Create(row.GetString(0), row.GetString(1))));

    /// <summary>Returns the secret of an account, or null. Any thread can call this.</summary>
    public string? Find(string id) => _known.GetValueOrDefault(id);

    /// <summary>
    /// Returns the account that got its secret at the login with this nonce. Only the game that sent the login knows the nonce.
    /// </summary>
    public (string Id, string Secret)? FindByLogin(string nonce) =>
        file.Read("SELECT id, secret FROM accounts WHERE login = $0", static row => (row.GetString(0), row.GetString(1)),
            nonce) is [var account] ? account : null;

    /// <summary>Creates the secret of an account and returns it. Returns null if the account already has one.</summary>
    public string? Add(string id, string loginNonce)
    {
        var secret = RandomNumberGenerator.GetHexString(64, lowercase: true);
        if (file.Execute("INSERT INTO accounts (id, secret, login) VALUES ($0, $1, $2) ON CONFLICT (id) DO NOTHING",
            id, secret, loginNonce) == 0)
            return null;
        file.Execute("UPDATE players SET secret = $1 WHERE id = $0", id, secret);
        file.AfterCommit.Add(() => _known[id] = secret);
        return secret;
    }

    /// <summary>
    /// Marks an account as deleted. Its secret is kept for a while, so that the game can repeat the request if the response was lost.
    /// Accounts that were deleted long ago are removed.
    /// </summary>
    public void Remove(string id, DateTimeOffset now)
    {
        file.Execute("DELETE FROM answers WHERE account = $0", id);
        file.Execute("UPDATE accounts SET forgotten = $1, is_deleted = 1 WHERE id = $0", id, now.ToUnixTimeSeconds());
        ForgetDeleted(now);
    }

    void ForgetDeleted(DateTimeOffset now)
    {
        const string Expired = "is_deleted AND forgotten < $0";
        var longAgo = now.ToUnixTimeSeconds() - DeletedSecretLifetime;
        foreach (var id in file.Read($"SELECT id FROM accounts WHERE {Expired}", static row => row.GetString(0), longAgo))
        {
            file.Execute("DELETE FROM answers WHERE account = $0", id);
            file.Execute("DELETE FROM accounts WHERE id = $0", id);
            file.AfterCommit.Add(() => _known.TryRemove(id, out _));
        }
    }
}
