namespace Rimvale.Testing;

/// <summary>Methods that read screens and press buttons as a player would.</summary>
public static class Screens
{
    /// <summary>Returns the visible texts on an object and below it.</summary>
    public static IReadOnlyList<string> Texts(this SceneObject below) => [.. Find<Label>(below).Select(static label => label.Text)];

    /// <summary>Taps the button with this text.</summary>
    public static void Press(this SceneObject below, string text)
    {
        var button = Find<Button>(below).Single(button => button.Object.Texts().Contains(text));
        var point = button.Object.ToWorld(button.Area.Center) + View.Size / 2;
        below.Host.RunUntil(new SimulatedInput(below.Host).Tap(point));
    }

    /// <summary>Returns the active components of a type, on an object and below it.</summary>
    public static IEnumerable<T> Find<T>(SceneObject it) where T : Component => !it.IsActiveInHierarchy ? [] :
        it.Components.OfType<T>().Where(static component => component.IsActiveInHierarchy).Concat(it.Children.SelectMany(Find<T>));
}
