using System.Text.Json;
using System.Text.Json.Serialization;

namespace Rimvale.Rules;

/// <summary>The refined configuration as a file, which spares the next start the download and the reading.</summary>
public static class RefinedCopy
{
    /// <summary>Writes the copy beside its place first, so that a crash leaves the old one or the new one, never half of one.</summary>
    public static void SaveToFile(RG_VDDataHolder holder, string path)
    {
        var draft = path + ".new";
        using (var file = File.Create(draft))
            JsonSerializer.Serialize(file, holder, RefinedCopyFormat.Default.RG_VDDataHolder);
        File.Move(draft, path, overwrite: true);
    }

    /// <summary>Reads the copy back. Nothing when there is none, or when it can't be read: then it is deleted, to be made anew.</summary>
    public static RG_VDDataHolder? LoadSavedData(string path)
    {
        if (!File.Exists(path))
            return null;
        try
        {
            using var file = File.OpenRead(path);
            return JsonSerializer.Deserialize(file, RefinedCopyFormat.Default.RG_VDDataHolder);
        }
        catch (JsonException)
        {
            File.Delete(path);
            return null;
        }
    }
}

[JsonSourceGenerationOptions(IncludeFields = true, IgnoreReadOnlyProperties = true)]
[JsonSerializable(typeof(RG_VDDataHolder))]
sealed partial class RefinedCopyFormat : JsonSerializerContext;
