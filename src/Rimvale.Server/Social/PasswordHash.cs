using System.Security.Cryptography;

namespace Rimvale.Server;

/// <summary>What is kept of a password. It is made slowly and with a salt of its own, so that whoever finds it can't guess many.</summary>
/// <param name="Rounds">How often it was hashed. Later servers may do it more often.</param>
sealed record PasswordHash(byte[] Salt, int Rounds, byte[] Hash)
{
    const int TodaysRounds = 600_000;
    const int Size = 32;

    public static PasswordHash Make(string password) => Make(password, RandomNumberGenerator.GetBytes(16), TodaysRounds);

    public bool Fits(string password) => CryptographicOperations.FixedTimeEquals(Make(password, Salt, Rounds).Hash, Hash);

    static PasswordHash Make(string password, byte[] salt, int rounds) =>
        new(salt, rounds, Rfc2898DeriveBytes.Pbkdf2(password, salt, rounds, HashAlgorithmName.SHA256, Size));
}
