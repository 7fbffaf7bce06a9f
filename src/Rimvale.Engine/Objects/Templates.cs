namespace Rimvale.Engine;

/// <summary>The functions that build ready-made objects, by path. Each function is next to the component that it builds.</summary>
public sealed class Templates
{
    readonly Dictionary<string, Func<SceneObject, SceneObject>> _builders = [];

    /// <summary>Registers a builder. It is called with the parent, and returns the object that it has created there.</summary>
    public void Add(string path, Func<SceneObject, SceneObject> build)
    {
        if (!_builders.TryAdd(path, build)) throw new ArgumentException($"There are two templates \"{path}\".", nameof(path));
    }

    public bool Has(string path) => _builders.ContainsKey(path);

    public SceneObject Create(string path, SceneObject parent) =>
        _builders.TryGetValue(path, out var build)
            ? build(parent)
            : throw new KeyNotFoundException($"There is no template \"{path}\".");

    /// <summary>Builds an object and returns its component of this type.</summary>
    public T Create<T>(string path, SceneObject parent) where T : class => Create(path, parent).Get<T>();
}
