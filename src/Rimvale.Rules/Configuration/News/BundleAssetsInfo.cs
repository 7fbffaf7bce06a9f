namespace Rimvale.Rules;

/// <summary>A file to download: a pack of pictures, or the texts of one language.</summary>
public sealed record BundleAssetsInfo
{
    public string type { get; set; } = "";

    /// <summary>The file's version. The game downloads the file unless it has already saved this version.</summary>
    public uint lastReset { get; set; }

    public int download_priority { get; set; }
    public string hdUrl { get; set; } = "";
    public string? assetType { get; set; }

    public bool IsForThisPlatform => string.Equals(assetType, VDConstants.ANDROID_STRING, StringComparison.OrdinalIgnoreCase);

    internal static BundleAssetsInfo ReadLanguage(ConfigEntry file) => new()
    {
        type = file.Required("type"),
        lastReset = file.Required<uint>("lastReset"),
        hdUrl = file.Required("hdUrl"),
    };

    internal static BundleAssetsInfo ReadBundle(ConfigEntry file) => ReadLanguage(file) with
    {
        download_priority = file.Required<int>("download_priority"),
        assetType = file.Required("assetType"),
    };
}
