using System.Text.Json;
using System.Text.Json.Serialization.Metadata;

namespace Rimvale.Game;

/// <summary>
/// The link between the player's session and the features that own its parts. Only parts that a feature has registered are downloaded.
/// </summary>
public sealed class SessionParts
{
    static readonly JsonSerializerOptions Format = new()
    {
        Converters = { new NullAsEmpty() },
        TypeInfoResolver = JsonTypeInfoResolver.Combine(SessionFormat.Default, new DefaultJsonTypeInfoResolver()),
        RespectNullableAnnotations = true,
        RespectRequiredConstructorParameters = true,
    };

    readonly OrderedDictionary<Type, Action<JsonElement>> _takers = [];

    /// <summary>Returns the query for the whole session.</summary>
    public string GetQuestion(Version server) =>
        $"{{{string.Concat(_takers.Keys.Select(part => SessionPartAttribute.GetQuestion(part, server)))}}}";

    /// <summary>Registers a part of the session, and returns an object that always has its latest version.</summary>
    /// <param name="before">The value until the part is downloaded.</param>
    public KnownPart<TPart> Register<TPart>(TPart before) where TPart : class
    {
        var part = new KnownPart<TPart>(before);
        Register<TPart>(sent => part.Known = sent);
        return part;
    }

    /// <summary>Registers a callback that gets a part of the session each time it is downloaded.</summary>
    public void Register<TPart>(Action<TPart> take) where TPart : class =>
        _takers.Add(typeof(TPart), part => take(part.Deserialize<TPart>(Format)!));

    /// <summary>Passes all parts of a session to their features. Returns the names of those that are missing or can't be read.</summary>
    public List<string> ReadAll(JsonElement session) =>
    [
        .. from part in _takers.Keys
           let name = SessionPartAttribute.Of(part).Query
           where !session.TryGetProperty(name, out var sent) || !Read(part, sent)
           select name,
    ];

    /// <summary>Passes one part of the session to its feature. Returns false if the part can't be read.</summary>
    public bool Read(Type type, JsonElement part)
    {
        try
        {
            if (part.ValueKind != JsonValueKind.Object) throw new JsonException("It isn't an object.");
            _takers[type](part);
            return true;
        }
        catch (Exception error)
        {
            Log.Warning($"The session's part \"{SessionPartAttribute.Of(type).Query}\" can't be read: {error.Message}");
            return false;
        }
    }
}

/// <summary>A part of the session as the server last sent it. Its feature makes the same changes to it as the server.</summary>
public sealed class KnownPart<TPart>(TPart before)
{
    public TPart Known { get; internal set; } = before;
}
