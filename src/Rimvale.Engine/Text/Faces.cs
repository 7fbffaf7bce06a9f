using System.Collections.Concurrent;
using System.Runtime.InteropServices;
using System.Text;
using HarfBuzzSharp;
using SkiaSharp;

namespace Rimvale.Engine;

/// <summary>One font, as HarfBuzz shapes it and Skia draws it.</summary>
sealed class Face
{
    static int _lastNumber;

    // HarfBuzz reads the font where Skia has it, so this has to live as long.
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

    /// <summary>Shaped advances are in these: no size is involved, so that a text is shaped once for all sizes.</summary>
    public const int UnitsPerEm = 4096;

    public int Number { get; } = Interlocked.Increment(ref _lastNumber);

    public SKTypeface Typeface { get; }

    public Font Shaper { get; }

    /// <summary>Whether its glyphs bring their own colours, as emoji do.</summary>
    public bool IsColored { get; }

    /// <summary>Whether it has to be thickened to stand beside our own letters.</summary>
    public bool IsTooThin { get; }

    public bool Has(Rune character) => Shaper.TryGetNominalGlyph(character.Value, out _);
}

/// <summary>Inter, and what stands in for the characters that it lacks.</summary>
static class Faces
{
    static readonly Lazy<Face>[] Inter = [Load("Inter-Regular"), Load("Inter-SemiBold"), Load("Inter-Bold")];
    static readonly ConcurrentDictionary<(Rune Character, bool IsEmoji), Face?> StandIns = [];
    static readonly Lock Searching = new();
    static readonly List<Face> Found = [];
    static readonly Lazy<string[]> SystemFonts = new(ListSystemFonts);
    static Task _search = Task.CompletedTask;
    static int _searches;
    static int _version;

    /// <summary>Counts up when a search is over: texts laid out before may look different now.</summary>
    public static int Version => Volatile.Read(ref _version);

    /// <summary>Whether a character may still get a better face than it has.</summary>
    public static bool IsSearching => Volatile.Read(ref _searches) > 0;

    public static Face Of(FontWeight weight) => Inter[(int)weight].Value;

    /// <summary>
    /// The face for a character. Opening the system's fonts takes its time, so a new script is first laid out with
    /// Inter's glyph for what is missing, and anew a moment later.
    /// </summary>
    /// <param name="character">The character.</param>
    /// <param name="weight">The weight, as far as it is Inter.</param>
    /// <param name="isEmoji">Whether the text asks for the coloured form of a sign that letters have too.</param>
    public static Face For(Rune character, FontWeight weight, bool isEmoji = false)
    {
        var inter = Of(weight);
        if (!isEmoji && inter.Has(character)) return inter;
        isEmoji |= character.Value is >= 0x1F000 and < 0x20000;
        if (StandIns.TryGetValue((character, isEmoji), out var standIn)) return standIn ?? inter;
        // Until it is found, or for good when nobody has it.
        if (StandIns.TryAdd((character, isEmoji), null)) StartSearch(character, isEmoji);
        return inter;
    }

    static void StartSearch(Rune character, bool isEmoji)
    {
        Interlocked.Increment(ref _searches);
        lock (Searching) _search = _search.ContinueWith(_ => Search(character, isEmoji), TaskScheduler.Default);
    }

    static void Search(Rune character, bool isEmoji)
    {
        try
        {
            if (Find(character, isEmoji) is { } face) StandIns[(character, isEmoji)] = face;
        }
        catch (Exception error)
        {
            Log.Error($"No font could be searched for \"{character}\": {error}");
        }
        Interlocked.Decrement(ref _searches);
        Interlocked.Increment(ref _version);
    }

    static Face? Find(Rune character, bool isEmoji)
    {
        foreach (var face in Found)
            if (face.IsColored == isEmoji && face.Has(character))
                return face;

        // Windows and macOS know their fonts; Skia's build for Linux doesn't.
        var typeface = SKFontManager.Default.MatchCharacter(null, new SKFontStyle(700, 5, SKFontStyleSlant.Upright), null, character.Value);
        if (typeface is null || typeface.GetGlyph(character) == 0) typeface = FindInFolders(character);
        if (typeface is null) return null;
        var found = new Face(typeface, isStandIn: true);
        Found.Add(found);
        return found;
    }

    static SKTypeface? FindInFolders(Rune character)
    {
        foreach (var path in SystemFonts.Value)
        {
            var typeface = SKTypeface.FromFile(path);
            if (typeface is null) continue;
            if (typeface.GetGlyph(character) != 0) return typeface;
            typeface.Dispose();
        }
        return null;
    }

    static ushort GetGlyph(this SKTypeface typeface, Rune character)
    {
        using var font = new SKFont(typeface);
        return font.GetGlyph(character.Value);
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

        // The nearest relatives of a bold upright sans serif come first.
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
            // The assembly stays in memory, so the font is read where it lies.
            return new Face(SKTypeface.FromData(SKData.Create((nint)file.PositionPointer, (int)file.Length)));
        }
    });
}
