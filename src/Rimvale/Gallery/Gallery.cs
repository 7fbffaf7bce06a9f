using Rimvale.Engine;

namespace Rimvale;

/// <summary>Pages that show everything the engine can do: <c>dotnet run --project src/Rimvale -- --gallery drawing</c>.</summary>
static class Gallery
{
    static readonly Dictionary<string, Action<Scene>> Pages = new()
    {
        ["objects"] = ObjectsPage.Build,
        ["input"] = InputPage.Build,
    };

    public static bool Has(string page) => Pages.ContainsKey(page);

    public static void AddTo(Host host)
    {
        foreach (var (name, build) in Pages) host.Scenes.Add(SceneOf(name), build);
    }

    /// <summary>The scene of a page; without a name, of the first one.</summary>
    public static string SceneOf(string? page) => $"Gallery/{page ?? Pages.Keys.First()}";
}
