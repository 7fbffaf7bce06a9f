using System.Runtime.CompilerServices;

namespace Rimvale.Engine;

/// <summary>
/// A text. It fills the <see cref="Area"/> of its object, or a box around it; without either, its lines begin, end or are
/// centred there. Styles count in points, like pictures, and boxes in the units of the object. The label's <see cref="Visual.Color"/> colours the letters, and its alpha fades the outline too.
/// </summary>
public sealed class Label : Visual
{
    /// <summary>In real pixels. A text that flies past closer than that is a little soft.</summary>
    const float LargestLetter = 500;

    readonly TextLayout _layout = new();
    readonly LabelQuads _quads = new();
    char[] _characters = [];
    int _length;
    string? _string = "";
    bool _isChanged;
    Looks _looks;
    TextFit _fit;
    float _density;
    float _seenDensity;
    Matrix3x2 _seenPlace;

    public string Text
    {
        get => _string ??= new string(_characters, 0, _length);
        set => SetText(value);
    }

    public TextStyle Style { get; set; } = TextStyle.Plain;

    public float Size
    {
        get => Style.Size;
        set => Style = Style with { Size = value };
    }

    public FontWeight Weight
    {
        get => Style.Weight;
        set => Style = Style with { Weight = value };
    }

    /// <summary>
    /// Whether tags like <c>&lt;b></c> and <c>&lt;color=red></c> act. What players typed stays out of such a text, or goes
    /// through <see cref="Escape"/>.
    /// </summary>
    public bool IsRich { get; set; }

    /// <summary>The pictures that <c>&lt;sprite=0></c> and its like stand for.</summary>
    public IReadOnlyList<Picture> Pictures { get; set; } = [];

    /// <summary>The room for the text, with the object in its middle. A side of 0 has no end.</summary>
    public Vector2 Box { get; set; }

    /// <summary>Where lines lie in the box from left to right.</summary>
    public Align Align { get; set; } = Align.Center;

    /// <summary>Where the text lies in the box from top to bottom.</summary>
    public Align VerticalAlign { get; set; } = Align.Center;

    /// <summary>Whether lines end where the box does.</summary>
    public bool Wraps { get; set; }

    /// <summary>How small the letters may become so that the text fits its box; 0 when they keep their size.</summary>
    public float SmallestSize { get; set; }

    /// <summary>How large the letters may be, whatever the style says; 0 when there is no end.</summary>
    public float LargestSize { get; set; }

    /// <summary>Whether a text that doesn't fit its box ends with three dots.</summary>
    public bool Shortens { get; set; }

    /// <summary>Makes a text stand in a rich one as it is, whatever it holds.</summary>
    public static string Escape(string text) => text.Replace("<", "<<", StringComparison.Ordinal);

    /// <summary>Sets the text from characters, which are copied.</summary>
    public void SetText(ReadOnlySpan<char> text)
    {
        if (text.SequenceEqual(_characters.AsSpan(0, _length))) return;
        if (_characters.Length < text.Length) _characters = new char[Math.Max(text.Length, 16)];
        text.CopyTo(_characters);
        _length = text.Length;
        _string = null;
        _isChanged = true;
    }

    /// <summary>Writes a text with values in it, as in <c>label.SetText($"{coins:N0}")</c>, without making a string.</summary>
    public void SetText(ref DefaultInterpolatedStringHandler text)
    {
        SetText(text.Text);
        text.Clear();
    }

    /// <summary>The room that the text takes in units of the object, outlines aside.</summary>
    public Vector2 Measure()
    {
        var unitsPerPoint = FindUnitsPerPoint();
        Arrange(unitsPerPoint);
        return _layout.Size * unitsPerPoint;
    }

    /// <summary>The size of letters with which the text fits its box, even if they may not be as large.</summary>
    public float FindFittingSize()
    {
        Arrange(FindUnitsPerPoint());
        return _layout.FittingSize;
    }

    /// <summary>The address of the link at a point of the world, if there is one.</summary>
    public string? LinkAt(Vector2 worldPoint)
    {
        var unitsPerPoint = FindUnitsPerPoint();
        Arrange(unitsPerPoint);
        return _layout.LinkAt(Object.ToLocal(worldPoint) / unitsPerPoint);
    }

    protected internal override void Paint(Painter painter)
    {
        if (Host.Art.Glyphs is not { } glyphs) return;
        Arrange(painter.UnitsPerPoint);
        // From here on in points.
        var place = Matrix3x2.CreateScale(painter.UnitsPerPoint) * Object.WorldMatrix;
        var natural = painter.PixelsPerUnit * painter.UnitsPerPoint;
        var seen = painter.PixelsPerUnit * new Vector2(place.M21, place.M22).Length();
        var isResting = painter.IsRehearsal || seen == _seenDensity && place == _seenPlace;
        (_seenDensity, _seenPlace) = (seen, place);
        _density = Math.Min(ChooseDensity(seen, natural, isResting), LargestLetter / Style.Size);
        _quads.Refresh(_layout, Style, glyphs, _density);
        if (isResting) place = painter.Snap(place);

        var faded = Color.White with { A = Color.A };
        // Outlines overlap each other and lie below the letters, so they have to fade ahead of these not to be seen through them.
        var outline = faded with { A = (faded * faded * painter.Tint).A };
        foreach (ref readonly var quad in _quads.All)
            painter.Quad(quad.Region, quad.Min, quad.Max, place, quad.Color * quad.Part switch
            {
                TextPart.Letter => Color,
                TextPart.Outline => outline,
                _ => faded,
            });
        if (_layout.HasPictures) PaintPictures(painter, place, seen, faded);
    }

    void PaintPictures(Painter painter, in Matrix3x2 place, float density, Color color)
    {
        foreach (ref readonly var glyph in _layout.Glyphs)
        {
            if (glyph.Face is not null || _layout.Runs[glyph.Run].Picture is not (>= 0 and var number) || number >= Pictures.Count)
                continue;
            var picture = Pictures[number];
            var height = TextLayout.PictureHeight * glyph.Size;
            var middle = glyph.Position + new Vector2(glyph.Advance, TextLayout.CapitalHeight * glyph.Size) / 2;
            var corner = new Vector2(glyph.Advance, height) / 2;
            painter.Quad(picture.RegionFor(density * height / picture.Size.Y), middle - corner, middle + corner, place, color);
        }
    }

    /// <summary>
    /// How many real pixels a point of the text gets: as many as it is seen in, once it rests. While it grows or shrinks it keeps
    /// its letters as long as they don't look coarse, and one that just appears is likely on its way to its natural size.
    /// </summary>
    float ChooseDensity(float seen, float natural, bool isResting) =>
        isResting ? seen
        : _density == 0 ? Math.Max(seen, natural)
        : _density < seen * 0.8f ? seen * 1.25f
        : _density;

    /// <summary>Brings the letters up to date with everything that they depend on. While nothing changes, that is a few comparisons.</summary>
    void Arrange(float unitsPerPoint)
    {
        var looks = new Looks(Style, IsRich, Pictures, Faces.Version);
        var isNew = _isChanged || looks != _looks;
        if (isNew)
        {
            Span<float> widths = stackalloc float[Pictures.Count];
            for (var i = 0; i < widths.Length; i++) widths[i] = Pictures[i].Size.X / Pictures[i].Size.Y;
            _layout.Shape(_characters.AsSpan(0, _length), Style, IsRich, widths);
            _isChanged = false;
            _looks = looks;
        }

        var area = IsOnObject ? Object.Find<Area>() : null;
        var fit = new TextFit(
            (area?.Center ?? default) / unitsPerPoint, (area?.Size ?? Box) / unitsPerPoint, Align, VerticalAlign, Wraps,
            SmallestSize, LargestSize, Shortens);
        if (!isNew && fit == _fit) return;
        _fit = fit;
        _layout.Arrange(fit);
        _quads.Forget();
    }

    /// <summary>How large a point is here, which the world and the interface see differently.</summary>
    float FindUnitsPerPoint() => IsOnObject && Object.FindAbove<Canvas>() is null ? Host.Options.UnitsPerPoint : 1;

    /// <summary>What decides which letters there are.</summary>
    readonly record struct Looks(TextStyle Style, bool IsRich, IReadOnlyList<Picture> Pictures, int Faces);
}
