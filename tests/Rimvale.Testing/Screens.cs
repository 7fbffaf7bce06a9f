namespace Rimvale.Testing;

/// <summary>Reads and uses screens as a player does.</summary>
public static class Screens
{
    /// <summary>What can be read below an object.</summary>
    public static IReadOnlyList<string> Texts(this SceneObject below) => [.. Find<Label>(below).Select(static label => label.Text)];

    /// <summary>Taps the button that says this.</summary>
    public static void Press(this SceneObject below, string text)
    {
        var button = Find<Button>(below).Single(button => button.Object.Texts().Contains(text));
        var point = button.Object.ToWorld(button.Area.Center) + View.Size / 2;
        below.Host.RunUntil(new SimulatedInput(below.Host).Tap(point));
    }

    /// <summary>What can be seen of this kind, at and below an object.</summary>
    public static IEnumerable<T> Find<T>(SceneObject it) where T : Component => !it.IsActiveInHierarchy ? [] :
        it.Components.OfType<T>().Where(static component => component.IsActiveInHierarchy).Concat(it.Children.SelectMany(Find<T>));
}
