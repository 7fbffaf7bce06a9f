using System.Net;
using System.Text.Json;

namespace Rimvale.Game;

/// <summary>A server's response to a request, or the reason why there is none.</summary>
/// <param name="Status">Null if no response from the server arrived. The server may have done what it was asked all the same.</param>
sealed record ServerReply(HttpStatusCode? Status, byte[] Body, string Error)
{
    /// <summary>
    /// The status of a response that came from a proxy or a gateway instead of the server. Null if there was no such response.
    /// </summary>
    public HttpStatusCode? ForeignStatus { get; init; }

    /// <summary>Whether no response from the server arrived, so that the same request must be sent again.</summary>
    public bool IsLost => Status is null;

    /// <summary>
    /// Whether the server has refused the request for good. The response must contain the server's error text: older servers don't return
    /// the request's nonce, so a proxy's response could otherwise be mistaken for theirs.
    /// </summary>
    public bool IsRejection => IsRefusal(Status) && Has("errorDescription");

    /// <summary>Whether something on the way doesn't let the request through, such as a firewall or a hotel's login page.</summary>
    public bool IsBlocked => !IsRejection && IsRefusal(ForeignStatus ?? Status);

    /// <summary>For a failed request: whether it caused an error in the server. A retry may succeed.</summary>
    public bool IsCrash =>
        Status == HttpStatusCode.InternalServerError ? Has("errorDescription") : Status == HttpStatusCode.OK && Has("data");

    /// <summary>Whether a status refuses the request permanently, and not only until the player signs in or tries again later.</summary>
    static bool IsRefusal(HttpStatusCode? status) => status switch
    {
        HttpStatusCode.Unauthorized or HttpStatusCode.ProxyAuthenticationRequired => false,
        HttpStatusCode.RequestTimeout or HttpStatusCode.TooManyRequests => false,
        _ => status is >= HttpStatusCode.BadRequest and < HttpStatusCode.InternalServerError,
    };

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
