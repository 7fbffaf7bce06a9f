namespace Rimvale.Rules.Tests.Catalogue;

/// <summary>The game's content folder in the repository that the tests were built from.</summary>
static class Content
{
    public static string Root { get; } = Find(AppContext.BaseDirectory);

    public static string Config { get; } = Path.Combine(Root, "config");

    static string Find(string folder) =>
        Directory.Exists(Path.Combine(folder, "content", "config"))
            ? Path.Combine(folder, "content")
            : Find(Path.GetDirectoryName(folder) ?? throw new DirectoryNotFoundException("content/config"));
}
