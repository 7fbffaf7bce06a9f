using System.Net;
using System.Text.Json;

namespace Rimvale.Game;

/// <summary>What came back for a request.</summary>
/// <param name="Status">Nothing when no server answered.</param>
sealed record ServerReply(HttpStatusCode? Status, byte[] Body, string Error)
{
    /// <summary>
    /// Whether the game's own server says that it won't ever do this. Others on the way, such as the sign-in page of a hotel, may refuse
    /// requests too, but they don't know its words.
    /// </summary>
    public bool IsRejection => Status switch
    {
        // Without the proof who sends it, the server takes nothing at all.
        HttpStatusCode.Unauthorized or HttpStatusCode.RequestTimeout or HttpStatusCode.TooManyRequests => false,
        >= HttpStatusCode.BadRequest and < HttpStatusCode.InternalServerError => Has("errorDescription"),
        _ => false,
    };

    /// <summary>Whether the game's own server was there, but had an error over the request. Next time it may not.</summary>
    public bool IsCrash => Status == HttpStatusCode.InternalServerError ? Has("errorDescription") : Status == HttpStatusCode.OK && Has("data");

    bool Has(string member)
    {
        try
        {
            return JsonElement.Parse(Body) is { ValueKind: JsonValueKind.Object } answer && answer.TryGetProperty(member, out _);
        }
        catch (JsonException)
        {
            return false;
        }
    }
}
