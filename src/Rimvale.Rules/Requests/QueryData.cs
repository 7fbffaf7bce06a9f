using System.Text.Json.Nodes;

namespace Rimvale.Rules;

/// <summary>A signed query to the game-state server, made from a request. It asks for all values of the response.</summary>
public sealed record QueryData(StateRequest request)
{
    /// <summary>
    /// The server's response if the game has a different signing key than the server. Games recognise the response by this text.
    /// </summary>
    public const string WrongSignature = "The signature is wrong.";

    readonly StateRequestAttribute _kind = StateRequestAttribute.Of(request.GetType());

    public string Kind => _kind.Kind;

    /// <summary>Whether the server may refuse the query although nothing is wrong.</summary>
    public bool MayBeRefused => _kind is UpdateAttribute { MayBeRefused: true };

    /// <summary>Returns the text of the query, as the server reads it.</summary>
    /// <param name="server">The server's version, if it may be older than the game.</param>
    public string ConstructQuery(Version? server = null)
    {
        var arguments = string.Join(',', request.GetValues(server).Select(static pair => $"{pair.Key}:{Write(pair.Value)}"));
        return $"{{{_kind.Name}({arguments}){{{RecordQuestion.For(ServerRequest.GetAnswerType(request.GetType()), server)}}}}}";
    }

    /// <summary>Returns a text in quotes, and escapes everything that could end it early.</summary>
    public static string Quote(string text) => JsonValue.Create(text).ToJsonString();

    static string Write(object value) => value switch
    {
        bool flag => flag ? "true" : "false",
        int or Enum => RequestValue.Write(value),
        _ => Quote(RequestValue.Write(value)),
    };
}
