using System.Collections.Concurrent;
using System.Runtime.InteropServices;
using System.Text;
using HarfBuzzSharp;
using SkiaSharp;

namespace Rimvale.Engine;

/// <summary>A font that HarfBuzz shapes and Skia draws.</summary>
sealed class Face
{
    static int _lastNumber;

    // HarfBuzz reads the font from Skia's memory, so this stream must live as long as the face.
    readonly SKStreamAsset _file;

    public Face(SKTypeface typeface, bool isStandIn = false)
    {
        Typeface = typeface;
        IsTooThin = isStandIn && typeface.FontWeight < (int)SKFontStyleWeight.SemiBold;
        _file = typeface.OpenStream(out var index);
        var address = _file.GetMemoryBase();
        if (address == 0)
        {
            address = Marshal.AllocHGlobal(_file.Length);
            _file.Read(address, _file.Length);
        }
        using var blob = new Blob(address, _file.Length, MemoryMode.ReadOnly);
        using var face = new HarfBuzzSharp.Face(blob, index);
        Shaper = new Font(face);
        Shaper.SetScale(UnitsPerEm, UnitsPerEm);
        IsColored = typeface.GetTableTags().Any(static tag => tag is Cbdt or Colr or Sbix or Svg);
    }

    const uint Cbdt = 0x43424454, Colr = 0x434F4C52, Sbix = 0x73626978, Svg = 0x53564720;

    /// <summary>
    /// The font size that HarfBuzz uses for all texts. Its results are scaled afterwards, so a text that shrinks to fit its box needn't be
    /// shaped again.
    /// </summary>
    public const int UnitsPerEm = 4096;

    /// <summary>
    /// The glyph for characters that a font lacks. Fonts have their own images for it, but these look bad in a name, so
    /// <see cref="MissingSign"/> is drawn instead.
    /// </summary>
    public const ushort Missing = 0;

    public int Number { get; } = Interlocked.Increment(ref _lastNumber);

    public SKTypeface Typeface { get; }

    public Font Shaper { get; }

    /// <summary>Whether the glyphs have their own colours, as emoji do.</summary>
    public bool IsColored { get; }

    /// <summary>Whether the font must be made bolder to match the game's own font beside it.</summary>
    public bool IsTooThin { get; }

    public bool Has(Rune character) => Shaper.TryGetNominalGlyph(character.Value, out _);
}

/// <summary>The image of a character that no font has: a small box of thin lines. Lengths are multiples of the font size.</summary>
static class MissingSign
{
    public const float Advance = 0.5f;

    const float Line = 0.05f;
    static readonly SKRect Box = new(0.06f, -0.6f, 0.44f, -0.12f);

    public static SKPath Draw(float size)
    {
        using var path = new SKPathBuilder { FillType = SKPathFillType.EvenOdd };
        Add(Box, 0.07f);
        Add(SKRect.Inflate(Box, -Line, -Line), 0.03f);
        return path.Detach();

        void Add(SKRect box, float corner) =>
            path.AddRoundRect(new(box.Left * size, box.Top * size, box.Right * size, box.Bottom * size), corner * size, corner * size);
    }
}

/// <summary>The game's font, Inter, and the system's fonts for the characters that Inter lacks.</summary>
static class Faces
{
    static readonly Lazy<Face>[] Inter = [Load("Inter-Regular"), Load("Inter-SemiBold"), Load("Inter-Bold")];
    static readonly ConcurrentDictionary<Sign, Face?> StandIns = [];
    static readonly Lazy<string[]> SystemFonts = new(ListSystemFonts);

    // The system's fonts in which characters have been found so far. Only the search uses this list.
    static readonly List<Face> Found = [];

    // The characters for which the search should find a font. Lock this list to use it.
    static readonly List<Sign> Wanted = [];

    static volatile bool _isSearching;
    static int _version;

    /// <summary>A character, and whether it should be shown as an emoji.</summary>
    readonly record struct Sign(Rune Character, bool IsEmoji);

    /// <summary>Incremented when characters may have got another font. Texts must then be laid out again.</summary>
    public static int Version => Volatile.Read(ref _version);

    /// <summary>Whether fonts are being searched, so that characters may still get a better one.</summary>
    public static bool IsSearching => _isSearching;

    public static Face Of(FontWeight weight) => Inter[(int)weight].Value;

    /// <summary>
    /// Returns the font for a character. Opening the system's fonts takes some time. So a character that Inter lacks first gets Inter's
    /// glyph for missing characters, and the text is laid out again a moment later.
    /// </summary>
    /// <param name="character">The character.</param>
    /// <param name="weight">The weight, if the font is Inter.</param>
    /// <param name="isEmoji">Whether the text asks for the coloured form of a character that text fonts have too.</param>
    public static Face For(Rune character, FontWeight weight, bool isEmoji = false)
    {
        var inter = Of(weight);
        if (!isEmoji && inter.Has(character)) return inter;
        var sign = new Sign(character, isEmoji || character.Value is >= 0x1F000 and < 0x20000);
        if (StandIns.TryGetValue(sign, out var standIn)) return standIn ?? inter;
        // Use Inter until a font is found, or forever if no font has the character.
        if (StandIns.TryAdd(sign, null)) Want(sign);
        return inter;
    }

    static void Want(Sign sign)
    {
        lock (Wanted)
        {
            Wanted.Add(sign);
            if (_isSearching) return;
            _isSearching = true;
        }
        Task.Run(Search);
    }

    /// <summary>
    /// Searches the system's fonts for all characters in <see cref="Wanted"/>. Repeats this for the characters that were added meanwhile,
    /// until there are none left.
    /// </summary>
    static void Search()
    {
        while (true)
        {
            List<Sign> signs;
            lock (Wanted)
            {
                signs = [.. Wanted];
                Wanted.Clear();
                _isSearching = signs.Count > 0;
            }
            Interlocked.Increment(ref _version);
            if (signs.Count == 0) return;
            try
            {
                Find(signs);
            }
            catch (Exception error)
            {
                Log.Error($"The system's fonts can't be searched: {error}");
            }
        }
    }

    static void Find(List<Sign> signs)
    {
        foreach (var face in Found) Use(face, signs);
        // On Windows and macOS, Skia can find a font for a character. Its build for Linux can't.
        var bold = new SKFontStyle(SKFontStyleWeight.Bold, SKFontStyleWidth.Normal, SKFontStyleSlant.Upright);
        foreach (var sign in signs.ToArray())
            if (signs.Contains(sign) && SKFontManager.Default.MatchCharacter(null, bold, null, sign.Character.Value) is { } typeface)
                Try(typeface, signs);
        foreach (var path in SystemFonts.Value)
        {
            if (signs.Count == 0) return;
            if (SKTypeface.FromFile(path) is { } typeface) Try(typeface, signs);
        }
    }

    /// <summary>Uses a font for those of the characters that it has. A font that has none of them is disposed.</summary>
    static void Try(SKTypeface typeface, List<Sign> signs)
    {
        if (!signs.Exists(sign => typeface.Has(sign.Character)))
        {
            typeface.Dispose();
            return;
        }
        var face = new Face(typeface, isStandIn: true);
        Found.Add(face);
        Use(face, signs, isLastChance: true);
    }

    static void Use(Face face, List<Sign> signs, bool isLastChance = false) => signs.RemoveAll(sign =>
    {
        // Text fonts may have an emoji too, but in black and white.
        if (face.IsColored != sign.IsEmoji && !isLastChance || !face.Has(sign.Character)) return false;
        StandIns[sign] = face;
        return true;
    });

    static bool Has(this SKTypeface typeface, Rune character)
    {
        using var font = new SKFont(typeface);
        return font.ContainsGlyph(character.Value);
    }

    static string[] ListSystemFonts()
    {
        var home = Environment.GetFolderPath(Environment.SpecialFolder.UserProfile);
        string[] folders =
        [
            "/usr/share/fonts", "/usr/local/share/fonts", Path.Combine(home, ".fonts"), Path.Combine(home, ".local/share/fonts"),
            "/System/Library/Fonts", "/Library/Fonts", Path.Combine(home, "Library/Fonts"),
            Environment.GetFolderPath(Environment.SpecialFolder.Fonts),
        ];
        var everything = new EnumerationOptions { RecurseSubdirectories = true, IgnoreInaccessible = true };
        return [.. folders
            .Where(Directory.Exists)
            .SelectMany(folder => Directory.EnumerateFiles(folder, "*", everything))
            .Where(static path => Path.GetExtension(path).ToLowerInvariant() is ".ttf" or ".otf" or ".ttc")
            .OrderByDescending(Likeness)
            .ThenBy(static path => path, StringComparer.Ordinal)];

        // Returns how well a font matches a bold, upright sans serif, judged by its name. Emoji fonts rank highest.
        static int Likeness(string path)
        {
            var name = Path.GetFileNameWithoutExtension(path);
            return (Says("Emoji") ? 8 : 0) + (Says("Sans") ? 4 : 0) + (Says("Bold") ? 2 : 0)
                - (Says("Serif") ? 2 : 0) - (Says("Mono") ? 8 : 0) - (Says("Italic") || Says("Oblique") ? 16 : 0);

            bool Says(string word) => name.Contains(word, StringComparison.OrdinalIgnoreCase);
        }
    }

    static Lazy<Face> Load(string name) => new(() =>
    {
        var file = (UnmanagedMemoryStream)typeof(Faces).Assembly.GetManifestResourceStream(name + ".ttf")!;
        unsafe
        {
            // The assembly stays in memory, so the font can be read from there without a copy.
            return new Face(SKTypeface.FromData(SKData.Create((nint)file.PositionPointer, (int)file.Length)));
        }
    });
}
