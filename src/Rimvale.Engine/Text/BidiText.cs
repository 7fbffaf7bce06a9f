using System.Globalization;

namespace Rimvale.Engine;

/// <summary>
/// The writing direction of each part of a text, as a level: 0 is left to right, 1 is right to left, and 2 is left to right within
/// right-to-left text. This is the part of Unicode's bidirectional algorithm that names, chat and menus need. Characters that set a
/// direction explicitly are ignored.
/// </summary>
static class BidiText
{
    const char ArabicPercent = '\u066A';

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
        var isAfterArabic = false;
        for (var i = 0; i < text.Length;)
        {
            if (IsRightToLeft(text[i]))
            {
                isAfterArabic = IsArabic(text[i]);
                levels[i++] = before = 1;
            }
            else if (char.IsLetter(text[i]))
            {
                isAfterArabic = false;
                levels[i++] = before = whole == 0 ? (byte)0 : (byte)2;
            }
            else if (char.IsDigit(text[i]))
            {
                // A number is read left to right, but the number as a whole follows the direction of the text before it.
                var end = FindNumberEnd(text, i, isAfterArabic);
                levels[i..end].Fill(before == 1 ? (byte)2 : before);
                i = end;
            }
            else if (i > 0 && IsMark(text[i]))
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
                // Units directly before a number, as in "$5", belong to it.
                var unit = end;
                if (end < text.Length && HasUnits(text[end], isAfterArabic))
                    while (unit > i && IsUnit(text[unit - 1]))
                        unit--;
                levels[i..unit].Fill(before == after ? before : whole);
                levels[unit..end].Fill(before == 1 ? (byte)2 : before);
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

    /// <summary>
    /// Returns the end of the number that begins at <paramref name="start"/>. Single separators between digits belong to it, as in "12:30"
    /// and "1,000", and so do units directly after it, as in "50%".
    /// </summary>
    static int FindNumberEnd(ReadOnlySpan<char> text, int start, bool isAfterArabic)
    {
        var hasUnits = HasUnits(text[start], isAfterArabic);
        var end = start + 1;
        while (end < text.Length)
        {
            var isSeparator = text[end] is '.' or ',' or ':' or '/' or '\u00A0' or '\u202F' or '\u060C' or '\u066B' or '\u066C'
                || hasUnits && text[end] is '+' or '-' or '\u2212';
            if (char.IsDigit(text[end]) || IsMark(text[end])) end++;
            else if (isSeparator && char.IsDigit(text[end - 1]) && end + 1 < text.Length && char.IsDigit(text[end + 1])) end += 2;
            else break;
        }
        if (hasUnits)
            while (end < text.Length && IsUnit(text[end]))
                end++;
        return end;
    }

    /// <summary>
    /// Returns whether units, "+" and "-" belong to a number that contains or follows this digit. In Arabic, they are read from right to
    /// left like the words around them: "10-20" has the 10 on the right.
    /// </summary>
    static bool HasUnits(char digit, bool isAfterArabic) =>
        char.IsDigit(digit) && !isAfterArabic && digit is not (>= '\u0660' and <= '\u0669');

    static bool IsUnit(char character) =>
        character is '%' or ArabicPercent or '‰' or '°' or '#' || char.GetUnicodeCategory(character) is UnicodeCategory.CurrencySymbol;

    static bool IsMark(char character) =>
        char.GetUnicodeCategory(character) is UnicodeCategory.NonSpacingMark or UnicodeCategory.EnclosingMark;

    static bool IsRightToLeft(char character) =>
        character is >= '\u0590' and < '\u0900' or >= '\uFB1D' and < '\uFE00' or >= '\uFE70' and < '\uFEFF'
        && character != ArabicPercent && !char.IsDigit(character);

    /// <summary>Returns whether a right-to-left letter belongs to Arabic or a script whose numbers follow the same rules.</summary>
    static bool IsArabic(char letter) => letter is >= '\u0600' and < '\uFB1D' or >= '\uFB50';
}
