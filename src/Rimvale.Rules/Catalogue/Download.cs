using System.Buffers.Binary;
using System.Security.Cryptography;

namespace Rimvale.Rules.Catalogue;

/// <summary>
/// A file that games download because the one that ships with them is older: an art pack such as "harbour.zip", or the texts of a language,
/// such as "es.json".
/// </summary>
[Always(VDConstants.ANDROID_STRING, "assetType")]
[Always("0", "id", "download_priority")]
public sealed record Download(string FileName, byte[] Content)
{
    /// <summary>The path of the request for a download. The query string contains the file's name.</summary>
    public const string Path = "/downloads";

    [Wire("type")] public string Name => System.IO.Path.GetFileNameWithoutExtension(FileName);

    /// <summary>The version, which is computed from the content.</summary>
    [Wire("lastReset")] public uint Version { get; } = BinaryPrimitives.ReadUInt32BigEndian(SHA256.HashData(Content));

    /// <summary>The address without a host, because the file is on the same server as the configuration.</summary>
    [Wire("hdUrl")] public string Url => $"{Path}?file={Uri.EscapeDataString(FileName)}";

    public bool IsArt => FileName.EndsWith(".zip", StringComparison.Ordinal);

    /// <summary>Reads all files in a folder that can be downloaded. Returns none if there is no such folder.</summary>
    public static IReadOnlyList<Download> Load(string folder) => !Directory.Exists(folder) ? [] :
    [
        .. from path in Directory.EnumerateFiles(folder).Order(StringComparer.Ordinal)
           where System.IO.Path.GetExtension(path) is ".zip" or ".json"
           select new Download(System.IO.Path.GetFileName(path), File.ReadAllBytes(path)),
    ];
}
