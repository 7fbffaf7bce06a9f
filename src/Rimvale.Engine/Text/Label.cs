using System.Numerics;
using System.Runtime.CompilerServices;

namespace Rimvale.Engine;

/// <summary>
/// A text. It fills the <see cref="Area"/> of its object, or a box around it; without either, its lines begin, end or are
/// centred there. The label's <see cref="Visual.Color"/> colours the letters, and its alpha fades the outline too.
/// </summary>
public sealed class Label : Visual
{
    readonly TextLayout _layout = new();
    readonly LabelQuads _quads = new();
    char[] _characters = [];
    int _length;
    string? _string = "";
    bool _isChanged;
    bool _isOnObject;
    Looks _looks;
    TextFit _fit;
    float _density;
    float _seenDensity;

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

    /// <summary>The room that the text takes, outlines aside.</summary>
    public Vector2 Measure()
    {
        Arrange();
        return _layout.Size;
    }

    /// <summary>The address of the link at a point of the world, if there is one.</summary>
    public string? LinkAt(Vector2 worldPoint)
    {
        Arrange();
        return _layout.LinkAt(Object.ToLocal(worldPoint));
    }

    protected override void OnCreated() => _isOnObject = true;

    protected internal override void Paint(Painter painter)
    {
        if (Host.Art.Glyphs is not { } glyphs) return;
        Arrange();
        var place = Object.WorldMatrix;
        var scale = new Vector2(place.M21, place.M22).Length();
        _quads.Refresh(_layout, Style, glyphs, DensityFor(painter.PixelsPerUnit * scale, painter.PixelsPerUnit));

        var faded = Color.White with { A = Color.A };
        foreach (ref readonly var quad in _quads.All)
            painter.Quad(quad.Region, quad.Min, quad.Max, place, quad.Color * (quad.IsTinted ? Color : faded));
        if (_layout.HasPictures) PaintPictures(painter, place, scale, faded);
    }

    void PaintPictures(Painter painter, in Matrix3x2 place, float scale, Color color)
    {
        foreach (ref readonly var glyph in _layout.Glyphs)
        {
            if (glyph.Face is not null || _layout.Runs[glyph.Run].Picture is not (>= 0 and var number) || number >= Pictures.Count) continue;
            var picture = Pictures[number];
            var height = TextLayout.PictureHeight * glyph.Size;
            var middle = glyph.Position + new Vector2(glyph.Advance, TextLayout.CapitalHeight * glyph.Size) / 2;
            var corner = new Vector2(glyph.Advance, height) / 2;
            var region = picture.RegionFor(painter.PixelsPerUnit * scale * height / picture.Size.Y);
            painter.Quad(region, middle - corner, middle + corner, place, color);
        }
    }

    /// <summary>
    /// How many real pixels a unit of the text gets: as many as it is seen in, once it rests. While it grows or shrinks it keeps
    /// its letters as long as they don't look coarse, and one that just appears is likely on its way to its full size.
    /// </summary>
    float DensityFor(float seen, float unscaled)
    {
        var isResting = seen == _seenDensity;
        _seenDensity = seen;
        if (isResting) _density = seen;
        else if (_density == 0) _density = Math.Max(seen, unscaled);
        else if (_density < seen * 0.8f) _density = seen * 1.25f;
        return _density;
    }

    /// <summary>Brings the letters up to date with everything that they depend on. While nothing changes, that is a few comparisons.</summary>
    void Arrange()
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

        var area = _isOnObject ? Object.Find<Area>() : null;
        var fit = new TextFit(area?.Center ?? default, area?.Size ?? Box, Align, VerticalAlign, Wraps, SmallestSize, Shortens);
        if (!isNew && fit == _fit) return;
        _fit = fit;
        _layout.Arrange(fit);
        _quads.Forget();
    }

    /// <summary>What decides which letters there are.</summary>
    readonly record struct Looks(TextStyle Style, bool IsRich, IReadOnlyList<Picture> Pictures, int Faces);
}
