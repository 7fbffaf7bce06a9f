using System.Text.Json.Nodes;

namespace Rimvale.Rules;

/// <summary>One signed query on its way: what to do or to tell, with what, and all of its answer to send back.</summary>
public sealed record QueryData(StateRequest request)
{
    readonly StateRequestAttribute _kind = StateRequestAttribute.Of(request.GetType());

    public string Kind => _kind.Kind;

    /// <summary>Whether the server may well refuse it.</summary>
    public bool MayBeRefused => _kind is UpdateAttribute { MayBeRefused: true };

    /// <summary>The text that the server reads.</summary>
    public string ConstructQuery()
    {
        var arguments = string.Join(',', request.GetValues().Select(static pair => $"{pair.Key}:{Write(pair.Value)}"));
        return $"{{{_kind.Name}({arguments}){{{RecordQuestion.For(ServerRequest.GetAnswerType(request.GetType()))}}}}}";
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
