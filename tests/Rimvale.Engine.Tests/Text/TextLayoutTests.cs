using System.Runtime.InteropServices;

namespace Rimvale.Engine.Tests;

public sealed class TextLayoutTests
{
    [Theory]
    [InlineData("a<b>b</b>c", "abc")]
    [InlineData("<color=red>a<size=40>b</color>c</size>", "abc")]
    [InlineData("<color=#f0ff00>2h 3m", "2h 3m")]
    [InlineData("120 <sprite=1>", "120 \uFFFC")]
    [InlineData("1 < 2 > 0 <3", "1 < 2 > 0 <3")]
    [InlineData("<color=nocolour>a <size=big> <unknown>", "<color=nocolour>a <size=big> <unknown>")]
    [InlineData("</color>a</b>", "a")]
    [InlineData("<b><<color=red>><<</b>!", "<color=red>><!")]
    public void Tags_are_removed_from_rich_text_and_other_text_stays(string text, string plain)
    {
        var characters = new List<char>();
        RichText.Read(text, new TextRun(0, FontWeight.SemiBold, 28), characters, []);

        Assert.Equal(plain, new string(CollectionsMarshal.AsSpan(characters)));
    }

    [Fact]
    public void Overlapping_tags_only_close_what_they_opened()
    {
        var runs = new List<TextRun>();
        RichText.Read("<color=red>a<size=40>b</color>c</size>d", new TextRun(0, FontWeight.SemiBold, 28), [], runs);

        Assert.Equal([(0, false, 28f), (0, true, 28f), (1, true, 40f), (2, false, 40f), (3, false, 28f)],
            runs.Select(static run => (run.Start, run.Color is not null, run.Size)));
    }

    [Theory]
    [InlineData("abc", "abc")]
    [InlineData("אבג", "גבא")]
    [InlineData("אב 12 גד", "דג 12 בא")]
    [InlineData("go אב 12", "go 12 בא")]
    [InlineData("אב go up!", "!go up בא")]
    [InlineData("אב e\u0301 גד", "דג e\u0301 בא")]
    [InlineData("אב 12:30, 1,000.5 גד", "דג 1,000.5 ,12:30 בא")]
    [InlineData("אב 3-2 גד 3 - 2", "2 - 3 דג 3-2 בא")]
    [InlineData("אב $50 -20%!", "!20%- $50 בא")]
    [InlineData("go אב 50%", "go 50% בא")]
    [InlineData("اب 12:30 3-2 50%", "%50 2-3 12:30 با")]
    [InlineData("اب ١٢٫٥٪", "٪١٢٫٥ با")]
    public void Right_to_left_text_is_reordered_for_the_screen(string text, string seen)
    {
        var levels = new byte[text.Length];
        BidiText.Find(text, levels);
        var order = new int[text.Length];
        BidiText.SortForSight(levels, order);

        Assert.Equal(seen, new string([.. order.Select(at => text[at])]));
    }

    [Theory]
    [InlineData("אבגדהוזחטי", true)]
    [InlineData("12 אבגדהוזחטי", true)]
    [InlineData("go אבגדהוזחטי", false)]
    public void A_shortened_text_has_its_dots_where_reading_ends(string text, bool isOnLeft)
    {
        var layout = new TextLayout();
        layout.Shape(text, TextStyle.Plain, isRich: false, []);
        layout.Arrange(default(TextFit) with { Box = new(100, 0), Shortens = true });

        Faces.Of(TextStyle.Plain.Weight).Shaper.TryGetNominalGlyph('…', out var dots);
        Assert.Equal(dots, layout.Glyphs[isOnLeft ? 0 : ^1].Glyph);
    }

    [Theory]
    [InlineData("Yıldız", "YILDIZ")]
    [InlineData("ნიკა", "ნიკა")]
    [InlineData("Άννα", "ΆΝΝΑ")]
    public void Capitals_are_letters_that_players_know_and_fonts_have(string name, string capitals) =>
        Assert.Equal(capitals, string.Concat(name.Select(TextLayout.ToUpper)));

    [Fact]
    public void Letters_are_kerned_and_centred()
    {
        var layout = new TextLayout();
        layout.Shape("AVA", TextStyle.Plain, isRich: false, []);
        layout.Arrange(default(TextFit) with { Align = Align.Center, VerticalAlign = Align.Center });

        var glyphs = layout.Glyphs;
        Assert.Equal(-layout.Size.X / 2, glyphs[0].Position.X, 0.01f);
        // The middle of the capitals is the middle of the label.
        Assert.Equal(-TextLayout.CapitalHeight / 2 * 28, glyphs[0].Position.Y, 0.01f);
        var alone = new Label { Text = "A" }.Measure().X + new Label { Text = "V" }.Measure().X;
        Assert.True(glyphs[2].Position.X - glyphs[0].Position.X < alone - 1);
    }
}
