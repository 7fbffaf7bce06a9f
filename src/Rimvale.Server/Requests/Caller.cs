using System.Security.Cryptography;
using System.Text;
using Microsoft.AspNetCore.Http.Features;
using Rimvale.Rules;

namespace Rimvale.Server;

/// <summary>Who may send a request.</summary>
enum Access
{
    /// <summary>The player whom it is about.</summary>
    Owner,

    /// <summary>Every player, for it tells what all may see.</summary>
    Players,

    /// <summary>Everybody, known or not.</summary>
    All,
}

/// <summary>Who sent a request.</summary>
/// <param name="Id">The player's account, if they have proven that it is theirs.</param>
/// <param name="Nonce">What makes the request another one than all before.</param>
sealed record Caller(string? Id, string Nonce);

/// <summary>A request as it came, with what it says about its sender.</summary>
sealed record SentRequest(string Address, byte[] Body, string Nonce, string Asker, string Proof)
{
    public static async Task<SentRequest> Read(HttpContext context)
    {
        var request = context.Request;
        using var buffer = new MemoryStream();
        await request.Body.CopyToAsync(buffer);
        // Whoever reads a form in it begins at the start again.
        buffer.Position = 0;
        var body = buffer.ToArray();
        request.Body = new MemoryStream(body);
        var address = context.Features.GetRequiredFeature<IHttpRequestFeature>().RawTarget;
        return new(address, body, GetHeader(RequestProof.NonceHeader), GetHeader(RequestProof.AskerHeader), GetHeader(RequestProof.ProofHeader));

        string GetHeader(string name) => request.Headers[name].ToString();
    }

    /// <summary>Tells who sent it, as far as it is proven.</summary>
    public Caller FindCaller(DataFile file)
    {
        var isProven = Asker is not "" && Secrets.Find(file, Asker) is { } secret && CryptographicOperations.FixedTimeEquals(
            Encoding.UTF8.GetBytes(RequestProof.Make(secret, Asker, Nonce, Address, Body)), Encoding.UTF8.GetBytes(Proof));
        return new(isProven ? Asker : null, Nonce);
    }
}
