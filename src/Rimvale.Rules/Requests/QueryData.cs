using System.Text.Json.Nodes;

namespace Rimvale.Rules;

/// <summary>One signed query on its way: what to do or to tell, with what, and all of its answer to send back.</summary>
public sealed record QueryData(StateRequest request)
{
    /// <summary>The server's response to a query that is signed with another key. Games recognise it by this text.</summary>
    public const string WrongSignature = "The signature is wrong.";

    readonly StateRequestAttribute _kind = StateRequestAttribute.Of(request.GetType());

    public string Kind => _kind.Kind;

    /// <summary>Whether the server may well refuse it.</summary>
    public bool MayBeRefused => _kind is UpdateAttribute { MayBeRefused: true };

    /// <summary>The text that the server reads.</summary>
    /// <param name="server">The server's version, if it may be older than the game.</param>
    public string ConstructQuery(Version? server = null)
    {
        var arguments = string.Join(',', request.GetValues(server).Select(static pair => $"{pair.Key}:{Write(pair.Value)}"));
        return $"{{{_kind.Name}({arguments}){{{RecordQuestion.For(ServerRequest.GetAnswerType(request.GetType()), server)}}}}}";
    }

    /// <summary>A text between quotes, such that nothing in it can end it early.</summary>
    public static string Quote(string text) => JsonValue.Create(text).ToJsonString();

    static string Write(object value) => value switch
    {
        bool flag => flag ? "true" : "false",
        int or Enum => RequestValue.Write(value),
        _ => Quote(RequestValue.Write(value)),
    };
}
