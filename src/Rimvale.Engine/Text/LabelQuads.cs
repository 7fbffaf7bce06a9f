using System.Runtime.InteropServices;

namespace Rimvale.Engine;

/// <summary>The image of a glyph in a label, in points.</summary>
/// <param name="Region">Where the image is on the texture pages.</param>
/// <param name="Min">The lower left corner in the label.</param>
/// <param name="Max">The upper right corner in the label.</param>
/// <param name="Color">The colour of the glyph, without that of the label.</param>
/// <param name="Part">Decides how the label's colour changes the glyph.</param>
readonly record struct LabelQuad(Region Region, Vector2 Min, Vector2 Max, Color Color, TextPart Part);

enum TextPart : byte
{
    /// <summary>A letter that takes the label's colour.</summary>
    Letter,

    /// <summary>A letter that has its own colour, from a tag or because it is an emoji. It only fades with the label.</summary>
    ColoredLetter,

    Outline,
}

/// <summary>
/// The images that a label draws in each frame. They are only updated when the text, its size in real pixels or the images' places on the
/// texture pages change.
/// </summary>
sealed class LabelQuads
{
    /// <summary>
    /// Letters smaller than this, in pixels, are placed at quarters of a pixel. At whole pixels, the gaps between them would look uneven.
    /// </summary>
    const float SmallText = 32;

    List<LabelQuad> _quads = [];
    List<LabelQuad> _next = [];
    bool _isComplete;
    int _seenRound;
    float _density;
    int _round = -1;

    public ReadOnlySpan<LabelQuad> All => CollectionsMarshal.AsSpan(_quads);

    /// <summary>Makes <see cref="Refresh"/> update the images, because the letters have changed or moved.</summary>
    public void Forget() => _round = -1;

    /// <param name="layout">Where the letters are.</param>
    /// <param name="style">The look of the letters.</param>
    /// <param name="images">The source of the glyph images.</param>
    /// <param name="density">How many real pixels a point covers.</param>
    public void Refresh(TextLayout layout, in TextStyle style, GlyphImages images, float density)
    {
        if (_round == images.Round && _density == density) return;
        _round = images.Round;
        _density = density;
        _isComplete = true;
        _next.Clear();
        // Draw the outlines behind all letters. Otherwise they would cover parts of the neighbouring letters.
        if (style.OutlineWidth > 0)
            foreach (ref readonly var glyph in layout.Glyphs)
                // An outline would fill the box that stands for a missing character.
                if (glyph is { Face.IsColored: false, Glyph: not Face.Missing })
                {
                    // If the letters shrink to fit their box, the outline shrinks with them.
                    var scale = glyph.Size / layout.Runs[glyph.Run].Size * density;
                    Add(glyph, style, images, style.OutlineWidth * scale, style.ShadowDrop * scale, style.Outline, TextPart.Outline);
                }
        foreach (ref readonly var glyph in layout.Glyphs)
        {
            if (glyph.Face is null) continue;
            var color = glyph.Face.IsColored ? Color.White : layout.Runs[glyph.Run].Color;
            Add(glyph, style, images, outline: 0, drop: 0, color ?? style.Fill, color is null ? TextPart.Letter : TextPart.ColoredLetter);
        }
        if (_isComplete)
        {
            (_quads, _next) = (_next, _quads);
            _seenRound = images.Round;
            return;
        }
        // A new text only appears when all of its images are ready. Until then the old one stays, unless its images may have been removed.
        if (_seenRound != images.Round) _quads.Clear();
        Forget();
    }

    void Add(in PlacedGlyph glyph, in TextStyle style, GlyphImages images, float outline, float drop, Color color, TextPart part)
    {
        // Don't show a character as missing while a font for it may still be found.
        if (glyph.Glyph == Face.Missing && Faces.IsSearching) return;
        var size = glyph.Size * _density;
        var position = glyph.Position * _density;
        // Slanted letters lean around half the height of the capitals, so that the text stays centred.
        position.X -= TextLayout.CapitalHeight / 2 * size * MathF.Tan(float.DegreesToRadians(style.Slant));
        position.X = size < SmallText ? MathF.Round(position.X * GlyphImages.Steps) / GlyphImages.Steps : MathF.Round(position.X);
        var pixel = new Vector2(MathF.Floor(position.X), MathF.Round(position.Y));

        var image = images.Get(
            new GlyphLook(
                glyph.Face!.Number, glyph.Glyph, (short)style.Slant, Steps(size), Steps(position.X - pixel.X), Steps(outline), Steps(drop)),
            glyph.Face);
        _isComplete &= !image.IsComing;
        if (image.Region.IsDrawable)
            _next.Add(new(image.Region, (pixel + image.Min) / _density, (pixel + image.Max) / _density, color, part));

        static int Steps(float pixels) => (int)MathF.Round(pixels * GlyphImages.Steps);
    }
}
