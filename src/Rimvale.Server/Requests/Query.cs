using System.Globalization;
using System.Text.Json;

namespace Rimvale.Server;

/// <summary>
/// A query for the players' progress, in its own small language: "{name(count:1,text:"x"){part part{part}}name{part}}". Spaces are allowed
/// between all names and symbols. Parts are separated by a space, a comma, or the closing brace of the part before.
/// </summary>
/// <param name="Arguments">Whole numbers, booleans and texts, by name.</param>
/// <param name="Parts">The requested parts of the response.</param>
sealed record Query(string Name, IReadOnlyDictionary<string, object> Arguments, IReadOnlyList<Part> Parts)
{
    /// <exception cref="RequestException">The text breaks the grammar.</exception>
    public static IReadOnlyList<Query> ReadAll(string text) => new QueryReader(text).Read();
}

/// <summary>
/// A requested part of a response. <see cref="Parts"/> are the requested parts of its value. If there are none, the whole value is sent.
/// </summary>
sealed record Part(string Name, IReadOnlyList<Part> Parts);

ref struct QueryReader(string text)
{
    /// <summary>
    /// The maximum number of nested levels. No response has more, and a malicious query with endless braces would overflow the stack.
    /// </summary>
    const int Levels = 8;

    /// <summary>The maximum number of queries in a request, and of parts on one level. No game asks for more.</summary>
    const int MaxNames = 64;

    int _at;

    readonly char Next => _at < text.Length ? text[_at] : '\0';

    public List<Query> Read()
    {
        var queries = new List<Query>();
        Expect('{');
        do
        {
            var name = ReadName();
            if (queries.Count == MaxNames) throw Error("there are too many queries");
            if (queries.Exists(query => query.Name == name)) throw Error($"\"{name}\" occurs twice");
            var arguments = Take('(') ? ReadArguments() : [];
            Expect('{');
            queries.Add(new(name, arguments, ReadParts(Levels)));
        }
        while (!Take('}'));
        SkipBlanks();
        return _at == text.Length ? queries : throw Error("there is more after the end");
    }

    Dictionary<string, object> ReadArguments()
    {
        var arguments = new Dictionary<string, object>();
        if (Take(')')) return arguments;
        do
        {
            var name = ReadName();
            Expect(':');
            if (!arguments.TryAdd(name, ReadValue())) throw Error($"\"{name}\" occurs twice");
        }
        while (Take(','));
        Expect(')');
        return arguments;
    }

    List<Part> ReadParts(int levels)
    {
        if (levels == 0) throw Error("there are too many levels");
        var parts = new List<Part>();
        do
        {
            var name = ReadName();
            if (parts.Count == MaxNames) throw Error("there are too many parts");
            if (parts.Exists(part => part.Name == name)) throw Error($"\"{name}\" occurs twice");
            parts.Add(new(name, Take('{') ? ReadParts(levels - 1) : []));
        }
        while (Take(',') || !Take('}'));
        return parts;
    }

    string ReadName()
    {
        SkipBlanks();
        var start = _at;
        while (char.IsAsciiLetter(Next) || Next == '_' || (_at > start && char.IsAsciiDigit(Next))) _at++;
        return _at > start ? text[start.._at] : throw Error("a name is missing");
    }

    object ReadValue()
    {
        SkipBlanks();
        if (Next == '"') return ReadText();
        var start = _at;
        while (char.IsAsciiLetterOrDigit(Next) || Next == '-') _at++;
        return text.AsSpan(start.._at) switch
        {
            "true" => true,
            "false" => false,
            var digits when long.TryParse(digits, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var number) => number,
            _ => throw Error("a whole number, true, false or a text in quotes is missing"),
        };
    }

    string ReadText()
    {
        var start = _at++;
        while (Next != '"')
        {
            if (Next == '\\') _at++;
            if (_at++ >= text.Length) throw Error("a text has no end");
        }
        _at++;
        try
        {
            return JsonSerializer.Deserialize(text.AsSpan(start.._at), TextFormat.Default.String)!;
        }
        catch (JsonException)
        {
            throw Error("a text isn't written as in JSON");
        }
    }

    void Expect(char sign)
    {
        if (!Take(sign)) throw Error($"\"{sign}\" is missing");
    }

    bool Take(char sign)
    {
        SkipBlanks();
        if (Next != sign) return false;
        _at++;
        return true;
    }

    void SkipBlanks()
    {
        while (Next is ' ' or '\t' or '\r' or '\n') _at++;
    }

    readonly RequestException Error(string problem) => new($"The query can't be read at {_at}: {problem}.");
}

[System.Text.Json.Serialization.JsonSerializable(typeof(string))]
sealed partial class TextFormat : System.Text.Json.Serialization.JsonSerializerContext;
