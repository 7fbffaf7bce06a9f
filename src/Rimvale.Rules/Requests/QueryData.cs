using System.Text.Json.Nodes;

namespace Rimvale.Rules;

/// <summary>One update of the player's state on its way: what to do, with what, and all of its answer to send back.</summary>
public sealed record QueryData(StateUpdate request)
{
    public UpdateAttribute Kind { get; } = UpdateAttribute.Of(request.GetType());

    /// <summary>The text that the server reads.</summary>
    public string ConstructQuery()
    {
        var arguments = string.Join(',', request.GetValues().Select(static pair => $"{pair.Key}:{Write(pair.Value)}"));
        return $"{{{Kind.Name}({arguments}){{{RecordQuestion.For(ServerRequest.GetAnswerType(request.GetType()))}}}}}";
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
