namespace Rimvale.Engine;

/// <summary>
/// Which way each stretch of a text runs: level 0 is left to right, 1 right to left, 2 left to right inside of that. This is
/// the part of Unicode's rules that names, chat and menus need; marks that set a direction by hand are not followed.
/// </summary>
static class BidiText
{
    /// <returns>Whether anything runs right to left; if not, the levels are untouched.</returns>
    public static bool Find(ReadOnlySpan<char> text, Span<byte> levels)
    {
        if (!text.ContainsAnyInRange('\u0590', '\u08FF') && !text.ContainsAnyInRange('\uFB1D', '\uFDFF')
            && !text.ContainsAnyInRange('\uFE70', '\uFEFE')) return false;

        // The first letter says which way the whole reads.
        byte whole = 0;
        foreach (var character in text)
        {
            if (!char.IsLetter(character)) continue;
            if (IsRightToLeft(character)) whole = 1;
            break;
        }
        var before = whole;
        for (var i = 0; i < text.Length;)
        {
            if (IsRightToLeft(text[i]))
            {
                levels[i++] = before = 1;
            }
            else if (char.IsLetter(text[i]))
            {
                levels[i++] = before = whole == 0 ? (byte)0 : (byte)2;
            }
            else if (char.IsDigit(text[i]))
            {
                // A number reads left to right, but takes its place in the flow of the words around it.
                levels[i++] = before == 1 ? (byte)2 : before;
            }
            else
            {
                // What has no direction belongs to its neighbours when they agree, or else to the whole.
                var end = i;
                while (end < text.Length && !char.IsLetter(text[end]) && !char.IsDigit(text[end])) end++;
                var after = end == text.Length ? whole
                    : IsRightToLeft(text[end]) || char.IsDigit(text[end]) && before == 1 ? (byte)1
                    : whole == 0 ? (byte)0 : (byte)2;
                levels[i..end].Fill(before == after ? before : whole);
                i = end;
            }
        }
        return true;
    }

    /// <summary>
    /// Turns the order of reading into the order from left to right: whatever runs backward is turned round, innermost first.
    /// </summary>
    /// <param name="levels">The levels of the signs of a line.</param>
    /// <param name="order">Gets the place of each in <paramref name="levels"/>.</param>
    public static void SortForSight(ReadOnlySpan<byte> levels, Span<int> order)
    {
        for (var i = 0; i < levels.Length; i++) order[i] = i;
        for (byte level = 2; level > 0; level--)
        {
            for (var start = 0; start < levels.Length; start++)
            {
                var end = start;
                while (end < levels.Length && levels[order[end]] >= level) end++;
                order[start..end].Reverse();
                start = end;
            }
        }
    }

    static bool IsRightToLeft(char character) =>
        character is >= '\u0590' and < '\u0900' or >= '\uFB1D' and < '\uFE00' or >= '\uFE70' and < '\uFEFF' && !char.IsDigit(character);
}
