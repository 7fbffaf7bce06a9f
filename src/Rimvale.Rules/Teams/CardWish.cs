namespace Rimvale.Rules;

/// <summary>
/// A player's request to their team for a card or ball. It is sent as a line of the team's chat, with its parts separated by "_".
/// </summary>
/// <param name="text">The player's own words.</param>
/// <param name="id">The code of the card or ball.</param>
public sealed record CardWish(string text, bool isBall, string id)
{
    const char Separator = '_';
    const string Ball = "Ball";
    const string Card = "Card";

    public string Write() => string.Join(Separator, text.Replace(Separator, ' '), isBall ? Ball : Card, id);

    /// <summary>Parses a chat message. Returns null if it isn't a request for a card or ball.</summary>
    public static CardWish? Read(string message) =>
        message.Split(Separator) is [var text, var kind, { Length: > 0 } id] ? new(text, kind == Ball, id) : null;
}
