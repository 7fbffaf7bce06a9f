using System.Security.Cryptography;
using System.Text;
using Microsoft.Data.Sqlite;

namespace Rimvale.Server;

/// <summary>An account of the social network that this server provides. A player's saved game can be linked to it.</summary>
/// <param name="Face">The file name of a portrait that is part of every game.</param>
sealed record SocialAccount(string Id, string Name, string Face, PasswordHash Password);

/// <summary>
/// The saved social accounts, and the tokens of those who are signed in. Tokens and passwords are hashed, so nobody who reads the data can
/// use them to sign in.
/// </summary>
static class SocialAccounts
{
    public static SocialAccount? Find(DataFile file, string id) => FindBy(file, "id", id);

    /// <summary>Returns the account with this name, or null. Upper and lower case don't matter.</summary>
    public static SocialAccount? FindByName(DataFile file, string name) => FindBy(file, "sign_in_name", MakeKey(name));

    public static SocialAccount? FindByToken(DataFile file, string token) =>
        file.Read("SELECT account FROM social_tokens WHERE hash = $0", static row => row.GetString(0), Hash(token)) is [var id]
            ? Find(file, id)
            : null;

    /// <summary>Adds an account. Returns null if the name is taken.</summary>
    public static SocialAccount? Add(DataFile file, string name, string face, PasswordHash password)
    {
        var account = new SocialAccount(Guid.NewGuid().ToString("N"), name, face, password);
        return file.Execute(
            """
            INSERT INTO social_accounts (id, name, sign_in_name, face, salt, rounds, password) VALUES ($0, $1, $2, $3, $4, $5, $6)
            ON CONFLICT (sign_in_name) DO NOTHING
            """,
            account.Id, name, MakeKey(name), face, password.Salt, password.Rounds, password.Hash) == 0 ? null : account;
    }

    public static string AddToken(DataFile file, SocialAccount account)
    {
        var token = RandomNumberGenerator.GetHexString(64, lowercase: true);
        file.Execute("INSERT INTO social_tokens (hash, account) VALUES ($0, $1)", Hash(token), account.Id);
        return token;
    }

    public static void RemoveToken(DataFile file, string token) => file.Execute("DELETE FROM social_tokens WHERE hash = $0", Hash(token));

    public static string MakeKey(string name) => name.ToUpperInvariant();

    static SocialAccount? FindBy(DataFile file, string column, string value) =>
        file.Read($"SELECT id, name, face, salt, rounds, password FROM social_accounts WHERE {column} = $0", Read, value) is [var account]
            ? account
            : null;

    static SocialAccount Read(SqliteDataReader row) =>
        new(row.GetString(0), row.GetString(1), row.GetString(2),
            new(row.GetFieldValue<byte[]>(3), row.GetInt32(4), row.GetFieldValue<byte[]>(5)));

    static string Hash(string token) => Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(token)));
}
