using System.Globalization;

namespace Rimvale.Game;

/// <summary>The badges that a team can have. A team stores the number of its badge; "01" is the first.</summary>
static class TeamBadges
{
    /// <summary>The badges in the order of their numbers, each with the colour of its team's pennant and panels.</summary>
    static readonly (string Name, string Color)[] All =
    [
        ("goat", "#EF476F"), ("peaks", "#3AB4F2"), ("owl", "#6E37B0"), ("fox", "#1F8A50"), ("bear", "#3AB4F2"),
        ("anchor", "#1D7FC4"), ("lightning", "#9B5DE5"),
        ("acorn", "#1F9E4B"), ("lighthouse", "#2466B8"), ("mill", "#3AB4F2"), ("comet", "#EF476F"),
        ("tower", "#A32B57"), ("snowflake", "#3AB4F2"),
        ("cheese", "#9B5DE5"), ("wings", "#1F9E4B"), ("gondola", "#EF476F"),
    ];

    public static int Count => All.Length;

    public static string IdOf(int place) => (place + 1).ToString("00", CultureInfo.InvariantCulture);

    public static string PictureOf(string id) => $"badges/{Find(id).Name}";

    /// <summary>Returns the version of the badge for showing it at about twice its size. Its outline is thinner.</summary>
    public static string LargePictureOf(string id) => $"badges/{Find(id).Name}-large";

    public static Color ColorOf(string id) => Color.FromHex(Find(id).Color);

    /// <summary>Returns the badge with this number, or the first one if the number is unknown.</summary>
    static (string Name, string Color) Find(string id) =>
        All[int.TryParse(id, CultureInfo.InvariantCulture, out var number) && number > 0 && number <= All.Length ? number - 1 : 0];
}
