using System.Text.RegularExpressions;

namespace Rimvale.Shared.Tests;

/// <summary>All that the game's sources call a picture is there, and all that is there can be drawn.</summary>
public sealed partial class ShippedArtTests : IDisposable
{
    readonly Host _host = new(HostOptions.Headless);

    string Art => Path.Combine(_host.Options.ContentFolder, "art");

    public void Dispose() => _host.Dispose();

    [Fact]
    public void Every_picture_that_the_sources_name_is_there()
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
            // What a name is put together from at run time may be anything, but something must be called so.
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
            // A pack may bring it too.
            ArtPack.Check(file, File.ReadAllBytes(file));
        }
    }

    /// <summary>A literal that is asked of the art, or looks like a picture's name.</summary>
    [GeneratedRegex("""(?<asked>Art(?:\[|\.Load\()\$?)"(?<name>[^"]+)"|"(?<name>[a-z0-9-]+/(?:[a-z0-9/-]|\{[^{}"]*\})+)["]""")]
    private static partial Regex PictureName();

    [GeneratedRegex(@"\{[^{}]*\}")]
    private static partial Regex Hole();
}
