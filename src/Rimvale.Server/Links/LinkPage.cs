using System.Text;
using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.RegularExpressions;

namespace Rimvale.Server;

/// <summary>
/// The page to which the links lead that players give each other. It hands on to the game what follows its address, and tells people without the game what
/// to do. What stands in braces in the file is a picture, a text's key, or the link.
/// </summary>
static partial class LinkPage
{
    public const string Path = "/data/deeplink.html";

    const string Texts = "DataFiles/Localization";
    const string DefaultLanguage = "en";

    /// <param name="content">The content folder.</param>
    public static Answer Make(string content, HttpRequest request)
    {
        var language = FindLanguage(content, request);
        using var texts = JsonDocument.Parse(File.ReadAllBytes(System.IO.Path.Combine(content, Texts, $"{language}.json")));
        var page = Part().Replace(File.ReadAllText(System.IO.Path.Combine(content, "pages", "deeplink.html")), part => part.Groups[1].Value switch
        {
            "language" => language,
            "link" => HtmlEncoder.Default.Encode(request.QueryString.Value is [_, .. var link] ? link : ""),
            var picture when picture.Contains('/') =>
                $"data:image/svg+xml;base64,{Convert.ToBase64String(File.ReadAllBytes(System.IO.Path.Combine(content, "art", $"{picture}.svg")))}",
            var key => HtmlEncoder.Default.Encode(texts.RootElement.GetProperty("Texts").GetProperty(key).GetString()!),
        });
        return new(Encoding.UTF8.GetBytes(page), "text/html; charset=utf-8");
    }

    /// <summary>The first of the reader's languages that the game speaks, be it as in another country.</summary>
    static string FindLanguage(string content, HttpRequest request)
    {
        string[] known = [.. Directory.GetFiles(System.IO.Path.Combine(content, Texts), "*.json").Select(static file => System.IO.Path.GetFileNameWithoutExtension(file)).Order()];
        return request.GetTypedHeaders().AcceptLanguage
            .OrderByDescending(static wanted => wanted.Quality ?? 1)
            .Select(static wanted => wanted.Value.ToString().ToLowerInvariant())
            .Select(wanted => Array.Find(known, it => it == wanted) ?? Array.Find(known, it => it[..2] == wanted[..Math.Min(2, wanted.Length)]))
            .FirstOrDefault(static found => found is not null) ?? DefaultLanguage;
    }

    [GeneratedRegex(@"\{([\w/-]+)\}")]
    private static partial Regex Part();
}
