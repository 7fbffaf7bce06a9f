namespace Rimvale.Engine;

/// <summary>
/// The host that a game runs in: it owns everything there is one of, and runs the frames. It needs no window; a test
/// makes one and calls <see cref="Frame"/> as often as it likes.
/// </summary>
public sealed class Host : IDisposable
{
    readonly List<SceneObject> _doomed = [];

    public Host(HostOptions? options = null)
    {
        Options = options ?? new HostOptions();
        Clock = new Clock(Options.Wall);
        Random = Options.Seed is { } seed ? new Random(seed) : new Random();
        Scenes = new Scenes(this);
        Pointers = new Pointers(this);
        Layouts = new Layouts(this);
        Scenes.Kept.Root.BecomeRoot();
    }

    public HostOptions Options { get; }

    public Clock Clock { get; }

    /// <summary>The game's dice. With a seed in the options, they fall alike each time.</summary>
    public Random Random { get; }

    public Templates Templates { get; } = new();

    public Scenes Scenes { get; }

    public Routines Routines { get; } = new();

    public Tweens Tweens { get; } = new();

    public Pointers Pointers { get; }

    public Layouts Layouts { get; }

    internal FrameCallbacks Frames { get; } = new();

    /// <summary>The physics worlds that are live.</summary>
    internal List<PhysicsWorld> Worlds { get; } = [];

    /// <summary>Counts up when objects came, went, were switched or changed their order.</summary>
    internal int TreeVersion { get; private set; }

    /// <summary>Runs one frame, all but the drawing. This is the order of everything that happens in the game.</summary>
    public void Frame(float realSeconds)
    {
        Clock.Advance(realSeconds);
        StepWorlds();
        Frames.RunFrame();
        Routines.Resume(atFrameEnd: false);
        Tweens.Frame(Clock);
        Frames.RunLateFrame();
        Layouts.Arrange();
        Routines.Resume(atFrameEnd: true);
        DestroyDoomed();
        Scenes.SwitchReady();
    }

    /// <summary>The first component of this type in the open scenes and among the kept objects.</summary>
    public T? Find<T>() where T : class
    {
        foreach (var scene in Scenes.Open)
            if (scene.Root.FindBelow<T>() is { } found)
                return found;
        return Scenes.Kept.Root.FindBelow<T>();
    }

    public void Dispose()
    {
        while (Scenes.Open.Count > 0) Scenes.Unload(Scenes.Open[^1]);
        Scenes.Kept.Root.DestroyNow();
    }

    internal void TreeChanged() => TreeVersion++;

    internal void DestroyAtFrameEnd(SceneObject doomed) => _doomed.Add(doomed);

    /// <summary>Takes an error out of game code: the log has it and play goes on, but a test shall hear of it.</summary>
    internal void Report(Exception error, object source)
    {
        if (Options.ThrowErrors) throw new InvalidOperationException($"\"{source}\" failed: {error.Message}", error);
        Log.Error($"\"{source}\" failed: {error}");
    }

    void StepWorlds()
    {
        for (var i = 0; i < Worlds.Count;)
        {
            var world = Worlds[i];
            world.RunFrame();
            // What meets in a world may end it.
            if (i < Worlds.Count && Worlds[i] == world) i++;
        }
    }

    void DestroyDoomed()
    {
        // What is destroyed may doom others, and they go in the same frame.
        for (var i = 0; i < _doomed.Count; i++) _doomed[i].DestroyNow();
        _doomed.Clear();
    }
}

public sealed record HostOptions
{
    /// <summary>The clock on the wall, which tests replace.</summary>
    public TimeProvider Wall { get; init; } = TimeProvider.System;

    public int? Seed { get; init; }

    /// <summary>Whether an error in game code is thrown on instead of written to the log. For tests.</summary>
    public bool ThrowErrors { get; init; }

    /// <summary>The read-only folder with what ships with the game.</summary>
    public string ContentFolder { get; init; } = Path.Combine(AppContext.BaseDirectory, "content");

    /// <summary>The player's own folder.</summary>
    public string DataFolder { get; init; } =
        Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData), "Rimvale");
}
