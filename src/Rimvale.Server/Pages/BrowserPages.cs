using System.Text;
using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.RegularExpressions;
using Rimvale.Rules.Catalogue;

namespace Rimvale.Server;

/// <summary>
/// The pages that people open in their browser, in their language. One is the target of the links that players send each other: it passes
/// the link's query on to the game, and tells people without the game what to do. Names in braces in the files are replaced by a picture, a
/// text, the language or the link's query.
/// </summary>
static partial class BrowserPages
{
    const string LinkPath = "/data/deeplink.html";
    const string LinkPage = "deeplink";
    const string Folder = "pages";

    /// <summary>The folder of the texts below the content folder, with a file for each language.</summary>
    public const string Texts = "DataFiles/Localization";

    public const string DefaultLanguage = "en";

    /// <summary>Returns the requested page, or null if there is no page at the address.</summary>
    /// <param name="content">The content folder.</param>
    public static Answer? Find(string content, HttpRequest request)
    {
        var name = request.Path == LinkPath ? LinkPage : ServerPages.Names.FirstOrDefault(name => request.Path == ServerPages.Path + name);
        return name is null ? null : Make(content, name, request);
    }

    /// <summary>Finds pages and pictures that are missing, and texts that are missing in some language.</summary>
    /// <param name="languages">The texts of all languages, by file.</param>
    public static IEnumerable<CatalogueFault> FindFaults(string content, IReadOnlyDictionary<string, JsonElement> languages)
    {
        foreach (var name in ServerPages.Names.Append(LinkPage))
        {
            var file = $"{Folder}/{name}.html";
            if (!File.Exists(Path.Combine(content, file)))
            {
                yield return new(file, "", "", "is missing");
                continue;
            }
            var parts = Part().Matches(Read(content, name)).Select(static part => part.Groups[1].Value);
            foreach (var part in parts.Except(["language", "link"]))
            {
                if (part.Contains('/'))
                {
                    if (!File.Exists(LocatePicture(content, part))) yield return new(file, part, "", "there is no such picture");
                    continue;
                }
                foreach (var (texts, language) in languages)
                    if (!language.TryGetProperty(part, out _))
                        yield return new(texts, part, "", $"is missing, but {file} uses it");
            }
        }
    }

    static Answer Make(string content, string name, HttpRequest request)
    {
        var language = FindLanguage(content, request);
        using var texts = JsonDocument.Parse(File.ReadAllBytes(Path.Combine(content, Texts, $"{language}.json")));
        var page = Part().Replace(Read(content, name), part => part.Groups[1].Value switch
        {
            "language" => language,
            "link" => HtmlEncoder.Default.Encode(request.QueryString.Value is [_, .. var link] ? link : ""),
            var picture when picture.Contains('/') =>
                $"data:image/svg+xml;base64,{Convert.ToBase64String(File.ReadAllBytes(LocatePicture(content, picture)))}",
            var key => HtmlEncoder.Default.Encode(texts.RootElement.GetProperty("Texts").GetProperty(key).GetString()!),
        });
        return new(Encoding.UTF8.GetBytes(page), "text/html; charset=utf-8");
    }

    /// <summary>Reads a page, and inserts it into the HTML that all pages share.</summary>
    static string Read(string content, string name)
    {
        return ReadFile("sheet").Replace("{page}", ReadFile(name), StringComparison.Ordinal);

        string ReadFile(string file) => File.ReadAllText(Path.Combine(content, Folder, $"{file}.html"));
    }

    static string LocatePicture(string content, string picture) => Path.Combine(content, "art", $"{picture}.svg");

    /// <summary>
    /// Returns the language that the game has put into the address, or else the first of the browser's languages that the game has, in any
    /// regional variant.
    /// </summary>
    static string FindLanguage(string content, HttpRequest request)
    {
        string[] known = [.. Directory.GetFiles(Path.Combine(content, Texts), "*.json")
            .Select(static file => Path.GetFileNameWithoutExtension(file)).Order()];
        return request.GetTypedHeaders().AcceptLanguage
            .OrderByDescending(static wanted => wanted.Quality ?? 1)
            .Select(static wanted => wanted.Value.ToString())
            .Prepend(request.Query["language"].ToString())
            .Select(static wanted => wanted.ToLowerInvariant())
            .Select(wanted =>
                Array.Find(known, it => it == wanted) ?? Array.Find(known, it => it[..2] == wanted[..Math.Min(2, wanted.Length)]))
            .FirstOrDefault(static found => found is not null) ?? DefaultLanguage;
    }

    [GeneratedRegex(@"\{([\w/-]+)\}")]
    private static partial Regex Part();
}
