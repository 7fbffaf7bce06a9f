using System.Globalization;
using System.Text.Json.Nodes;

namespace Rimvale.Game;

/// <summary>One update of the player's state on its way: what to do, with what, and all of its answer to send back.</summary>
public sealed record QueryData(StateUpdate request)
{
    readonly UpdateAttribute _kind = UpdateAttribute.Of(request.GetType());

    public string Kind => _kind.Kind;

    /// <summary>The text that the server reads.</summary>
    public string ConstructQuery()
    {
        var arguments = string.Join(',', request.GetValues().Select(static pair => $"{pair.Key}:{Write(pair.Value)}"));
        return $"{{{_kind.Name}({arguments}){{{RecordQuestion.For(request.GetAnswerType())}}}}}";
    }

    /// <summary>A text between quotes, such that nothing in it can end it early.</summary>
    public static string Quote(string text) => JsonValue.Create(text).ToJsonString();

    static string Write(object value) => value switch
    {
        int number => number.ToString(CultureInfo.InvariantCulture),
        bool flag => flag ? "true" : "false",
        // Anything else travels as text.
        _ => Quote(Convert.ToString(value, CultureInfo.InvariantCulture)!),
    };
}
