namespace Rimvale.Engine;

/// <summary>A named part of the game with an object tree of its own. When the scene is unloaded, all its objects are destroyed.</summary>
public sealed class Scene
{
    internal Scene(Host host, string name)
    {
        Name = name;
        Root = new SceneObject(host, name);
    }

    public string Name { get; }

    public SceneObject Root { get; }
}

/// <summary>
/// The scenes of the game. While the old scene continues, a new one is prepared over several frames, such as by loading pictures and
/// sounds. Then it is built, and takes over at the end of a frame.
/// </summary>
public sealed class Scenes
{
    readonly Host _host;
    readonly Dictionary<string, (Action<Scene> Build, Func<IEnumerator<Wait>>? Prepare)> _known = [];
    readonly List<Scene> _open = [];
    readonly List<SceneLoad> _loads = [];
    bool _hasSwitched;

    internal Scenes(Host host)
    {
        _host = host;
        Persistent = new Scene(host, "Kept");
    }

    /// <summary>
    /// Raised when a scene has been built and all its objects have been created. Their components start in the next frame.
    /// </summary>
    public Signal<Action<Scene>> Loaded { get; } = new();

    /// <summary>Raised when a scene and its objects have been destroyed.</summary>
    public Signal<Action<Scene>> Unloaded { get; } = new();

    public Listing<Scene> Open => new(_open);

    /// <summary>The scene for objects that must outlive the other scenes. It isn't listed in <see cref="Open"/>.</summary>
    public Scene Persistent { get; }

    public void Add(string name, Action<Scene> build, Func<IEnumerator<Wait>>? prepare = null)
    {
        if (!_known.TryAdd(name, (build, prepare))) throw new ArgumentException($"There are two scenes \"{name}\".", nameof(name));
    }

    /// <summary>Loads a scene in place of the open ones, or beside them.</summary>
    /// <param name="name">The scene's name.</param>
    /// <param name="beside">Whether the open scenes stay.</param>
    /// <param name="hold">Whether the scene only opens after <see cref="SceneLoad.Release"/> was called.</param>
    public SceneLoad Load(string name, bool beside = false, bool hold = false)
    {
        if (!_known.TryGetValue(name, out var scene)) throw new KeyNotFoundException($"There is no scene \"{name}\".");
        var load = new SceneLoad(name, beside, hold);
        _loads.Add(load);
        if (!beside) load.Number = _host.Art.PrepareScene();
        _host.CurrentAction?.Await(load);
        if (scene.Prepare is { } prepare) load.Preparation = _host.Routines.Start(Persistent.Root, prepare());
        return load;
    }

    public void Unload(Scene scene)
    {
        if (!_open.Remove(scene)) return;
        scene.Root.DestroyNow();
        Guard(Unloaded.Listeners, scene);
    }

    internal void SwitchReady()
    {
        // Nothing refers to the previous scene any more, so its memory can be freed. The new scene is still covered, so the player doesn't
        // see that this frame takes longer.
        if (_hasSwitched && _host.Options.Window is not null)
            GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive, blocking: true, compacting: true);
        _hasSwitched = false;
        _loads.RemoveAll(static load => load.IsCancelled);
        // Open one scene at a time and in order, because building a scene may load another. A load that is on hold doesn't block later
        // ones.
        while (_loads.Find(static load => !load.IsHeld) is { IsReady: true } load)
        {
            _loads.Remove(load);
            Switch(load);
        }
    }

    void Switch(SceneLoad load)
    {
        if (!load.IsBeside)
        {
            while (_open.Count > 0) Unload(_open[^1]);
            _host.Art.OpenScene(load.Number);
            _host.Sound.Tidy();
            _hasSwitched = true;
        }

        var scene = new Scene(_host, load.Name);
        _open.Add(scene);
        scene.Root.BecomeRoot();
        Guard(_known[load.Name].Build, scene);
        load.Finish(scene);
        Guard(Loaded.Listeners, scene);
    }

    void Guard(Action<Scene>? tell, Scene scene)
    {
        try { tell?.Invoke(scene); }
        catch (Exception error) { _host.Report(error, scene.Name); }
    }
}

/// <summary>A scene that is being loaded.</summary>
public sealed class SceneLoad : IPending
{
    internal SceneLoad(string name, bool beside, bool hold)
    {
        Name = name;
        IsBeside = beside;
        IsHeld = hold;
    }

    public string Name { get; }

    /// <summary>Whether everything is prepared, so that the scene can open.</summary>
    public bool IsReady => Preparation is null or { IsDone: true };

    public bool IsDone => Scene is not null || IsCancelled;

    /// <summary>The scene, once it is open.</summary>
    public Scene? Scene { get; private set; }

    internal bool IsBeside { get; }

    internal bool IsHeld { get; private set; }

    internal bool IsCancelled { get; private set; }

    internal Routine? Preparation { get; set; }

    /// <summary>
    /// The scene's number in <see cref="Art"/>. Once the scene is open, pictures that only earlier scenes needed can be unloaded.
    /// </summary>
    internal int Number { get; set; }

    /// <summary>Opens the scene as soon as it is ready, if it was loaded with <c>hold</c>.</summary>
    public void Release() => IsHeld = false;

    /// <summary>Cancels the load, unless the scene is open already.</summary>
    public void Cancel()
    {
        if (IsDone) return;
        IsCancelled = true;
        Preparation?.Stop();
    }

    internal void Finish(Scene scene) => Scene = scene;
}
