using System.Text.Json;
using System.Text.Json.Serialization.Metadata;

namespace Rimvale.Game;

/// <summary>Brings the parts of the player's session to the features that own them. What somebody takes is asked for, and nothing else.</summary>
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

    /// <summary>Returns the question for the whole session.</summary>
    public string GetQuestion(Version server) =>
        $"{{{string.Concat(_takers.Keys.Select(part => SessionPartAttribute.GetQuestion(part, server)))}}}";

    /// <summary>Keeps a part for a feature, as it came last.</summary>
    /// <param name="before">What is known before it came.</param>
    public KnownPart<TPart> Register<TPart>(TPart before) where TPart : class
    {
        var part = new KnownPart<TPart>(before);
        Register<TPart>(sent => part.Known = sent);
        return part;
    }

    /// <summary>Lets a feature take a part over whenever it comes, in place of what it knew before.</summary>
    public void Register<TPart>(Action<TPart> take) where TPart : class =>
        _takers.Add(typeof(TPart), part => take(part.Deserialize<TPart>(Format)!));

    /// <summary>Hands on all parts of a session, and answers which of them are missing or can't be read.</summary>
    public List<string> ReadAll(JsonElement session) =>
    [
        .. from part in _takers.Keys
           let name = SessionPartAttribute.Of(part).Query
           where !session.TryGetProperty(name, out var sent) || !Read(part, sent)
           select name,
    ];

    /// <summary>Hands on one part. When it can't be read, what was known before stays.</summary>
    public bool Read(Type type, JsonElement part)
    {
        try
        {
            if (part.ValueKind != JsonValueKind.Object) throw new JsonException("It is no object.");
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

/// <summary>A part of the session that a feature has as the server sent it, and changes together with the server.</summary>
public sealed class KnownPart<TPart>(TPart before)
{
    public TPart Known { get; internal set; } = before;
}
