/*
 * Checks the layout of labels through the size that Measure returns: wrapping, shrinking,
 * shortening, rich text and digits of equal width. The tests set properties of a Label and measure
 * it again after a change, mostly without a host. Only the search for a link needs one, because
 * there the label has a position in a scene.
 */
namespace Rimvale.Engine.Tests;

public sealed class LabelTests
{
    /// <summary>
    /// Height of one line of plain text, by which a measured height can be turned into a number of
    /// lines.
    /// </summary>
    static readonly float LineHeight = TextStyle.Plain.Size * TextStyle.Plain.LineSpacing;

    [Theory]
    [InlineData("one two three", 0, 1)]
    [InlineData("one two three", 110, 2)]
    [InlineData("one two three", 80, 3)]
    [InlineData("one\r\n\nthree", 0, 3)]
    [InlineData("one-two", 70, 2)]
    [InlineData("unbreakable", 100, 2)]
    [InlineData("", 100, 1)]
    public void Text_wraps_at_the_width_of_its_box(string text, float width, int lines)
    {
        var label = new Label { Text = text, Wraps = true, Box = new(width, 0) };

        Assert.Equal(lines * LineHeight, label.Measure().Y, 0.01f);
        if (width > 0) Assert.InRange(label.Measure().X, 0, width);
    }

    [Fact]
    public void Chinese_text_breaks_between_any_two_characters()
    {
        var label = new Label { Text = "球场上的球" };
        var whole = label.Measure();

        (label.Wraps, label.Box) = (true, new(whole.X * 0.45f, 0));

        Assert.Equal(3 * whole.Y, label.Measure().Y, 0.01f);
    }

    [Fact]
    public void Text_shrinks_to_fit_its_box_but_not_below_the_minimum_size()
    {
        var label = new Label
        {
            Text = "The match counts as lost and you give up 30 trophies.", Wraps = true, Box = new(300, 80), SmallestSize = 10
        };
        var fitting = label.Measure();
        // The lower limit makes sure that the text shrinks no further than it has to.
        Assert.InRange(fitting.Y, 50, 80);

        label.SmallestSize = 24;
        // At size 24 the text needs more than the height of the box and overflows, until Shortens
        // cuts it.
        Assert.True(label.Measure().Y > 80);

        label.Shortens = true;
        Assert.InRange(label.Measure().Y, 24, 80);
    }

    [Fact]
    public void Text_that_is_too_long_is_shortened()
    {
        var label = new Label { Text = "Wolfeschlegelsteinhausen", Box = new(120, 40), Shortens = true };
        var shortened = label.Measure().X;
        // The shortened text must still fill at least three quarters of the box.
        Assert.InRange(shortened, 90, 120);

        label.Text = "Wolf";
        Assert.True(label.Measure().X < shortened);
    }

    [Fact]
    public void Tags_only_have_an_effect_in_rich_text()
    {
        const string tagged = "<size=56>Ada</size>";
        var large = new Label { Text = "Ada", Size = 56 }.Measure();

        Assert.Equal(large, new Label { Text = tagged, IsRich = true }.Measure());
        // In a plain label the tags are shown as text, 19 characters instead of 3, which is wider
        // even though the letters are smaller.
        Assert.True(new Label { Text = tagged }.Measure().X > 3 * large.X / 2);
    }

    [Fact]
    public void Tabular_digits_keep_the_width_of_a_changing_number()
    {
        var label = new Label { Style = TextStyle.Plain with { TabularDigits = true } };
        label.SetText($"{111:N0}");
        // In many fonts a 1 is narrower than an 8, so without TabularDigits the two widths could
        // differ.
        var width = label.Measure().X;
        label.SetText($"{888:N0}");

        Assert.Equal(width, label.Measure().X);
        Assert.Equal("888", label.Text);
    }

    [Fact]
    public void LinkAt_finds_the_link_at_a_point()
    {
        using var host = new Host();
        var label = host.Scenes.Persistent.Root.Add("Rules").Add(new Label
        {
            Text = "Read <link=\"https://rimvale.example/rules\">the rules</link>", IsRich = true, Align = Align.Start,
        });
        label.Object.Position = new(100, 50);
        // With Align.Start the text begins at the label's x of 100, so it ends at 100 plus its
        // width.
        var end = 100 + label.Measure().X;

        // Five units before the end is within the link, 110 is still in "Read", and y = 90 is 40
        // units away from the line.
        Assert.Equal("https://rimvale.example/rules", label.LinkAt(new(end - 5, 50)));
        Assert.Null(label.LinkAt(new(110, 50)));
        Assert.Null(label.LinkAt(new(end - 5, 90)));
    }
}
