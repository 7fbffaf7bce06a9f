using System.Text.RegularExpressions;

namespace Rimvale.Shared.Tests;

/// <summary>Tests that every picture that is named in the sources exists, and that every existing picture can be drawn.</summary>
public sealed partial class ShippedArtTests : IDisposable
{
    readonly Host _host = new(HostOptions.Headless);

    string Art => Path.Combine(_host.Options.ContentFolder, "art");

    public void Dispose() => _host.Dispose();

    [Fact]
    public void All_pictures_named_in_the_source_code_exist()
    {
        var pictures = Directory.GetFiles(Art, "*.svg", SearchOption.AllDirectories)
            .Select(file => Path.ChangeExtension(Path.GetRelativePath(Art, file), null).Replace('\\', '/')).ToArray();
        var folders = pictures.Select(static name => name[..(name.IndexOf('/') + 1)]).Distinct().ToArray();
        var sources = Path.Combine(_host.Options.ContentFolder, "../src");

        var missing =
            from file in Directory.GetFiles(sources, "*.cs", SearchOption.AllDirectories)
            where !file.Contains($"{Path.DirectorySeparatorChar}obj{Path.DirectorySeparatorChar}", StringComparison.Ordinal)
            from match in PictureName().Matches(File.ReadAllText(file))
            let name = match.Groups["name"].Value
            where match.Groups["asked"].Success || folders.Any(folder => name.StartsWith(folder, StringComparison.Ordinal))
            where !Directory.Exists(Path.Combine(Art, name))
            // Parts that are inserted into a name at run time can be anything, but at least one picture must match.
            let pattern = new Regex($"^{string.Join(".+", Hole().Split(name).Select(Regex.Escape))}$")
            where !pictures.Any(pattern.IsMatch)
            select $"{Path.GetRelativePath(sources, file)}: {name}";
        Assert.Empty(missing);
    }

    [Fact]
    public void Every_picture_can_be_drawn()
    {
        using var bitmap = new SkiaSharp.SKBitmap(8, 8);
        using var canvas = new SkiaSharp.SKCanvas(bitmap);
        foreach (var file in Directory.GetFiles(Art, "*.svg", SearchOption.AllDirectories))
        {
            new SvgArtwork(() => File.OpenRead(file)).Draw(canvas);
            // Downloaded packs can contain the picture too, so it must pass their check.
            ArtPack.Check(file, File.ReadAllBytes(file));
        }
    }

    /// <summary>Matches string literals that are passed to Art or look like the name of a picture.</summary>
    [GeneratedRegex("""(?<asked>Art(?:\[|\.Load\()\$?)"(?<name>[^"]+)"|"(?<name>[a-z0-9-]+/(?:[a-z0-9/-]|\{[^{}"]*\})+)["]""")]
    private static partial Regex PictureName();

    [GeneratedRegex(@"\{[^{}]*\}")]
    private static partial Regex Hole();
}
