/*
 * Checks when the images of glyphs are made, kept and removed. Layout arranges a text, LabelQuads
 * turns it into quads with images from GlyphImages, and these are stored in Pages, which only
 * counts them and their area. Images may be ready later than they are asked for, so the tests call
 * BeginFrame and Refresh repeatedly.
 */
using SkiaSharp;

namespace Rimvale.Engine.Tests;

public sealed class GlyphImagesTests
{
    [Fact]
    public void Unused_glyph_images_are_removed_and_visible_ones_stay()
    {
        var pages = new Pages();
        var images = new GlyphImages(pages, Task.Factory);
        var kept = new LabelQuads();
        for (var frame = 0; frame < 400; frame++)
        {
            images.BeginFrame(TimeSpan.FromSeconds(1));
            // The label is refreshed in every frame, which marks its images as still in use.
            kept.Refresh(Layout("Stays"), TextStyle.Plain, images, 1);
            // The last argument grows from 2 to 5.99, so each frame asks for images that no
            // earlier one could supply.
            new LabelQuads().Refresh(Layout("Passes"), TextStyle.Plain, images, 2 + frame / 100f);

            Assert.All(kept.All.ToArray(), quad => Assert.Contains(quad.Region.Page, pages.Live));
        }

        Assert.InRange(pages.Live.Values.Sum(), 1, 8_000_000);
        // More pages were added than are left, so some were really removed.
        Assert.True(pages.Added > pages.Live.Count);
    }

    [Fact]
    public void A_long_new_text_replaces_the_old_one_only_when_all_its_glyphs_are_ready()
    {
        var images = new GlyphImages(new Pages(), Task.Factory);
        var text = new LabelQuads();
        text.Refresh(Layout("Before"), TextStyle.Plain, images, 1);
        const string letters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyzÀÁÂÃÄÅÆÇÈÉÊËÌÍÎÏÐÑÒÓÔÕÖ";
        do
        {
            text.Forget();
            text.Refresh(Layout(letters), TextStyle.Plain, images, 1);
            // While images are awaited, the 6 quads of the old text stay. After that there are 75,
            // one for each letter. A count in between would mean that a half-finished text is
            // visible.
            Assert.Equal(images.Awaited > 0 ? "Before".Length : letters.Length, text.All.Length);
            images.BeginFrame(TimeSpan.FromSeconds(1));
        }
        while (text.All.Length < letters.Length);
    }

    [Fact]
    public void A_character_that_no_font_has_is_shown_as_one_small_box_without_an_outline()
    {
        const string unknown = "\uF123";
        var text = new LabelQuads();
        var images = new GlyphImages(new Pages(), Task.Factory);
        // The first layout sets off the search for a font with this character. Only a layout made
        // after the search has ended shows the final result.
        _ = Layout(unknown);
        Assert.True(SpinWait.SpinUntil(static () => !Faces.IsSearching, TimeSpan.FromSeconds(30)));

        text.Refresh(Layout(unknown), TextStyle.Plain with { OutlineWidth = 6 }, images, 1);

        // An outline would add a quad of another part, so a single one of the part Letter proves
        // that there is none, despite the OutlineWidth of 6.
        var box = Assert.Single(text.All.ToArray());
        Assert.Equal(TextPart.Letter, box.Part);
        Assert.InRange(box.Max.Y - box.Min.Y, 1, TextStyle.Plain.Size * 0.7f);
    }

    static TextLayout Layout(string text)
    {
        var layout = new TextLayout();
        layout.Shape(text, TextStyle.Plain, isRich: false, []);
        layout.Arrange(default);
        return layout;
    }

    sealed class Pages : ITexturePages
    {
        /// <summary>
        /// Maps the number of a page to its area in pixels.
        /// </summary>
        public Dictionary<int, int> Live { get; } = [];

        public int Added { get; private set; }

        public Region Add(SKBitmap picture)
        {
            Live.Add(Added, picture.Width * picture.Height);
            // Added serves as the number of the new page and is raised afterwards, so a number
            // isn't used twice, even after a removal.
            return new(Added++, 0, 0, 1, 1);
        }

        /// <summary>
        /// Fails the test if a page is removed twice or was never added.
        /// </summary>
        public void Remove(Region region) => Assert.True(Live.Remove(region.Page));
    }
}
