using System.Globalization;

namespace Rimvale.Engine;

/// <summary>
/// The writing direction of each part of a text, as a level: 0 is left to right, 1 is right to left, and 2 is left to right within
/// right-to-left text. This is the part of Unicode's bidirectional algorithm that names, chat and menus need. Characters that set a
/// direction explicitly are ignored.
/// </summary>
static class BidiText
{
    /// <returns>Whether any part may run right to left. If not, the levels aren't set.</returns>
    public static bool Find(ReadOnlySpan<char> text, Span<byte> levels)
    {
        if (!text.ContainsAnyInRange('\u0590', '\u08FF') && !text.ContainsAnyInRange('\uFB1D', '\uFDFF')
            && !text.ContainsAnyInRange('\uFE70', '\uFEFE')) return false;

        // The first letter decides the direction of the whole text.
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
                // A number is read left to right, but the number as a whole follows the direction of the text before it.
                levels[i++] = before == 1 ? (byte)2 : before;
            }
            else if (i > 0 && char.GetUnicodeCategory(text[i]) is UnicodeCategory.NonSpacingMark)
            {
                // An accent stays with its letter.
                levels[i] = levels[i - 1];
                i++;
            }
            else
            {
                // Characters without a direction, such as spaces, take the direction of the text before and after them. If these two
                // directions differ, they take that of the whole text.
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
    /// Finds the order in which the characters of a line appear on the screen, from left to right. For that, it reverses each part with a
    /// level of 2, and then each part with a level of at least 1.
    /// </summary>
    /// <param name="levels">The levels of the characters, in the order in which they are read.</param>
    /// <param name="order">Receives the indices of the characters in <paramref name="levels"/>, in the order on the screen.</param>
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
