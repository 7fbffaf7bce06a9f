using System.Text;
using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.RegularExpressions;

namespace Rimvale.Server;

/// <summary>
/// The pages that people see in their browser, in their language. One is where the links lead that players give each other: it hands on to the game what follows
/// its address, and tells people without the game what to do. What stands in braces in the files is a picture, a text's key, the language or the link.
/// </summary>
static partial class BrowserPages
{
    const string LinkPath = "/data/deeplink.html";
    const string LinkPage = "deeplink";
    const string Texts = "DataFiles/Localization";
    const string DefaultLanguage = "en";

    /// <summary>Makes the page that is asked for, if it is one.</summary>
    /// <param name="content">The content folder.</param>
    public static Answer? Find(string content, HttpRequest request)
    {
        var name = request.Path == LinkPath ? LinkPage : ServerPages.Names.FirstOrDefault(name => request.Path == ServerPages.Path + name);
        return name is null ? null : Make(content, name, request);
    }

    static Answer Make(string content, string name, HttpRequest request)
    {
        var language = FindLanguage(content, request);
        using var texts = JsonDocument.Parse(File.ReadAllBytes(Path.Combine(content, Texts, $"{language}.json")));
        // All of them lie on the same sheet.
        var page = Read("sheet").Replace("{page}", Read(name), StringComparison.Ordinal);
        page = Part().Replace(page, part => part.Groups[1].Value switch
        {
            "language" => language,
            "link" => HtmlEncoder.Default.Encode(request.QueryString.Value is [_, .. var link] ? link : ""),
            var picture when picture.Contains('/') =>
                $"data:image/svg+xml;base64,{Convert.ToBase64String(File.ReadAllBytes(Path.Combine(content, "art", $"{picture}.svg")))}",
            var key => HtmlEncoder.Default.Encode(texts.RootElement.GetProperty("Texts").GetProperty(key).GetString()!),
        });
        return new(Encoding.UTF8.GetBytes(page), "text/html; charset=utf-8");

        string Read(string file) => File.ReadAllText(Path.Combine(content, "pages", $"{file}.html"));
    }

    /// <summary>The language that the game asks for, or the first of the reader's own that it speaks, be it as in another country.</summary>
    static string FindLanguage(string content, HttpRequest request)
    {
        string[] known = [.. Directory.GetFiles(Path.Combine(content, Texts), "*.json").Select(static file => Path.GetFileNameWithoutExtension(file)).Order()];
        return request.GetTypedHeaders().AcceptLanguage
            .OrderByDescending(static wanted => wanted.Quality ?? 1)
            .Select(static wanted => wanted.Value.ToString())
            .Prepend(request.Query["language"].ToString())
            .Select(static wanted => wanted.ToLowerInvariant())
            .Select(wanted => Array.Find(known, it => it == wanted) ?? Array.Find(known, it => it[..2] == wanted[..Math.Min(2, wanted.Length)]))
            .FirstOrDefault(static found => found is not null) ?? DefaultLanguage;
    }

    [GeneratedRegex(@"\{([\w/-]+)\}")]
    private static partial Regex Part();
}
