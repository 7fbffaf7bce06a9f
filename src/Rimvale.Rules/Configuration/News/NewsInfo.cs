using System.Globalization;
using System.Text.Json.Serialization;

namespace Rimvale.Rules;

public enum NewsType { NONE, TEXT, IMAGE }

/// <summary>A piece of news.</summary>
public sealed record NewsInfo
{
    public const string FileName = "announcements.json";

    /// <summary>The path under which the server offers the pictures of its own news.</summary>
    public const string PicturePath = "/news-pictures/";

    public string id { get; set; } = "";
    public string offerTitle { get; set; } = "";
    public NewsType alertType { get; set; }
    public string description { get; set; } = "";

    /// <summary>The addresses of the images, joined by ",".</summary>
    public string ipadImage { get; set; } = "";

    public long startTime { get; set; }
    public string startDate { get; set; } = "";

    /// <summary>
    /// The date in <see cref="startDate"/>. Unlike <see cref="startTime"/>, it doesn't depend on the player's time zone.
    /// </summary>
    [JsonIgnore]
    public DateTime Day => ReadDate(startDate);

    /// <summary>Reads the news file, newest first; announcements without offers are skipped.</summary>
    internal static List<NewsInfo> ReadAll(string text) =>
    [
        .. ConfigEntry.Parse(text, FileName)
            .Rows("announcements")
            .SelectMany(announcement => announcement.RowsIfAny("offers"))
            .Select(Read)
            .OrderBy(news => news.startTime)
            .Reverse(),
    ];

    static NewsInfo Read(ConfigEntry offer)
    {
        List<string> images = [.. offer.Texts("ipadImage")];
        var description = offer.Required("description");
        var date = offer.Required("fromDate");
        return new()
        {
            id = offer.Required("id"),
            offerTitle = offer.Required("offerTitle"),
            description = description,
            alertType = images is not [] ? NewsType.IMAGE : description != "" ? NewsType.TEXT : NewsType.NONE,
            ipadImage = string.Join(',', images),
            startDate = date,
            startTime = offer.Converted("fromDate", () => new DateTimeOffset(ReadDate(date)).ToUnixTimeSeconds()),
        };
    }

    static DateTime ReadDate(string date) => DateTime.ParseExact(date, "yyyy-M-d", CultureInfo.InvariantCulture);
}
