namespace Rimvale.Rules;

/// <summary>The pages for browsers that the game's server has on the way of the game's buttons. Each is a file of its name in <c>content/pages</c>.</summary>
public static class ServerPages
{
    public const string Path = "/pages/";

    public static IReadOnlyList<string> Names { get; } = ["help", "privacy", "terms"];
}
