using System.Reflection;
using System.Text.Json.Serialization;

namespace Rimvale.Rules;

/// <summary>
/// A request to an address of the server, defined once for the game and the server. It is for everything that concerns several players,
/// and for queries. If the game is closed before the server responds, the request isn't sent again. The parameter "username" is the id of
/// the player whom the request is about.
/// <code>
/// [Post("clans/leave", "leaveUserFromClan")]
/// public sealed record LeaveTeamRequest(string username, string clanId) : RestRequest;
/// </code>
/// </summary>
public abstract record RestRequest : RestRequest<RestAnswer>;

/// <summary>A request whose response contains more than a confirmation.</summary>
/// <typeparam name="TAnswer">What the server's handler returns and the game's callback gets. It is sent as JSON.</typeparam>
public abstract record RestRequest<TAnswer> : ServerRequest where TAnswer : class;

/// <summary>
/// The response that confirms a request. A response with more values has a record of its own, usually derived from this one.
/// </summary>
public record RestAnswer
{
    public const string Success = "success";

    [JsonRequired, JsonPropertyOrder(-1)]
    public string status { get; init; } = Success;
}

/// <summary>
/// The address of a <see cref="RestRequest{TAnswer}"/>, given as a <see cref="GetAttribute"/> or a <see cref="PostAttribute"/>.
/// </summary>
[AttributeUsage(AttributeTargets.Class)]
public abstract class RestAttribute(string path, string name) : Attribute
{
    public string Path => path;

    /// <summary>The request's name in error reports.</summary>
    public string Name => name;

    /// <summary>
    /// Whether the request changes something. The server executes most such requests only once, even if they are sent several times.
    /// </summary>
    public abstract bool Changes { get; init; }

    /// <summary>Returns the path with which most addresses begin.</summary>
    /// <param name="gameCode">The code that the server returns in its response to a game's first request.</param>
    public static string GetFolder(string gameCode) => $"/api/v2/production/{gameCode}";

    /// <summary>Returns the complete path of a request on the server.</summary>
    public static string GetAddress(string path, string gameCode) => path.StartsWith('/') ? path : $"{GetFolder(gameCode)}/{path}.json";

    public static RestAttribute Of(Type request) =>
        request.GetCustomAttribute<RestAttribute>(inherit: false)
        ?? throw new ArgumentException($"{request.Name} has neither a GetAttribute nor a PostAttribute.");
}

/// <summary>The address of a request whose values are sent in the query string. Most of these requests are queries.</summary>
/// <param name="path">The path, such as "clans/create". A path that begins with "/" is already complete.</param>
/// <param name="name">The request's name in error reports.</param>
public sealed class GetAttribute(string path, string name) : RestAttribute(path, name)
{
    public override bool Changes { get; init; }
}

/// <summary>
/// The address of a request whose values are sent as form data, so that no log contains them. Most of these requests change something.
/// </summary>
/// <param name="path">The path, such as "clans/create". A path that begins with "/" is already complete.</param>
/// <param name="name">The request's name in error reports.</param>
public sealed class PostAttribute(string path, string name) : RestAttribute(path, name)
{
    public override bool Changes { get; init; } = true;
}
