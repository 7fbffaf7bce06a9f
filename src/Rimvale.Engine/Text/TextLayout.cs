using System.Buffers;
using System.Globalization;
using System.Runtime.InteropServices;
using System.Text;
using HarfBuzzSharp;
using Buffer = HarfBuzzSharp.Buffer;

namespace Rimvale.Engine;

/// <summary>A letter or an inline picture at its position on the baseline, in points.</summary>
readonly record struct PlacedGlyph(Face? Face, ushort Glyph, int Run, float Size, float Advance, Vector2 Position);

/// <summary>The box for a text, and how the text should fit into it.</summary>
readonly record struct TextFit(
    Vector2 Center, Vector2 Box, Align Align, Align VerticalAlign, bool Wraps, float SmallestSize, float LargestSize, bool Shortens);

/// <summary>
/// The positions of all letters of a text. First the text is shaped into glyphs, without regard to lines. Then the glyphs are arranged in a
/// box, for which several sizes may be tried. The lists are reused, so that a text that changes often allocates little memory.
/// </summary>
sealed class TextLayout
{
    /// <summary>
    /// The height of Inter's capitals, as a fraction of the font size. Lines are centred on the capitals, because this looks right.
    /// </summary>
    public const float CapitalHeight = 0.727f;

    /// <summary>The height of an inline picture, as a multiple of the font size around it.</summary>
    public const float PictureHeight = 1.2f;

    const char Ellipsis = '…';

    /// <summary>The character that follows another one to show it as an emoji.</summary>
    const char EmojiMark = '\uFE0F';

    /// <summary>The maximum rounding error in the width or height of a text that fits exactly.</summary>
    const float Tolerance = 0.01f;

    static readonly Feature EvenDigits = new(Tag.Parse("tnum"), 1);
    static readonly Feature CapitalForms = new(Tag.Parse("case"), 1);
    static readonly Feature[][] Features = [[], [EvenDigits], [CapitalForms], [EvenDigits, CapitalForms]];

    [ThreadStatic] static Buffer? _buffer;

    readonly List<char> _text = [];
    readonly List<TextRun> _runs = [];
    readonly List<Shaped> _shaped = [];
    readonly List<Line> _lines = [];
    readonly List<PlacedGlyph> _placed = [];
    readonly List<(string Link, Vector2 Min, Vector2 Max)> _links = [];
    TextStyle _style;
    byte[] _levels = [];
    bool _hasLevels;

    /// <summary>A glyph in reading order, with its size and advance before the text is shrunk to fit its box.</summary>
    record struct Shaped(Face? Face, ushort Glyph, int Char, int Run, float Size, float Advance, Vector2 Offset);

    /// <summary>The glyphs of a line, without the spaces at its end.</summary>
    record struct Line(int Start, int End, float Width, float Size, bool IsCut);

    public ReadOnlySpan<PlacedGlyph> Glyphs => CollectionsMarshal.AsSpan(_placed);

    public ReadOnlySpan<TextRun> Runs => CollectionsMarshal.AsSpan(_runs);

    public bool HasPictures { get; private set; }

    /// <summary>The font size at which the text fits its box.</summary>
    public float FittingSize { get; private set; }

    /// <summary>The size of the arranged text.</summary>
    public Vector2 Size { get; private set; }

    /// <summary>Converts the text to glyphs.</summary>
    /// <param name="pictureWidths">The width of each inline picture, as a multiple of its height.</param>
    public void Shape(ReadOnlySpan<char> text, in TextStyle style, bool isRich, ReadOnlySpan<float> pictureWidths)
    {
        _style = style;
        _text.Clear();
        _runs.Clear();
        _shaped.Clear();
        HasPictures = false;

        var whole = new TextRun(0, style.Weight, style.Size);
        if (isRich && text.Contains('<'))
        {
            RichText.Read(text, whole, _text, _runs);
        }
        else
        {
            _text.AddRange(text);
            _runs.Add(whole);
        }
        var plain = CollectionsMarshal.AsSpan(_text);
        foreach (ref var character in plain)
            if (character == '\t') character = ' ';
            else if (style.UpperCase) character = ToUpper(character);

        if (_levels.Length < plain.Length) _levels = new byte[Math.Max(plain.Length, 16)];
        _hasLevels = BidiText.Find(plain, _levels);
        for (var run = 0; run < _runs.Count; run++)
        {
            var end = run + 1 < _runs.Count ? _runs[run + 1].Start : plain.Length;
            ShapeRun(plain, run, end, pictureWidths);
        }
    }

    /// <summary>
    /// Returns the capital of a letter. Georgian letters stay as they are, because most fonts lack their capitals, which are hardly used.
    /// The Turkish "ı" needs a case of its own, because .NET only converts it in Turkish.
    /// </summary>
    internal static char ToUpper(char letter) => letter switch
    {
        'ı' => 'I',
        >= '\u10D0' and <= '\u10FF' => letter,
        _ => char.ToUpperInvariant(letter),
    };

    void ShapeRun(ReadOnlySpan<char> text, int run, int end, ReadOnlySpan<float> pictureWidths)
    {
        var (start, weight, size) = _runs[run];
        while (start < end)
        {
            if (text[start] is '\n' or '\r')
            {
                _shaped.Add(new(null, 0, start, run, size, 0, default));
                start++;
                continue;
            }
            if (text[start] is RichText.PictureMark && _runs[run].Picture is >= 0 and var picture)
            {
                var width = picture < pictureWidths.Length ? pictureWidths[picture] * PictureHeight * size : 0;
                _shaped.Add(new(null, 0, start, run, size, width, default));
                HasPictures = true;
                start++;
                continue;
            }
            var stretch = FindStretch(text, start, end, weight, out var face);
            ShapeStretch(text, start, stretch, face, run, size);
            start = stretch;
        }
    }

    /// <summary>
    /// Returns the end of the part of the text that begins at <paramref name="start"/> and has the same font and direction throughout.
    /// </summary>
    int FindStretch(ReadOnlySpan<char> text, int start, int end, FontWeight weight, out Face face)
    {
        face = Faces.Of(weight);
        var at = start;
        while (at < end && text[at] is not ('\n' or '\r') && (!_hasLevels || _levels[at] == _levels[start]))
        {
            Rune.DecodeFromUtf16(text[at..], out var rune, out var length);
            var next = at + length;
            // Accents and joiners use the font of their letter, and spaces that of the word before them.
            var follows = IsMark(rune) || rune.Value == ' ' && at > start && !face.IsColored;
            if (!follows)
            {
                var wanted = Faces.For(rune, weight, isEmoji: next < end && text[next] == EmojiMark);
                if (at > start && wanted != face) break;
                face = wanted;
            }
            at = next;
        }
        return at;
    }

    static bool IsMark(Rune rune) => Rune.GetUnicodeCategory(rune)
        is UnicodeCategory.NonSpacingMark or UnicodeCategory.EnclosingMark or UnicodeCategory.SpacingCombiningMark
        or UnicodeCategory.Format or UnicodeCategory.Control;

    void ShapeStretch(ReadOnlySpan<char> text, int start, int end, Face face, int run, float size)
    {
        var buffer = _buffer ??= new Buffer();
        buffer.ClearContents();
        buffer.AddUtf16(text, start, end - start);
        buffer.GuessSegmentProperties();
        var isBackward = _hasLevels && _levels[start] % 2 == 1;
        buffer.Direction = isBackward ? Direction.RightToLeft : Direction.LeftToRight;
        face.Shaper.Shape(buffer, Features[(_style.TabularDigits ? 1 : 0) + (_style.UpperCase ? 2 : 0)]);

        var infos = buffer.GetGlyphInfoSpan();
        var places = buffer.GetGlyphPositionSpan();
        var scale = size / Face.UnitsPerEm;
        for (var i = 0; i < infos.Length; i++)
        {
            var at = isBackward ? infos.Length - 1 - i : i;
            ref readonly var place = ref places[at];
            var (glyph, character) = ((ushort)infos[at].Codepoint, (int)infos[at].Cluster);
            if (glyph == Face.Missing)
            {
                // Show one box for a missing letter, and none for its accents.
                Rune.DecodeFromUtf16(text[character..], out var rune, out _);
                if (!IsMark(rune)) _shaped.Add(new(face, glyph, character, run, size, MissingSign.Advance * size, default));
                continue;
            }
            _shaped.Add(new(face, glyph, character, run, size, place.XAdvance * scale, new Vector2(place.XOffset, place.YOffset) * scale));
        }
    }

    /// <summary>Places the glyphs in their box.</summary>
    public void Arrange(in TextFit fit)
    {
        var scale = FindScale(fit);
        FittingSize = scale * _style.Size;
        if (fit.LargestSize > 0) scale = Math.Min(scale, fit.LargestSize / _style.Size);
        var room = fit.Box / scale;
        Break(fit.Wraps && room.X > 0 ? room.X : float.PositiveInfinity);
        if (fit.Shortens) Shorten(room);

        _placed.Clear();
        _links.Clear();
        Size = Measure() * scale;
        var top = fit.VerticalAlign switch
        {
            Align.Start => fit.Box.Y / 2,
            Align.End => Size.Y - fit.Box.Y / 2,
            _ => Size.Y / 2,
        } + fit.Center.Y;
        foreach (var line in _lines)
        {
            var height = line.Size * _style.LineSpacing * scale;
            var width = line.Width * scale;
            var left = fit.Align switch
            {
                Align.Start => -fit.Box.X / 2,
                Align.End => fit.Box.X / 2 - width,
                _ => -width / 2,
            } + fit.Center.X;
            Place(line, left, top, height, scale);
            top -= height;
        }
    }

    /// <summary>Returns the link at a point of the label, or null.</summary>
    public string? LinkAt(Vector2 point)
    {
        foreach (var (link, min, max) in _links)
            if (point.X >= min.X && point.X <= max.X && point.Y >= min.Y && point.Y <= max.Y)
                return link;
        return null;
    }

    /// <summary>Finds the positions of a caret in this text. It must be a single line in its full size.</summary>
    /// <param name="typed">
    /// The text that the player has typed, of the same length. It differs if dots hide a password. A caret never splits its letters.
    /// </param>
    public CaretLine FindCarets(ReadOnlySpan<char> typed)
    {
        var letters = new List<Letter>();
        // Some fonts join letters to one glyph, as in Arabic. Divide its width among them.
        var (glyph, joined, width) = (0, 0, 0f);
        for (var start = 0; start < typed.Length;)
        {
            var end = start + StringInfo.GetNextTextElementLength(typed[start..]);
            if (glyph < _shaped.Count && _shaped[glyph].Char < end) (joined, width) = (letters.Count, 0);
            for (; glyph < _shaped.Count && _shaped[glyph].Char < end; glyph++) width += _shaped[glyph].Advance;
            letters.Add(new(start, end, 0, _hasLevels ? _levels[start] : (byte)0));
            var each = width / (letters.Count - joined);
            for (var i = joined; i < letters.Count; i++) letters[i] = letters[i] with { Width = each };
            start = end;
        }
        return new(letters, _lines[0].Width);
    }

    /// <summary>Returns the factor by which the text must be scaled to fit its box, limited by the smallest size that is allowed.</summary>
    float FindScale(in TextFit fit)
    {
        var smallest = fit.SmallestSize > 0 ? Math.Min(fit.SmallestSize / _style.Size, 1) : 1;
        if (smallest == 1 || Fits(fit, 1)) return 1;
        if (!fit.Wraps)
        {
            var size = Measure();
            var scale = 1f;
            if (fit.Box.X > 0) scale = Math.Min(scale, fit.Box.X / size.X);
            if (fit.Box.Y > 0) scale = Math.Min(scale, fit.Box.Y / size.Y);
            return Math.Max(scale, smallest);
        }
        var (low, high) = (smallest, 1f);
        for (var i = 0; i < 7; i++)
        {
            var middle = (low + high) / 2;
            if (Fits(fit, middle)) low = middle;
            else high = middle;
        }
        return low;
    }

    bool Fits(in TextFit fit, float scale)
    {
        var room = fit.Box / scale;
        var areWordsWhole = Break(fit.Wraps && room.X > 0 ? room.X : float.PositiveInfinity);
        var size = Measure();
        return areWordsWhole && (room.X <= 0 || size.X <= room.X + Tolerance) && (room.Y <= 0 || size.Y <= room.Y + Tolerance);
    }

    /// <summary>Returns the size of the current lines, before any shrinking.</summary>
    Vector2 Measure()
    {
        var size = Vector2.Zero;
        foreach (var line in _lines) size = new(Math.Max(size.X, line.Width), size.Y + line.Size * _style.LineSpacing);
        return size;
    }

    /// <summary>Breaks the text into lines.</summary>
    /// <returns>Whether no word had to be broken.</returns>
    bool Break(float width)
    {
        _lines.Clear();
        var glyphs = CollectionsMarshal.AsSpan(_shaped);
        var (start, lastChance, pen, areWordsWhole) = (0, 0, 0f, true);
        for (var i = 0; i < glyphs.Length; i++)
        {
            if (IsLineEnd(i))
            {
                AddLine(start, i);
                (start, lastChance, pen) = (i + 1, i + 1, 0);
                continue;
            }
            if (i > start && MayBreakBefore(i)) lastChance = i;
            pen += glyphs[i].Advance;
            if (pen <= width + Tolerance || IsBlank(i)) continue;

            var end = lastChance;
            if (end <= start)
            {
                // A word that is wider than the box can be broken anywhere, except between a letter and its accents.
                end = i;
                while (end > start && glyphs[end].Char == glyphs[end - 1].Char) end--;
                if (end == start) continue;
                areWordsWhole = false;
            }
            AddLine(start, end);
            (start, lastChance, pen) = (end, end, 0);
            i = end - 1;
        }
        AddLine(start, glyphs.Length);
        return areWordsWhole;
    }

    void AddLine(int start, int end)
    {
        var visibleEnd = end;
        while (visibleEnd > start && IsBlank(visibleEnd - 1)) visibleEnd--;
        var (width, size) = (0f, 0f);
        for (var i = start; i < visibleEnd; i++)
        {
            width += _shaped[i].Advance;
            size = Math.Max(size, _shaped[i].Size);
        }
        if (size == 0) size = start < _shaped.Count ? _shaped[start].Size : _style.Size;
        _lines.Add(new(start, visibleEnd, width, size, IsCut: false));
    }

    bool IsLineEnd(int glyph) => _text[_shaped[glyph].Char] == '\n';

    bool IsBlank(int glyph) => _text[_shaped[glyph].Char] is ' ' or '\u3000' or '\r';

    bool MayBreakBefore(int glyph)
    {
        if (_shaped[glyph].Char == _shaped[glyph - 1].Char) return false;
        var before = _text[_shaped[glyph - 1].Char];
        var after = _text[_shaped[glyph].Char];
        if (after is ' ') return false;
        return before is ' ' or '\u2014' or '\u200B'
            || before == '-' && char.IsLetter(after)
            || (IsIdeograph(before) || IsIdeograph(after)) && !ClosesSomething(after);
    }

    /// <summary>
    /// Returns whether this is a Chinese or Japanese character. These languages are written without spaces, and lines can break between any
    /// two characters.
    /// </summary>
    static bool IsIdeograph(char character) =>
        character is >= '\u2E80' and < '\uA000' or >= '\uF900' and < '\uFB00' or >= '\uFF00' and < '\uFF60';

    /// <summary>Returns whether this is a character that must not begin a line, such as closing punctuation.</summary>
    static bool ClosesSomething(char character) => "、。，．！？：；）」』】〉》ー…・!?,.:;)".Contains(character);

    /// <summary>
    /// Removes the lines that don't fit the height of the box, but never the first. If the width of the box is limited, lines that are too
    /// wide are cut off and end with three dots. The last remaining line then also ends with dots if lines after it were removed.
    /// </summary>
    void Shorten(Vector2 room)
    {
        var (count, height) = (0, 0f);
        while (count < _lines.Count
            && (count == 0 || room.Y <= 0 || height + _lines[count].Size * _style.LineSpacing <= room.Y + Tolerance))
            height += _lines[count++].Size * _style.LineSpacing;
        var goesOn = count < _lines.Count;
        _lines.RemoveRange(count, _lines.Count - count);
        if (room.X <= 0) return;
        for (var i = 0; i < _lines.Count; i++)
            if (_lines[i].Width > room.X + Tolerance || goesOn && i == _lines.Count - 1)
                _lines[i] = Cut(_lines[i], room.X);
    }

    Line Cut(Line line, float width)
    {
        var dots = Dots(line).Advance;
        while (line.End > line.Start && (line.Width + dots > width || IsBlank(line.End - 1)))
        {
            // Remove a letter together with its accents.
            var letter = _shaped[line.End - 1].Char;
            while (line.End > line.Start && _shaped[line.End - 1].Char == letter)
                line.Width -= _shaped[--line.End].Advance;
        }
        return line with { Width = line.Width + dots, IsCut = true };
    }

    /// <summary>Returns the three dots at the end of a line, as large as the line and as bold as its start.</summary>
    Shaped Dots(Line line)
    {
        var run = line.Start < _shaped.Count ? _shaped[line.Start].Run : 0;
        var face = Faces.Of(_runs[run].Weight);
        face.Shaper.TryGetNominalGlyph(Ellipsis, out var glyph);
        var advance = face.Shaper.GetHorizontalGlyphAdvance(glyph) * line.Size / Face.UnitsPerEm;
        return new(face, (ushort)glyph, 0, run, line.Size, advance, default);
    }

    void Place(in Line line, float left, float top, float height, float scale)
    {
        var baseline = top - (height + CapitalHeight * line.Size * scale) / 2;
        var glyphs = CollectionsMarshal.AsSpan(_shaped)[line.Start..line.End];
        var isBackward = _hasLevels && IsRightToLeft(glyphs);
        if (line.IsCut && isBackward) Put(Dots(line));
        if (_hasLevels)
        {
            var levels = ArrayPool<byte>.Shared.Rent(glyphs.Length);
            var order = ArrayPool<int>.Shared.Rent(glyphs.Length);
            for (var i = 0; i < glyphs.Length; i++) levels[i] = _levels[glyphs[i].Char];
            BidiText.SortForSight(levels.AsSpan(0, glyphs.Length), order);
            foreach (var i in order.AsSpan(0, glyphs.Length)) Put(_shaped[line.Start + i]);
            ArrayPool<int>.Shared.Return(order);
            ArrayPool<byte>.Shared.Return(levels);
        }
        else
        {
            foreach (ref readonly var glyph in glyphs) Put(glyph);
        }
        if (line.IsCut && !isBackward) Put(Dots(line));

        void Put(in Shaped glyph)
        {
            var advance = glyph.Advance * scale;
            _placed.Add(new(glyph.Face, glyph.Glyph, glyph.Run, glyph.Size * scale, advance,
                new Vector2(left, baseline) + glyph.Offset * scale));
            if (_runs[glyph.Run].Link is { } link) AddLink(link, new(left, top - height), new(left + advance, top));
            left += advance;
        }
    }

    /// <summary>
    /// Returns whether a line is read from right to left. Its first character doesn't decide that, because it can be a number.
    /// </summary>
    bool IsRightToLeft(ReadOnlySpan<Shaped> line)
    {
        byte lowest = 2;
        foreach (ref readonly var glyph in line) lowest = Math.Min(lowest, _levels[glyph.Char]);
        return lowest == 1;
    }

    void AddLink(string link, Vector2 min, Vector2 max)
    {
        if (_links is [.., var last] && ReferenceEquals(last.Link, link) && last.Max == new Vector2(min.X, max.Y))
            _links[^1] = last with { Max = max };
        else
            _links.Add((link, min, max));
    }
}
