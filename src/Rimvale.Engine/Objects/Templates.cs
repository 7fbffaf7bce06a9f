namespace Rimvale.Engine;

/// <summary>
/// Builders of ready-made objects by path. A template is a function beside the component that it builds;
/// making a copy is calling it again.
/// </summary>
public sealed class Templates
{
    readonly Dictionary<string, Func<SceneObject, SceneObject>> _builders = [];

    /// <summary>Registers a builder. It gets the parent and answers the object that it made there.</summary>
    public void Add(string path, Func<SceneObject, SceneObject> build)
    {
        if (!_builders.TryAdd(path, build)) throw new ArgumentException($"There are two templates \"{path}\".", nameof(path));
    }

    public bool Has(string path) => _builders.ContainsKey(path);

    public SceneObject Create(string path, SceneObject parent) =>
        _builders.TryGetValue(path, out var build)
            ? build(parent)
            : throw new KeyNotFoundException($"There is no template \"{path}\".");

    /// <summary>Makes a copy and answers its component of this type.</summary>
    public T Create<T>(string path, SceneObject parent) where T : class => Create(path, parent).Get<T>();
}
