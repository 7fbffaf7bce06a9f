using System.Runtime.CompilerServices;

namespace Rimvale.Engine;

/// <summary>
/// A text on the screen. It is arranged in the <see cref="Area"/> of its object or, without one, in a <see cref="Box"/> around the object.
/// Without either, its lines begin or end at the object, or are centred there. Styles are in points, like pictures, and boxes in the units
/// of the object. The label's <see cref="Visual.Color"/> colours the letters, and its alpha fades the outline too.
/// </summary>
public sealed class Label : Visual
{
    /// <summary>
    /// The maximum size at which letters are drawn, in real pixels. If a text appears larger than that, it looks a little blurred.
    /// </summary>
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
    /// Whether tags such as <c>&lt;b></c> and <c>&lt;color=red></c> have an effect. Don't put text that players typed into such a label
    /// without <see cref="Escape"/>.
    /// </summary>
    public bool IsRich { get; set; }

    /// <summary>The pictures that tags such as <c>&lt;sprite=0></c> show, by their index.</summary>
    public IReadOnlyList<Picture> Pictures { get; set; } = [];

    /// <summary>
    /// The size of the space for the text, which is centred on the object. A width or height of 0 is unlimited. Not used if the object has
    /// an <see cref="Area"/>.
    /// </summary>
    public Vector2 Box { get; set; }

    /// <summary>The horizontal alignment of the lines.</summary>
    public Align Align { get; set; } = Align.Center;

    /// <summary>The vertical alignment of the text.</summary>
    public Align VerticalAlign { get; set; } = Align.Center;

    /// <summary>Whether lines are wrapped at the width of the box.</summary>
    public bool Wraps { get; set; }

    /// <summary>The minimum font size to which the letters may shrink to fit the box, or 0 to keep their size.</summary>
    public float SmallestSize { get; set; }

    /// <summary>The maximum font size, whatever the style says, or 0 for no maximum.</summary>
    public float LargestSize { get; set; }

    /// <summary>Whether a text that doesn't fit its box is cut off and ends with three dots.</summary>
    public bool Shortens { get; set; }

    /// <summary>Escapes a text, so that a label with <see cref="IsRich"/> shows it as it is, even if it contains tags.</summary>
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

    /// <summary>
    /// Sets the text from an interpolated string, as in <c>label.SetText($"{coins:N0}")</c>, without allocating a string.
    /// </summary>
    public void SetText(ref DefaultInterpolatedStringHandler text)
    {
        SetText(text.Text);
        text.Clear();
    }

    /// <summary>Returns the size of the text in units of the object, without outlines.</summary>
    public Vector2 Measure()
    {
        var unitsPerPoint = FindUnitsPerPoint();
        Arrange(unitsPerPoint);
        return _layout.Size * unitsPerPoint;
    }

    /// <summary>Returns the font size at which the text fits its box, even if <see cref="LargestSize"/> is smaller.</summary>
    public float FindFittingSize()
    {
        Arrange(FindUnitsPerPoint());
        return _layout.FittingSize;
    }

    /// <summary>Finds the positions of a caret in this text. It must be a single line of the interface in its full size.</summary>
    /// <param name="typed">The text without the dots that hide a password.</param>
    internal CaretLine FindCarets(string typed)
    {
        Arrange(FindUnitsPerPoint());
        return _layout.FindCarets(typed);
    }

    /// <summary>Returns the address of the link at a point of the world, or null.</summary>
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
        // From here on, positions are in points.
        var place = Matrix3x2.CreateScale(painter.UnitsPerPoint) * Object.WorldMatrix;
        var natural = painter.PixelsPerUnit * painter.UnitsPerPoint;
        var seen = painter.PixelsPerUnit * new Vector2(place.M21, place.M22).Length();
        var isResting = painter.IsRehearsal || seen == _seenDensity && place == _seenPlace;
        (_seenDensity, _seenPlace) = (seen, place);
        _density = Math.Min(ChooseDensity(seen, natural, isResting), LargestLetter / Style.Size);
        _quads.Refresh(_layout, Style, glyphs, _density);
        if (isResting) place = painter.Snap(place);

        var faded = Color.White with { A = Color.A };
        // Outlines overlap each other and lie below the letters. Make them fade sooner, or they would show through the fading letters.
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
    /// Returns the screen pixels per point at which the glyphs are drawn: exact once the size is stable. While the size is animated, the
    /// old glyphs are reused until they would look blurred. A text that has just appeared is probably growing to its natural size, so it is
    /// drawn at least that large.
    /// </summary>
    float ChooseDensity(float seen, float natural, bool isResting) =>
        isResting ? seen
        : _density == 0 ? Math.Max(seen, natural)
        : _density < seen * 0.8f ? seen * 1.25f
        : _density;

    /// <summary>Updates the letters if anything that they depend on has changed. Otherwise this takes only a few comparisons.</summary>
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

    /// <summary>Returns the size of a point in units of the object, which differs between the world and the interface.</summary>
    float FindUnitsPerPoint() => IsOnObject && Object.FindAbove<Canvas>() is null ? Host.Options.UnitsPerPoint : 1;

    /// <summary>Everything besides the text that decides which glyphs the label has.</summary>
    readonly record struct Looks(TextStyle Style, bool IsRich, IReadOnlyList<Picture> Pictures, int Faces);
}
