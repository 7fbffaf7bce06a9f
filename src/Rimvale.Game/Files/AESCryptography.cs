using System.Security.Cryptography;
using System.Text;

namespace Rimvale.Game;

/// <summary>Hides the player's files from curious eyes.</summary>
/// <param name="encryptKey">A text of 32 bytes.</param>
public sealed class AESCryptography(string encryptKey)
{
    const int VectorLength = 16;

    /// <summary>Each file has its own random vector, which stands at its start.</summary>
    public byte[] Encrypt(byte[] plain)
    {
        using var aes = CreateCipher();
        return [.. aes.IV, .. aes.EncryptCbc(plain, aes.IV)];
    }

    /// <exception cref="CryptographicException">The bytes are damaged, or encrypted with another key.</exception>
    public byte[] Decrypt(ReadOnlySpan<byte> hidden)
    {
        if (hidden.Length < VectorLength) throw new CryptographicException("This is too short to be an encrypted file.");
        using var aes = CreateCipher();
        return aes.DecryptCbc(hidden[VectorLength..], hidden[..VectorLength]);
    }

    Aes CreateCipher()
    {
        var aes = Aes.Create();
        aes.Key = Encoding.UTF8.GetBytes(encryptKey);
        return aes;
    }
}
