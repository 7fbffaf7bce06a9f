using System.Security.Cryptography;

namespace Rimvale.Server;

/// <summary>
/// The salted hash that is saved instead of a password. It is slow to compute, so that nobody who gets the data can try many passwords.
/// </summary>
/// <param name="Rounds">The number of iterations that were used. Later versions of the server may use more.</param>
sealed record PasswordHash(byte[] Salt, int Rounds, byte[] Hash)
{
    const int TodaysRounds = 600_000;
    const int Size = 32;

    public static PasswordHash Make(string password) => Make(password, RandomNumberGenerator.GetBytes(16), TodaysRounds);

    public bool Fits(string password) => CryptographicOperations.FixedTimeEquals(Make(password, Salt, Rounds).Hash, Hash);

    static PasswordHash Make(string password, byte[] salt, int rounds) =>
        new(salt, rounds, Rfc2898DeriveBytes.Pbkdf2(password, salt, rounds, HashAlgorithmName.SHA256, Size));
}
