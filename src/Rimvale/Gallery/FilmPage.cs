/*
 * Plays one of the clips in Film.All above the menu, or lays out 36 of its moments in a single
 * scene. Find turns the opened name into a clip by taking away the folder and the sheet ending,
 * and both Has and Open rely on it. Open expects a name that Has accepts, because it doesn't check
 * for a missing clip.
 */
using Rimvale.Rules;

namespace Rimvale;

/// <summary>
/// An animated clip, opened as "clips/NAME". It plays above the menu again and again, until it is skipped. "clips/NAME/sheet" shows moments
/// of the clip side by side instead.
/// </summary>
static class FilmPage
{
    const string Folder = "clips/";
    const string Sheet = "/sheet";

    public static bool Has(string name) => Find(name) is not null;

    public static void Open(Host host, string name)
    {
        var film = Find(name)!;
        if (name.EndsWith(Sheet, StringComparison.Ordinal))
        {
            host.Scenes.Add("Film", scene => ShowMoments(scene, film));
            host.Scenes.Load("Film");
            return;
        }
        HomeScreen.Open(host, MENU_SCREEN.HOME);
        host.Scenes.Loaded.Add(_ => Play());

        void Play() => MainGameHandler.Find(host)!.OpenPanel(new FilmScreen(film, wasSeen =>
        {
            if (wasSeen) MainGameHandler.Find(host)!.After(1, Play);
        }));
    }

    static void ShowMoments(Scene scene, Film film)
    {
        const int Columns = 6;
        const int Count = Columns * Columns;
        const float Scale = 0.98f / Columns;
        var all = scene.Root.Screen("Moments");
        for (var i = 0; i < Count; i++)
        {
            var moment = all.Part($"{i}", View.Size.X, View.Size.Y);
            moment.ClipsContent = true;
            moment.Object.Scale = new(Scale);
            // Counts in cells from the centre of the view, with y pointing up: moment 0 sits at
            // (-2.5, 2.5), the top left, and moment 7 at (-1.5, 1.5).
            moment.Object.Position = View.Size / Columns * new Vector2(i % Columns - (Columns - 1) / 2f, (Columns - 1) / 2f - i / Columns);
            // Takes the middle of each of 36 equal spans, so a clip of 36 seconds shows 0.5, 1.5
            // and so on up to 35.5.
            var time = film.Seconds * (i + 0.5f) / Count;
            new Film.Stage(moment, film).Show(time);
            moment.Text($"{time:0.0}", TextStyles.Heading).AtTopLeft(60, 40);
        }
    }

    static Film? Find(string name)
    {
        if (!name.StartsWith(Folder, StringComparison.Ordinal)) return null;
        var film = name[Folder.Length..].Replace(Sheet, "", StringComparison.Ordinal);
        return Film.All.FirstOrDefault(other => other.Name == film);
    }
}
