namespace Rimvale.Game;

/// <summary>Opens screens from templates, each of them once: one that is open already comes to the front as it is.</summary>
public sealed class PopUpController(Host host)
{
    readonly List<SceneObject> Objs = [];

    /// <summary>Opens the screen of a template.</summary>
    /// <param name="path">The template, such as "ProfilePanels/MemberProfileNew".</param>
    /// <param name="parent">What the screen lies on; the popup canvas when there is none.</param>
    public SceneObject CreateScreen(string path, SceneObject? parent = null)
    {
        var name = path[(path.LastIndexOf('/') + 1)..];
        Objs.RemoveAll(static screen => screen.IsDestroyed);
        var screen = Objs.Find(screen => screen.Name == name);
        if (screen is null)
        {
            screen = host.Templates.Create(path, parent ?? RVPopupCanvas.Of(host).Object);
            screen.Name = name;
            Objs.Add(screen);
        }
        screen.IsOn = true;
        return screen;
    }
}
