/*
 * Checks how caret indices in a text map to places on the screen, also where Hebrew and Latin
 * letters mix and the two orders differ. FindCarets shapes and arranges a text and returns its
 * CaretLine. The tests then walk along it with Move, whose steps go left or right on the screen,
 * and compare positions, selections and drags with the expected letters.
 */
namespace Rimvale.Engine.Tests;

public sealed class CaretLineTests
{
    [Theory]
    // The indices of the caret from left to right, then the selected letters as they appear on the screen. "-" isn't selected.
    [InlineData("abc", "0 1 2 3", 1, 3, "-##")]
    [InlineData("אבג", "3 2 1 0", 1, 3, "##-")]
    [InlineData("ab אב", "0 1 2 3 4 5", 2, 4, "--#-#")]
    [InlineData("ab אבג", "0 1 2 3 5 4 6", 2, 4, "--#--#")]
    [InlineData("אב 12", "5 4 3 2 1 0", 1, 4, "#-##-")]
    [InlineData("אב ", "3 2 1 0", 0, 2, "-##")]
    [InlineData("", "0", 0, 0, "")]
    public void Each_caret_position_on_the_screen_belongs_to_one_index(string text, string indices, int start, int end, string selected)
    {
        var line = FindCarets(text);
        // Move stops at the ends of the line, so this many steps to the left reach the left end
        // from anywhere. In a Hebrew text of three letters that is index 3, in a Latin one index
        // 0.
        var order = new List<int> { line.Move(0, -text.Length) };
        for (var i = 0; i < text.Length; i++) order.Add(line.Move(order[^1], 1));
        Assert.Equal(indices, string.Join(' ', order));
        Assert.Equal(order, order.Select(index => line.IndexAt(line.PositionOf(index))));
        Assert.Equal(order, order.OrderBy(line.PositionOf));

        var parts = new List<(float Left, float Right)>();
        line.FindParts(start, end, parts);
        // The middle between two neighbouring carets lies within one letter. In "--#-#" the
        // selection from 2 to 4 covers the space and the first Hebrew letter, which is drawn last,
        // so it has two separate parts.
        var middles = order.Zip(order.Skip(1), (left, right) => (line.PositionOf(left) + line.PositionOf(right)) / 2);
        Assert.Equal(selected, string.Concat(middles.Select(x => parts.Exists(part => part.Left < x && x < part.Right) ? '#' : '-')));
    }

    [Fact]
    public void Carets_are_where_the_letters_are_drawn()
    {
        var layout = new TextLayout();
        var line = FindCarets("אב AV ", layout);
        var drawn = layout.Glyphs.ToArray().Select(static glyph => glyph.Position.X);
        // In this line, which runs from right to left, the left edge of the letter at index i is
        // the caret i + 1.
        Assert.Equal(drawn, new[] { 5, 4, 3, 2, 1 }.Select(line.PositionOf), Near);
        // The space at the end lies to the left of the drawn text, at negative x, and isn't part
        // of the layout's size.
        Assert.True(line.Left < 0);
        Assert.Equal(layout.Size.X, line.Right, 0.01f);

        static bool Near(float a, float b) => MathF.Abs(a - b) < 0.01f;
    }

    [Theory]
    // The drag begins and ends within letters, which are counted from the left.
    [InlineData("abcd", 1, 2, "bc")]
    [InlineData("אבגד", 1, 2, "בג")]
    [InlineData("אב abcd", 1, 3, "bcd")]
    [InlineData("אב abcd", 0, 6, "אב abcd")]
    [InlineData("ab אבגד", 3, 4, "גד")]
    [InlineData("ab אבגד", 0, 6, "ab אבגד")]
    public void A_drag_selects_the_letters_that_it_covers(string text, int first, int last, string selected)
    {
        var line = FindCarets(text);
        // Positions of the carets from left to right, so that letter n on the screen lies between
        // edges n and n + 1.
        var edges = Enumerable.Range(0, text.Length + 1).Select(steps => line.PositionOf(line.Move(line.Move(0, -text.Length), steps)));
        var (left, right) = (edges.ElementAt(first) + 0.1f, edges.ElementAt(last + 1) - 0.1f);
        // A drag in the other direction must select the same letters. The range can come back with
        // its end before its start, hence Min and Max.
        foreach (var (start, end) in new[] { line.FindRange(left, right), line.FindRange(right, left) })
            Assert.Equal(selected, text[Math.Min(start, end)..Math.Max(start, end)]);
    }

    [Fact]
    public void A_caret_never_splits_a_letter()
    {
        var line = FindCarets("a👩‍🚀e\u0301");
        // The emoji takes 2 + 1 + 2 = 5 chars and the accented e takes 2, so the carets are at 0,
        // 1, 1 + 5 = 6 and 6 + 2 = 8.
        Assert.Equal([0, 1, 6, 8], new[] { 0, 1, 2, 3 }.Select(steps => line.Move(0, steps)));
        // An index inside the emoji gets the position of the emoji's start.
        Assert.Equal(line.PositionOf(1), line.PositionOf(3));
    }

    /// <summary>
    /// The carets are read from the arranged layout, so Shape and Arrange come first. A caller that
    /// also needs the glyphs passes its own layout.
    /// </summary>
    static CaretLine FindCarets(string text, TextLayout? layout = null)
    {
        layout ??= new TextLayout();
        layout.Shape(text, TextStyle.Plain, isRich: false, []);
        layout.Arrange(default);
        return layout.FindCarets(text);
    }
}
