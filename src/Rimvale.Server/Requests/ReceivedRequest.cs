using System.Security.Cryptography;
using System.Text;
using Microsoft.AspNetCore.Http.Features;
using Rimvale.Rules;

namespace Rimvale.Server;

/// <summary>A request as it was received, with its whole body.</summary>
sealed record ReceivedRequest(HttpRequest Http, byte[] Body)
{
    public static async Task<ReceivedRequest> Read(HttpRequest request)
    {
        using var buffer = new MemoryStream();
        await request.Body.CopyToAsync(buffer);
        var body = buffer.ToArray();
        // Replace the body, so that form parsing can read it once more.
        request.Body = new MemoryStream(body);
        return new(request, body);
    }

    public Caller FindCaller(Secrets secrets)
    {
        var (asker, nonce, proof) =
            (GetHeader(RequestProof.AskerHeader), GetHeader(RequestProof.NonceHeader), GetHeader(RequestProof.ProofHeader));
        if (secrets.Find(asker) is not { } secret) return new(null, nonce, "");
        var address = Http.HttpContext.Features.GetRequiredFeature<IHttpRequestFeature>().RawTarget;
        var isProven = CryptographicOperations.FixedTimeEquals(
            Encoding.UTF8.GetBytes(RequestProof.Make(secret, asker, nonce, address, Body)), Encoding.UTF8.GetBytes(proof));
        return isProven ? new(asker, nonce, proof) : new(null, nonce, "");
    }

    string GetHeader(string name) => Http.Headers[name].ToString();
}

/// <summary>A request that has been parsed and checked, and is ready to run.</summary>
/// <param name="Changes">Whether it changes data. If not, it can safely run more than once.</param>
/// <param name="AllowsAnonymous">
/// Whether anybody can send it, even without an account. The responses to such requests aren't stored, so their methods must recognise a
/// repetition themselves.
/// </param>
sealed record ParsedRequest(bool Changes, bool AllowsAnonymous, Func<RequestContext, Answer> Do);
