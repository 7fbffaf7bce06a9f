namespace Rimvale;

/// <summary>
/// Pages that show everything the engine can do: <c>dotnet run --project src/Rimvale -- --gallery drawing</c>.
/// Page Up and Page Down turn them.
/// </summary>
static class Gallery
{
    static readonly OrderedDictionary<string, Action<Scene>> Pages = new()
    {
        ["objects"] = ObjectsPage.Build,
        ["drawing"] = DrawingPage.Build,
        ["text"] = TextPage.Build,
        ["art"] = ArtPage.Build,
        ["cards"] = ArtPage.BuildCards,
        ["input"] = InputPage.Build,
        ["physics"] = PhysicsPage.Build,
        ["interface"] = InterfacePage.Build,
    };

    public static string FirstPage => Pages.GetAt(0).Key;

    public static bool Has(string page) => Pages.ContainsKey(page);

    public static void Open(Host host, string page)
    {
        foreach (var (name, build) in Pages) host.Scenes.Add(SceneOf(name), build);
        host.Scenes.Load(SceneOf(page));
        host.Scenes.Kept.Root.Add("Gallery").Add(new PageTurner { Page = Pages.IndexOf(page) });
    }

    static string SceneOf(string page) => $"Gallery/{page}";

    sealed class PageTurner : Component
    {
        public required int Page { get; set; }

        protected override void OnFrame()
        {
            var turn = (Host.Input.WasPressed(Key.PageDown) ? 1 : 0) - (Host.Input.WasPressed(Key.PageUp) ? 1 : 0);
            if (turn == 0) return;
            Page = (Page + turn + Pages.Count) % Pages.Count;
            Host.Scenes.Load(SceneOf(Pages.GetAt(Page).Key));
        }
    }
}
