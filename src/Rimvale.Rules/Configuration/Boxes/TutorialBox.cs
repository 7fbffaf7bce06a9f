using System.Globalization;

namespace Rimvale.Rules;

public enum TutorialBoxType { None, FirstOpponent, PowerCard }

/// <summary>
/// A box from a new player's first lessons, or the reward for linking a social account. It is configured as a single text.
/// </summary>
public sealed record TutorialBox
{
    public int coinsStart { get; set; }
    public int coinsEnd { get; set; }
    public int gemsStart { get; set; }
    public int gemsEnd { get; set; }
    public int unlockDuration { get; set; }
    public int cardsCount { get; set; }
    public int ballsCount { get; set; }
    public string? cards { get; set; }
    public string? balls { get; set; }
    public int speedupCost { get; set; }

    /// <summary>
    /// Reads a text of the form "coins#gems#cards#balls#seconds", such as "10-20#5#oc1-o12-2#0#3600". Cards and balls are lists of codes
    /// with counts, or "0" for none. Further fields can follow. The caller reads them from <c>fields</c>.
    /// </summary>
    /// <exception cref="FormatException">A field is missing or invalid.</exception>
    internal static TutorialBox Parse(string text, out string[] fields)
    {
        fields = text.Split('#', StringSplitOptions.RemoveEmptyEntries);
        if (fields.Length < 5)
            throw new FormatException($"\"{text}\" isn't a box of the form coins#gems#cards#balls#seconds");

        var box = new TutorialBox { unlockDuration = Number(fields[4]) };
        (box.coinsStart, box.coinsEnd) = Range(fields[0]);
        (box.gemsStart, box.gemsEnd) = Range(fields[1]);

        (box.cards, box.cardsCount) = Items(fields[2], VDConstants.CARDS_CATEGORY);
        (box.balls, box.ballsCount) = Items(fields[3], VDConstants.BALLS_CATEORY);
        return box;
    }

    internal static int Number(string text) =>
        ConfigEntry.TryNumber<int>(text, out var number) ? number : throw new FormatException($"\"{text}\" isn't a whole number");

    static (string List, int Count) Items(string field, string category)
    {
        if (field == "0")
            return ("", 0);

        var pieces = field.Replace(category + "-", "").Split('$', StringSplitOptions.RemoveEmptyEntries);
        var list = pieces is [not "0", ..]
            ? pieces[0].Replace(VDConstants.CARDS_CATEGORY + "-", "").Replace(VDConstants.CARD_UPGRADE_CATEGORY + "-", "")
            : "";
        return (list, list == "" ? 0 : list.Split(',').Sum(item => item.Split('-') is [_, var copies, ..]
            ? Number(copies)
            : throw new FormatException($"\"{item}\" isn't an item of the form code-count")));
    }

    static (int Start, int End) Range(string text) =>
        text.Split('-') is [var from, var to, ..] ? (Number(from), Number(to)) : (Number(text), Number(text));
}
