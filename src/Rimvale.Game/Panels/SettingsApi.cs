namespace Rimvale.Game;

/// <summary>Finds the templates of panels by the keys under which they are registered.</summary>
public sealed class SettingsApi(Host host)
{
    /// <summary>Makes a panel of its template. Where there is none, the log tells, and an empty object stands in.</summary>
    public SceneObject GetObjectTemplate(string key, SceneObject parent)
    {
        if (host.Templates.Has(key)) return host.Templates.Create(key, parent);
        Log.Warning($"Key Identifier not found: {key}");
        return parent.Add(key);
    }
}
