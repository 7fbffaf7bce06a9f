using System.Runtime.InteropServices;

namespace Rimvale.Engine;

/// <summary>The image of a glyph in a label, in points.</summary>
/// <param name="Region">Where it is on the texture pages.</param>
/// <param name="Min">Its lower left corner.</param>
/// <param name="Max">Its upper right corner.</param>
/// <param name="Color">Its own colour.</param>
/// <param name="Part">What the label's colour does to it.</param>
readonly record struct LabelQuad(Region Region, Vector2 Min, Vector2 Max, Color Color, TextPart Part);

enum TextPart : byte
{
    /// <summary>A letter takes the label's colour.</summary>
    Letter,

    /// <summary>A letter with a colour of its own, by a tag or by nature, fades with the label.</summary>
    ColoredLetter,

    Outline,
}

/// <summary>What a label hands to the painter each frame, made anew only when the text or its size in real pixels changes.</summary>
sealed class LabelQuads
{
    /// <summary>Letters up to so many pixels stand at quarters of a pixel, or their distances would look uneven.</summary>
    const float SmallText = 32;

    List<LabelQuad> _quads = [];
    List<LabelQuad> _next = [];
    bool _isComplete;
    int _seenRound;
    float _density;
    int _round = -1;

    public ReadOnlySpan<LabelQuad> All => CollectionsMarshal.AsSpan(_quads);

    /// <summary>To be called when the letters changed or moved.</summary>
    public void Forget() => _round = -1;

    /// <param name="layout">Where the letters are.</param>
    /// <param name="style">How they look.</param>
    /// <param name="images">Where their images come from.</param>
    /// <param name="density">How many real pixels a point covers.</param>
    public void Refresh(TextLayout layout, in TextStyle style, GlyphImages images, float density)
    {
        if (_round == images.Round && _density == density) return;
        _round = images.Round;
        _density = density;
        _isComplete = true;
        _next.Clear();
        // Outlines lie behind all letters, or they would cut into their neighbours.
        if (style.OutlineWidth > 0)
            foreach (ref readonly var glyph in layout.Glyphs)
                // It would fill the box of a missing sign.
                if (glyph is { Face.IsColored: false, Glyph: not Face.Missing })
                {
                    // Letters that shrink to fit their box take the outline along.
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
        // A text appears as a whole. Until then what it said before stays, as long as its letters do.
        if (_seenRound != images.Round) _quads.Clear();
        Forget();
    }

    void Add(in PlacedGlyph glyph, in TextStyle style, GlyphImages images, float outline, float drop, Color color, TextPart part)
    {
        // The sign for a missing letter isn't shown before it is certain.
        if (glyph.Glyph == Face.Missing && Faces.IsSearching) return;
        var size = glyph.Size * _density;
        var position = glyph.Position * _density;
        // Leaning letters turn around the middle of the capitals, so that they stay centred.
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
