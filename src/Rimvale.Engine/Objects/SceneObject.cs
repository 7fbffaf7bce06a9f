using System.Diagnostics.CodeAnalysis;

namespace Rimvale.Engine;

/// <summary>
/// A node in the game's object tree. It has a name, a position and children, can be switched on and off, and carries the components that
/// make it do something. To create one, call <see cref="Add(string)"/> on its parent.
/// </summary>
public sealed partial class SceneObject : IDestroyable
{
    readonly List<SceneObject> _children = [];
    readonly List<Component> _components = [];
    bool _isOn = true;
    bool _isRoot;

    internal SceneObject(Host host, string name)
    {
        Host = host;
        Name = name;
    }

    public Host Host { get; }

    public string Name { get; set; }

    public SceneObject? Parent { get; private set; }

    public Listing<SceneObject> Children => new(_children);

    public Listing<Component> Components => new(_components);

    /// <summary>
    /// Whether the object itself is switched on. It is only active if everything above it is too: see <see cref="IsActiveInHierarchy"/>.
    /// </summary>
    public bool IsOn
    {
        get => _isOn;
        set
        {
            _isOn = value;
            RefreshLive();
        }
    }

    /// <summary>Whether the object and everything above it is switched on.</summary>
    public bool IsActiveInHierarchy { get; private set; }

    public bool IsDestroyed { get; private set; }

    /// <summary>How many times the object became inactive. A routine ends when this has changed since its start.</summary>
    internal int TimesSwitchedOff { get; private set; }

    /// <summary>
    /// One of 32 layers, from 0 to 31. Cameras use it to choose what they show, and the physics to decide what collides. New objects get
    /// their parent's layer.
    /// </summary>
    public int Layer { get; set; }

    /// <summary>The index among the siblings, from 0. Later siblings are drawn on top, unless their sorting or depth differs.</summary>
    public int Order
    {
        get => Parent?._children.IndexOf(this) ?? 0;
        set
        {
            if (Parent is not { } parent) return;
            parent._children.Remove(this);
            parent._children.Insert(Math.Clamp(value, 0, parent._children.Count), this);
            Host.TreeChanged();
        }
    }

    /// <summary>Creates a child object.</summary>
    public SceneObject Add(string name)
    {
        var child = new SceneObject(Host, name) { Layer = Layer };
        Attach(child);
        return child;
    }

    /// <summary>
    /// Adds a component to this object. Before this returns, its OnCreated is called, and also its OnSwitchedOn if it is active.
    /// </summary>
    public T Add<T>(T component) where T : Component
    {
        ObjectDisposedException.ThrowIf(IsDestroyed, this);
        _components.Add(component);
        component.Join(this);
        Host.TreeChanged();
        return component;
    }

    public T Add<T>() where T : Component, new() => Add(new T());

    /// <summary>Sets the layer of this object and everything below it.</summary>
    public void SetLayerRecursively(int layer)
    {
        Layer = layer;
        foreach (var child in _children) child.SetLayerRecursively(layer);
        Host.TreeChanged();
    }

    /// <summary>Moves the object to another parent. By default, it keeps its position in the world.</summary>
    public void SetParent(SceneObject parent, bool keepPlace = true)
    {
        ObjectDisposedException.ThrowIf(parent.IsDestroyed, parent);
        for (var above = parent; above is not null; above = above.Parent)
            if (above == this)
                throw new ArgumentException($"\"{Name}\" can't be moved below itself.", nameof(parent));

        var place = WorldMatrix;
        var depth = WorldDepth;
        Parent?._children.Remove(this);
        parent.Attach(this);
        if (keepPlace) SetWorldMatrix(place, depth);
    }

    /// <summary>Returns the object's component of this type. Throws if there is none.</summary>
    public T Get<T>() where T : class =>
        Find<T>() ?? throw new InvalidOperationException($"\"{Path}\" has no {typeof(T).Name}.");

    public T? Find<T>() where T : class
    {
        foreach (var component in _components)
            if (component is T found)
                return found;
        return null;
    }

    /// <summary>Returns the first component of this type on this object or below it, in tree order.</summary>
    public T? FindBelow<T>() where T : class
    {
        if (Find<T>() is { } here) return here;
        foreach (var child in _children)
            if (child.FindBelow<T>() is { } found)
                return found;
        return null;
    }

    /// <summary>Returns the nearest component of this type on this object or above it.</summary>
    public T? FindAbove<T>() where T : class
    {
        for (var at = this; at is not null; at = at.Parent)
            if (at.Find<T>() is { } found)
                return found;
        return null;
    }

    /// <summary>Adds all components of this type on this object and below it to a list, in tree order.</summary>
    public void CollectBelow<T>(List<T> into) where T : class
    {
        foreach (var component in _components)
            if (component is T found)
                into.Add(found);
        foreach (var child in _children) child.CollectBelow(into);
    }

    /// <summary>Returns the object at a path below this one, such as "Hoop/Net", or null if there is none.</summary>
    public SceneObject? Find(string path)
    {
        var at = this;
        foreach (var part in path.AsSpan().Split('/'))
        {
            var name = path.AsSpan()[part];
            SceneObject? next = null;
            foreach (var child in at._children)
            {
                if (!name.SequenceEqual(child.Name)) continue;
                next = child;
                break;
            }
            if (next is null) return null;
            at = next;
        }
        return at;
    }

    /// <summary>The names from the scene down to this object.</summary>
    public string Path => Parent is null ? Name : $"{Parent.Path}/{Name}";

    /// <summary>Destroys the object at the frame's end.</summary>
    public void Destroy() => Host.DestroyAtFrameEnd(this);

    /// <summary>Destroys the object and everything below it before this returns.</summary>
    public void DestroyNow()
    {
        if (IsDestroyed) return;
        IsOn = false;
        MarkDestroyed();
        Parent?._children.Remove(this);
        Parent = null;
        Host.TreeChanged();
    }

    public override string ToString() => Path;

    internal void Forget(Component component)
    {
        _components.Remove(component);
        Host.TreeChanged();
    }

    /// <summary>Activates this object as the root of a scene. It has no parent.</summary>
    internal void BecomeRoot()
    {
        _isRoot = true;
        RefreshLive();
    }

    void Attach(SceneObject child)
    {
        ObjectDisposedException.ThrowIf(IsDestroyed, this);
        child.Parent = this;
        _children.Add(child);
        child.SpaceChanged();
        for (var i = 0; i < child._components.Count; i++) child._components[i].Moved();
        child.RefreshLive();
        Host.TreeChanged();
    }

    void MarkDestroyed()
    {
        if (IsDestroyed) return;
        IsDestroyed = true;
        // Go backwards, so that nothing is skipped when a callback removes its own component or child.
        for (var i = _components.Count - 1; i >= 0; i--)
            if (i < _components.Count) _components[i].Leave();
        for (var i = _children.Count - 1; i >= 0; i--)
            if (i < _children.Count) _children[i].MarkDestroyed();
    }

    void RefreshLive()
    {
        var live = _isOn && !IsDestroyed && (Parent?.IsActiveInHierarchy ?? _isRoot);
        if (live == IsActiveInHierarchy) return;
        IsActiveInHierarchy = live;
        if (!live) TimesSwitchedOff++;
        Host.TreeChanged();

        // Callbacks can switch, add or remove any object. If the current component or child then has another index, the loop starts over,
        // because repeating a step does no harm. If this object itself is switched back, the loop ends.
        for (var i = 0; i < _components.Count && IsActiveInHierarchy == live;)
        {
            var component = _components[i];
            component.RefreshLive();
            i = i < _components.Count && _components[i] == component ? i + 1 : 0;
        }
        for (var i = 0; i < _children.Count && IsActiveInHierarchy == live;)
        {
            var child = _children[i];
            child.RefreshLive();
            i = i < _children.Count && _children[i] == child ? i + 1 : 0;
        }
    }
}

/// <summary>An object that may still be referenced after it was destroyed.</summary>
public interface IDestroyable
{
    bool IsDestroyed { get; }
}

/// <summary>Methods that treat a destroyed object like null.</summary>
public static class Destroyable
{
    public static bool IsAlive([NotNullWhen(true)] this IDestroyable? it) => it is { IsDestroyed: false };

    /// <summary>Returns the object, or null if it has been destroyed: <c>_ball.IfAlive()?.Throw()</c>.</summary>
    public static T? IfAlive<T>(this T? it) where T : class, IDestroyable => it is { IsDestroyed: false } ? it : null;
}
