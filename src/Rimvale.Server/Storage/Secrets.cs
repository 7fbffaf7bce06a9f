using System.Collections.Concurrent;
using System.Security.Cryptography;

namespace Rimvale.Server;

/// <summary>The secrets by which players prove who they are. They are at hand, so that whoever can't prove it is turned away at once.</summary>
sealed class Secrets(DataFile file)
{
    /// <summary>So long a deleted account's player may still ask whether it is.</summary>
    const int Farewell = 90 * 24 * 60 * 60;

    readonly ConcurrentDictionary<string, string> _known =
        new(file.Read("SELECT id, secret FROM accounts", static row => KeyValuePair.Create(row.GetString(0), row.GetString(1))));

    /// <summary>Any thread may ask.</summary>
    public string? Find(string id) => _known.GetValueOrDefault(id);

    /// <summary>Finds the account that got its secret by a login with that nonce. Only its player knows it.</summary>
    public (string Id, string Secret)? FindByLogin(string nonce) =>
        file.Read("SELECT id, secret FROM accounts WHERE login = $0", static row => (row.GetString(0), row.GetString(1)),
            nonce) is [var account] ? account : null;

    /// <summary>Gives an account its secret, or nothing when it has one.</summary>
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

    /// <summary>Ends an account. Its player can still prove for a while that they asked for it; the accounts before that are forgotten.</summary>
    public void Remove(string id, DateTimeOffset now)
    {
        file.Execute("DELETE FROM answers WHERE account = $0", id);
        file.Execute("UPDATE accounts SET forgotten = $1 WHERE id = $0", id, now.ToUnixTimeSeconds());
        ForgetDeleted(now);
    }

    void ForgetDeleted(DateTimeOffset now)
    {
        const string Gone = "forgotten < $0 AND id NOT IN (SELECT id FROM players)";
        var longAgo = now.ToUnixTimeSeconds() - Farewell;
        foreach (var id in file.Read($"SELECT id FROM accounts WHERE {Gone}", static row => row.GetString(0), longAgo))
        {
            file.Execute("DELETE FROM answers WHERE account = $0", id);
            file.Execute("DELETE FROM accounts WHERE id = $0", id);
            file.AfterCommit.Add(() => _known.TryRemove(id, out _));
        }
    }
}
