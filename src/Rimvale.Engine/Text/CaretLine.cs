namespace Rimvale.Engine;

/// <summary>A letter as the player sees it, with its accents. An emoji is a letter too.</summary>
/// <param name="Start">The index of its first character in the text.</param>
/// <param name="End">The index after its last character.</param>
/// <param name="Width">The width in points.</param>
/// <param name="Level">The writing direction, as in <see cref="BidiText"/>.</param>
readonly record struct Letter(int Start, int End, float Width, byte Level);

/// <summary>
/// The positions of a caret in a line of text. If the text mixes writing directions, neighbours on the screen can be far apart in the text.
/// Even then, each position on the screen belongs to exactly one index in the text, so the arrow keys reach every index.
/// </summary>
sealed class CaretLine
{
    // These arrays are in the order on the screen, from left to right. Caret position i is on the left of letter i.
    readonly Letter[] _letters;
    readonly int[] _indices;
    readonly float[] _positions;

    /// <param name="letters">The letters, in the order in which they are read.</param>
    /// <param name="width">The width of the line without the spaces at its end. The line begins at 0.</param>
    public CaretLine(List<Letter> letters, float width)
    {
        var count = letters.Count;
        var end = letters is [.., var last] ? last.End : 0;
        var direction = letters.Select(static letter => letter.Level).DefaultIfEmpty().Min();
        _letters = [.. Sort(count, i => letters[i].Level).Select(i => letters[i])];
        // Between letters of different directions, the caret belongs to the one that follows the direction of the whole text.
        _indices = [.. Sort(count + 1, i => i == 0 || i == count ? direction : Math.Min(letters[i - 1].Level, letters[i].Level))
            .Select(i => i < count ? letters[i].Start : end)];

        _positions = new float[count + 1];
        // In right-to-left text, the spaces at the end are on the left.
        IsRightToLeft = direction == 1;
        if (IsRightToLeft) _positions[0] = width - letters.Sum(static letter => letter.Width);
        for (var i = 0; i < count; i++) _positions[i + 1] = _positions[i] + _letters[i].Width;
    }

    public bool IsRightToLeft { get; }

    /// <summary>The leftmost position of the caret. It is below 0 if there are spaces on the left.</summary>
    public float Left => _positions[0];

    public float Right => _positions[^1];

    /// <summary>Returns where the caret is if it is before the character with this index.</summary>
    public float PositionOf(int index) => _positions[Find(index)];

    /// <summary>Returns the index whose caret is nearest to a position.</summary>
    public int IndexAt(float position) => _indices[Array.IndexOf(_positions, _positions.MinBy(it => MathF.Abs(it - position)))];

    /// <summary>Returns the indices between which the text is selected after a drag from one position to another.</summary>
    public (int Start, int End) FindRange(float from, float to)
    {
        if (_letters.Length == 0) return (0, 0);
        var (first, last) = (LetterAt(from), LetterAt(to));
        var covered = _letters.AsSpan(Math.Min(first, last), Math.Abs(first - last) + 1);
        // Within letters of one direction, select exactly these. The carets at their ends may belong to the text beside them.
        foreach (var letter in covered)
            if (letter.Level != covered[0].Level)
                return (IndexAt(from), IndexAt(to));
        var (start, end) = (SideOf(first, from), SideOf(last, to));
        return start == end ? (IndexAt(to), IndexAt(to)) : (start, end);
    }

    /// <summary>Returns the index of the caret after it has moved a number of letters to the right or, if negative, to the left.</summary>
    public int Move(int index, int letters) => _indices[Math.Clamp(Find(index) + letters, 0, _letters.Length)];

    /// <summary>Finds the parts of the line that a range of the text covers. In text of mixed directions, there can be several.</summary>
    public void FindParts(int start, int end, List<(float Left, float Right)> parts)
    {
        parts.Clear();
        for (var i = 0; i < _letters.Length; i++)
        {
            if (_letters[i].Start < start || _letters[i].Start >= end) continue;
            if (parts is [.., var last] && last.Right == _positions[i]) parts[^1] = (last.Left, _positions[i + 1]);
            else parts.Add((_positions[i], _positions[i + 1]));
        }
    }

    int LetterAt(float position) => Math.Clamp(Array.FindLastIndex(_positions, it => it <= position), 0, _letters.Length - 1);

    /// <summary>Returns the index at the side of a letter that is nearer to a position.</summary>
    int SideOf(int letter, float position)
    {
        var isOnLeft = position < (_positions[letter] + _positions[letter + 1]) / 2;
        return isOnLeft == (_letters[letter].Level != 1) ? _letters[letter].Start : _letters[letter].End;
    }

    /// <summary>
    /// Returns which caret position, counted from the left, belongs to an index. An index within a letter counts as the letter's start.
    /// </summary>
    int Find(int index) => Array.IndexOf(_indices, _indices.Where(it => it <= index).Max());

    /// <summary>Returns the numbers from 0 to <paramref name="count"/> - 1 in the order on the screen, from left to right.</summary>
    static int[] Sort(int count, Func<int, byte> level)
    {
        var levels = new byte[count];
        for (var i = 0; i < count; i++) levels[i] = level(i);
        var order = new int[count];
        BidiText.SortForSight(levels, order);
        return order;
    }
}
