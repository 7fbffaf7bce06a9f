namespace Rimvale.Rules;

/// <summary>A card or ball that somebody asks their team for. It travels as a line of the chat, whose parts are joined by "_".</summary>
/// <param name="text">What they say.</param>
/// <param name="id">The code of the card or ball.</param>
public sealed record CardWish(string text, bool isBall, string id)
{
    const char Separator = '_';
    const string Ball = "Ball";
    const string Card = "Card";

    public string Write() => string.Join(Separator, text.Replace(Separator, ' '), isBall ? Ball : Card, id);

    /// <summary>Reads the message of a line; nothing when it is no wish.</summary>
    public static CardWish? Read(string message) =>
        message.Split(Separator) is [var text, var kind, { Length: > 0 } id] ? new(text, kind == Ball, id) : null;
}
