using System.Reflection;
using System.Text.Json.Serialization;

namespace Rimvale.Rules;

/// <summary>
/// A call to an address of the server, as a game sends it and the server answers it. It is for what concerns several players, and for questions: a game
/// that ends forgets it. Who is meant stands in it as "username".
/// <code>
/// [Post("clans/leave", "leaveUserFromClan")]
/// public sealed record LeaveTeamRequest(string username, string clanId) : RestRequest;
/// </code>
/// </summary>
public abstract record RestRequest : RestRequest<RestAnswer>;

/// <summary>A call that is answered with more than that it was done.</summary>
/// <typeparam name="TAnswer">What the server's handler returns and the game's callback gets, as JSON.</typeparam>
public abstract record RestRequest<TAnswer> : ServerRequest where TAnswer : class;

/// <summary>Tells that a call was done. An answer that gives back more has a record of its own, most often derived from this.</summary>
public record RestAnswer
{
    public const string Success = "success";

    [JsonRequired, JsonPropertyOrder(-1)]
    public string status { get; init; } = Success;
}

/// <summary>Tells to which address a <see cref="RestRequest{TAnswer}"/> goes: <see cref="GetAttribute"/> or <see cref="PostAttribute"/>.</summary>
[AttributeUsage(AttributeTargets.Class)]
public abstract class RestAttribute(string path, string name) : Attribute
{
    public string Path => path;

    /// <summary>The call's name in reports of its failure.</summary>
    public string Name => name;

    /// <summary>Whether it changes something. Then it is done once, however often it is sent again.</summary>
    public abstract bool Changes { get; init; }

    /// <summary>Where most addresses begin.</summary>
    /// <param name="gameCode">A game learns it from its first call.</param>
    public static string GetFolder(string gameCode) => $"/api/v2/production/{gameCode}";

    /// <summary>The whole address of a path, but for the server's own.</summary>
    public static string GetAddress(string path, string gameCode) => path.StartsWith('/') ? path : $"{GetFolder(gameCode)}/{path}.json";

    public static RestAttribute Of(Type request) =>
        request.GetCustomAttribute<RestAttribute>(inherit: false)
        ?? throw new ArgumentException($"{request.Name} doesn't tell to which address it goes.");
}

/// <summary>A call whose values stand in the address. Most only ask.</summary>
/// <param name="path">Its address, such as "clans/create"; one that begins with "/" is whole.</param>
/// <param name="name">Its name in reports of its failure.</param>
public sealed class GetAttribute(string path, string name) : RestAttribute(path, name)
{
    public override bool Changes { get; init; }
}

/// <summary>A call whose values travel in a form, where no log has them. Most change something.</summary>
/// <param name="path">Its address, such as "clans/create"; one that begins with "/" is whole.</param>
/// <param name="name">Its name in reports of its failure.</param>
public sealed class PostAttribute(string path, string name) : RestAttribute(path, name)
{
    public override bool Changes { get; init; } = true;
}
