using System.IO.Compression;
using System.Text.RegularExpressions;
using System.Xml;

namespace Rimvale.Engine;

/// <summary>
/// An archive of pictures that are newer than the game. Its files have the same names as in the content's art folder. It comes from outside
/// the game, so it is read completely and checked before any of its files is used.
/// </summary>
public sealed partial class ArtPack
{
    // Limits for a pack: the number of its files, and the bytes of all of them when unpacked. All art that ships with the game takes less
    // than 2 MB.
    const int MaxFiles = 1000;
    const int MaxBytes = 32 << 20;

    static readonly XmlReaderSettings Drawing = new() { DtdProcessing = DtdProcessing.Prohibit, XmlResolver = null };

    readonly Dictionary<string, byte[]> _files = [];

    ArtPack() { }

    /// <summary>The names of the pack's files, such as "courts/harbour/sky.svg".</summary>
    public IReadOnlyCollection<string> Names => _files.Keys;

    /// <exception cref="InvalidDataException">The archive is damaged, or contains something that isn't allowed in a pack.</exception>
    /// <exception cref="EndOfStreamException">A file is shorter than the archive says.</exception>
    public static ArtPack Read(byte[] archive)
    {
        using var zip = new ZipArchive(new MemoryStream(archive));
        var pack = new ArtPack();
        if (zip.Entries.Count is 0 or > MaxFiles)
            throw new InvalidDataException($"It has {zip.Entries.Count} files, not 1 to {MaxFiles}.");
        var left = MaxBytes;
        foreach (var entry in zip.Entries)
        {
            // Folders have entries of their own.
            if (entry.FullName.EndsWith('/')) continue;
            if (!PlainName().IsMatch(entry.FullName)) throw new InvalidDataException($"\"{entry.FullName}\" isn't a valid file name.");
            if (entry.Length > left) throw new InvalidDataException("It is too large.");
            left -= (int)entry.Length;
            var file = new byte[entry.Length];
            using (var stream = entry.Open())
            {
                stream.ReadExactly(file);
            }
            // ZipArchive doesn't verify the checksum.
            if (ChecksumOf(file) != entry.Crc32) throw new InvalidDataException($"\"{entry.FullName}\" is damaged.");
            if (entry.FullName.EndsWith(".svg", StringComparison.Ordinal)) Check(entry.FullName, file);
            if (!pack._files.TryAdd(entry.FullName, file)) throw new InvalidDataException($"\"{entry.FullName}\" is in the archive twice.");
        }
        return pack;
    }

    public byte[]? Find(string file) => _files.GetValueOrDefault(file);

    /// <summary>Returns the CRC-32 checksum, which ZIP archives use.</summary>
    static uint ChecksumOf(byte[] file)
    {
        var sum = uint.MaxValue;
        foreach (var value in file)
        {
            sum ^= value;
            for (var bit = 0; bit < 8; bit++) sum = (sum & 1) == 0 ? sum >> 1 : sum >> 1 ^ 0xEDB88320;
        }
        return ~sum;
    }

    /// <summary>
    /// Checks an SVG drawing from outside the game. It must not refer to anything outside itself, and must not take too long to draw.
    /// </summary>
    /// <exception cref="InvalidDataException">The drawing is damaged or isn't allowed.</exception>
    internal static void Check(string name, byte[] file)
    {
        try
        {
            using var reader = XmlReader.Create(new MemoryStream(file), Drawing);
            var effort = new DrawingEffort(name);
            while (reader.Read())
            {
                if (reader.NodeType == XmlNodeType.XmlDeclaration) continue;
                if (reader.NodeType == XmlNodeType.ProcessingInstruction
                    || reader.LocalName is "style" or "script" or "filter" or "marker" or "pattern")
                    throw new InvalidDataException($"\"{name}\" contains something that isn't allowed in a drawing.");
                if (reader.NodeType == XmlNodeType.Element) effort.Begin(reader.Depth);
                else if (reader.HasValue) effort.Add(reader.Value.Length);
                while (reader.MoveToNextAttribute())
                {
                    if (reader.LocalName == "href" ? !reader.Value.StartsWith('#') : LinkOut().IsMatch(reader.Value))
                        throw new InvalidDataException($"\"{name}\" refers to \"{reader.Value}\", which is outside the drawing.");
                    effort.Add(reader.LocalName, reader.Value);
                }
            }
            effort.Check();
        }
        catch (XmlException error)
        {
            throw new InvalidDataException($"\"{name}\" is damaged: {error.Message}", error);
        }
    }

    [GeneratedRegex(@"^[\w-]+(/[\w-]+)*\.(svg|json)\z")]
    private static partial Regex PlainName();

    [GeneratedRegex(@"url\(\s*['""]?(?!\s*#)", RegexOptions.IgnoreCase)]
    private static partial Regex LinkOut();
}
