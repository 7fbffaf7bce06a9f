namespace Rimvale.Rules;

/// <summary>
/// The web pages on the game's server that the game's buttons open. Each is a file with its name in <c>content/pages</c>.
/// </summary>
public static class ServerPages
{
    public const string Path = "/pages/";

    public static IReadOnlyList<string> Names { get; } = ["help", "privacy", "terms"];
}
