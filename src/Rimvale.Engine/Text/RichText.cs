using System.Globalization;

namespace Rimvale.Engine;

/// <summary>A part of a text with the same style and link. It ends where the next one starts.</summary>
record struct TextRun(int Start, FontWeight Weight, float Size)
{
    /// <summary>The colour from a tag, which replaces that of the label, or null.</summary>
    public Color? Color { get; set; }

    public string? Link { get; set; }

    /// <summary>The index of the picture that is shown here in place of a letter, or -1.</summary>
    public int Picture { get; set; } = -1;
}

/// <summary>
/// The parser for the tags in a text: <c>&lt;b>bold&lt;/b></c>, <c>&lt;size=40></c>, <c>&lt;color=red></c> or <c>&lt;color=#FFC93C></c>,
/// <c>&lt;link=address></c>, and <c>&lt;sprite=0></c> for the first of the label's pictures. A tag that isn't closed applies until the end
/// of the text. Anything that isn't a valid tag stays in the text, and <c>&lt;&lt;</c> is a plain <c>&lt;</c>.
/// </summary>
static class RichText
{
    /// <summary>The placeholder for a picture in the plain text.</summary>
    public const char PictureMark = '\uFFFC';

    static readonly Dictionary<string, Color> Colors = new(StringComparer.OrdinalIgnoreCase)
    {
        ["white"] = Color.White,
        ["black"] = Color.Black,
        ["grey"] = Color.FromHex("#A9B7D0"),
        ["gray"] = Color.FromHex("#A9B7D0"),
        ["red"] = Color.FromHex("#EF476F"),
        ["orange"] = Color.FromHex("#FF7A1A"),
        ["yellow"] = Color.FromHex("#FFC93C"),
        ["green"] = Color.FromHex("#3DCB6C"),
        ["blue"] = Color.FromHex("#3AB4F2"),
        ["purple"] = Color.FromHex("#9B5DE5"),
    };

    static readonly Dictionary<string, Color>.AlternateLookup<ReadOnlySpan<char>> ColorsBySpan =
        Colors.GetAlternateLookup<ReadOnlySpan<char>>();

    /// <summary>
    /// Adds the text without its tags to <paramref name="plain"/>, and the styles and links from the tags to <paramref name="runs"/>.
    /// </summary>
    public static void Read(ReadOnlySpan<char> text, TextRun first, List<char> plain, List<TextRun> runs)
    {
        // The open tags, each with the run before it, to restore what the tag has changed. Tags can be closed in any order.
        var open = new List<(string Tag, TextRun Before)>();
        var run = first;
        runs.Add(run);
        while (!text.IsEmpty)
        {
            var start = text.IndexOf('<');
            if (start >= 0 && text[(start + 1)..].StartsWith('<'))
            {
                plain.AddRange(text[..(start + 1)]);
                text = text[(start + 2)..];
                continue;
            }
            var length = start < 0 ? -1 : text[start..].IndexOf('>');
            if (length < 0) start = text.Length;
            plain.AddRange(text[..start]);
            if (length < 0) return;

            var tag = text.Slice(start + 1, length - 1);
            if (tag.StartsWith('/') ? Close(tag[1..], open, ref run) : Open(tag, open, ref run))
            {
                run.Start = plain.Count;
                runs.Add(run);
                if (run.Picture >= 0)
                {
                    plain.Add(PictureMark);
                    run.Picture = -1;
                    run.Start = plain.Count;
                    runs.Add(run);
                }
                text = text[(start + length + 1)..];
            }
            else
            {
                plain.Add('<');
                text = text[(start + 1)..];
            }
        }
    }

    static bool Open(ReadOnlySpan<char> tag, List<(string Tag, TextRun Before)> open, ref TextRun run)
    {
        var equals = tag.IndexOf('=');
        var value = equals < 0 ? default : tag[(equals + 1)..].Trim(" \"'");
        var before = run;
        switch (equals < 0 ? tag : tag[..equals])
        {
            case "b" or "B" when equals < 0:
                run.Weight = FontWeight.Bold;
                open.Add(("b", before));
                return true;
            case "size" when float.TryParse(value, CultureInfo.InvariantCulture, out var size) && size > 0:
                run.Size = size;
                open.Add(("size", before));
                return true;
            case "color" when TryReadColor(value, out var color):
                run.Color = color;
                open.Add(("color", before));
                return true;
            case "link" when !value.IsEmpty:
                run.Link = value.ToString();
                open.Add(("link", before));
                return true;
            case "sprite" when int.TryParse(value, CultureInfo.InvariantCulture, out var picture) && picture >= 0:
                run.Picture = picture;
                return true;
            default:
                return false;
        }
    }

    static bool Close(ReadOnlySpan<char> tag, List<(string Tag, TextRun Before)> open, ref TextRun run)
    {
        for (var i = open.Count - 1; i >= 0; i--)
        {
            if (!tag.Equals(open[i].Tag, StringComparison.OrdinalIgnoreCase)) continue;
            var before = open[i].Before;
            open.RemoveAt(i);
            switch (tag)
            {
                case "size": run.Size = before.Size; break;
                case "color": run.Color = before.Color; break;
                case "link": run.Link = before.Link; break;
                default: run.Weight = before.Weight; break;
            }
            return true;
        }
        // A closing tag without an opening one has no effect, but isn't shown as text either.
        return tag is "b" or "size" or "color" or "link";
    }

    static bool TryReadColor(ReadOnlySpan<char> value, out Color color)
    {
        if (ColorsBySpan.TryGetValue(value, out color)) return true;
        if (value is not ['#', .. var digits] || digits.Length is not (6 or 8)
            || !uint.TryParse(digits, NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture, out _)) return false;
        color = Color.FromHex(value);
        return true;
    }
}
