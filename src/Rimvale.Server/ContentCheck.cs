using System.IO.Compression;
using System.Text;
using System.Text.Json;
using System.Text.Unicode;
using Rimvale.Rules.Catalogue;

namespace Rimvale.Server;

/// <summary>
/// A check of the content that the server sends besides the configuration: pages, translated texts, pictures for the news, and downloads.
/// Without it, players would be the first to notice mistakes there.
/// </summary>
static class ContentCheck
{
    public static IEnumerable<CatalogueFault> FindFaults(string content, GameCatalogue catalogue, IEnumerable<Download> downloads)
    {
        List<CatalogueFault> faults = [];
        var languages = new Dictionary<string, JsonElement>();
        var folder = Path.Combine(content, BrowserPages.Texts);
        if (!File.Exists(Path.Combine(folder, $"{BrowserPages.DefaultLanguage}.json")))
        {
            // Stop here: perhaps the whole folder of texts is missing, and the checks below read it.
            faults.Add(new($"{BrowserPages.Texts}/{BrowserPages.DefaultLanguage}.json", "", "", "is missing"));
            return faults;
        }
        foreach (var path in Directory.EnumerateFiles(folder, "*.json").Order(StringComparer.Ordinal))
        {
            var file = $"{BrowserPages.Texts}/{Path.GetFileName(path)}";
            if (ReadTexts(file, File.ReadAllBytes(path), faults) is { } texts) languages[file] = texts;
        }
        faults.AddRange(BrowserPages.FindFaults(content, languages));

        foreach (var news in catalogue.News)
        {
            if (news.Picture is { } picture) ExpectPicture("news.json", news.Id, picture);
            foreach (var (file, texts) in languages)
                if (texts.TryGetProperty($"announced_{news.Id}_picture", out var translated))
                    ExpectPicture(file, $"announced_{news.Id}_picture", translated.ToString());
        }

        foreach (var download in downloads)
        {
            var file = $"downloads/{download.FileName}";
            if (!download.IsArt) ReadObject(file, download.Content, faults);
            else if (!IsArchive(download.Content)) faults.Add(new(file, "", "", "isn't a zip archive"));
        }
        return faults;

        void ExpectPicture(string file, string entry, string picture)
        {
            if (File.Exists(Path.Combine(content, "news", picture))) return;
            faults.Add(new(file, entry, "", $"there is no picture \"news/{picture}\""));
        }
    }

    /// <summary>Reads a language's texts. If the file can't be read, adds the reason to the faults and returns null.</summary>
    static JsonElement? ReadTexts(string file, byte[] json, List<CatalogueFault> faults)
    {
        if (ReadObject(file, json, faults) is not { } root) return null;
        if (!root.TryGetProperty("Texts", out var texts) || texts.ValueKind != JsonValueKind.Object)
        {
            faults.Add(new(file, "Texts", "", "must be an object with all texts"));
            return null;
        }
        foreach (var text in texts.EnumerateObject().Where(static text => text.Value.ValueKind != JsonValueKind.String))
            faults.Add(new(file, text.Name, "", "must be a text"));
        return texts;
    }

    /// <summary>Reads a JSON object. If that fails, adds the reason to the faults and returns null.</summary>
    static JsonElement? ReadObject(string file, byte[] json, List<CatalogueFault> faults)
    {
        // Some editors write a byte order mark at the beginning of the file. Games can't read such files.
        if (!Utf8.IsValid(json) || json.AsSpan().StartsWith(Encoding.UTF8.Preamble))
        {
            faults.Add(new(file, "", "", "must be saved as UTF-8 without a byte order mark"));
            return null;
        }
        try
        {
            var root = JsonElement.Parse(json);
            if (root.ValueKind == JsonValueKind.Object) return root;
            faults.Add(new(file, "", "", "must be an object"));
        }
        catch (JsonException error)
        {
            faults.Add(CatalogueFault.Of(file, error));
        }
        return null;
    }

    static bool IsArchive(byte[] content)
    {
        try
        {
            using var archive = new ZipArchive(new MemoryStream(content));
            return archive.Entries.Count > 0;
        }
        catch (InvalidDataException)
        {
            return false;
        }
    }
}
