using System.Security.Cryptography;
using System.Text;
using Microsoft.AspNetCore.Http.Features;
using Rimvale.Rules;

namespace Rimvale.Server;

/// <summary>A request as it came.</summary>
sealed record ReceivedRequest(HttpRequest Http, byte[] Body)
{
    public static async Task<ReceivedRequest> Read(HttpRequest request)
    {
        using var buffer = new MemoryStream();
        await request.Body.CopyToAsync(buffer);
        var body = buffer.ToArray();
        // Whoever reads a form in it begins at the start again.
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

/// <summary>A request that was understood and only waits to be done.</summary>
/// <param name="Changes">Whether it changes something. If not, it may be done as often as it comes.</param>
/// <param name="AllowsAnonymous">Whether everybody may send it. It then knows by itself when it comes again.</param>
sealed record ParsedRequest(bool Changes, bool AllowsAnonymous, Func<RequestContext, Answer> Do);
