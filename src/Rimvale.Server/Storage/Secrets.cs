using System.Security.Cryptography;

namespace Rimvale.Server;

/// <summary>The secrets by which players prove who they are.</summary>
static class Secrets
{
    public static string? Find(DataFile file, string id) =>
        file.Read("SELECT secret FROM accounts WHERE id = $0", static row => row.GetString(0), id) is [var secret] ? secret : null;

    /// <summary>Finds the account that got its secret by a login with that nonce. Only its player knows it.</summary>
    public static (string Id, string Secret)? FindByLogin(DataFile file, string nonce) =>
        file.Read("SELECT id, secret FROM accounts WHERE login = $0", static row => (row.GetString(0), row.GetString(1)), nonce) is [var account] ? account : null;

    /// <summary>Gives an account its secret.</summary>
    public static string Add(DataFile file, string id, string loginNonce)
    {
        var secret = RandomNumberGenerator.GetHexString(64, lowercase: true);
        file.Execute("INSERT INTO accounts (id, secret, login) VALUES ($0, $1, $2)", id, secret, loginNonce);
        return secret;
    }

    public static void Remove(DataFile file, string id) => file.Execute("DELETE FROM accounts WHERE id = $0", id);
}
