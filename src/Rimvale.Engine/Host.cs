using System.Globalization;

namespace Rimvale.Engine;

/// <summary>
/// The root of a running game. It owns the engine's single instances, such as the clock, the input and the scenes, and runs the frames. It
/// needs no window: tests create a host and call <see cref="Frame"/> themselves.
/// </summary>
public sealed class Host : IDisposable
{
    readonly List<SceneObject> _doomed = [];
    readonly Dictionary<Type, Component> _only = [];
    TimeSpan _pausedAt;
    volatile bool _isCalled;
    volatile string? _openedLink;

    public Host(HostOptions? options = null)
    {
        Options = options ?? new HostOptions();
        Clock = new Clock(Options.WallClock);
        Files = new Files(Options.ContentFolder, Options.PlayerFolder);
        Settings = new Settings(Files.Player);
        Notices = new DesktopNotices(Clock);
        if (Options.Window is var (width, height)) View.Fit(width, height);
        Art = new Art(Files.Content, Options.Window is null ? null : View.PixelsPerPoint, Options.ThrowErrors);
        Random = Options.Seed is { } seed ? new Random(seed) : new Random();
        Scenes = new Scenes(this);
        Pointers = new Pointers(this);
        Focus = new Focus(this);
        Layouts = new Layouts(this);
        Scenes.Persistent.Root.BecomeRoot();
    }

    public HostOptions Options { get; }

    public Clock Clock { get; }

    public View View { get; } = new();

    public Input Input { get; } = new();

    public Sound Sound { get; } = new();

    public Files Files { get; }

    public Settings Settings { get; }

    /// <summary>The notifications that the game shows on the desktop.</summary>
    public DesktopNotices Notices { get; }

    public Art Art { get; }

    /// <summary>The game's random number generator. With a seed in the options, it returns the same numbers in each run.</summary>
    public Random Random { get; }

    public Templates Templates { get; } = new();

    public Scenes Scenes { get; }

    public Routines Routines { get; } = new();

    public Tweens Tweens { get; } = new();

    public Pointers Pointers { get; }

    public Focus Focus { get; }

    public Layouts Layouts { get; }

    /// <summary>The target frame rate, in frames per second. The actual rate also depends on the screen's refresh rate.</summary>
    public int FrameRate { get; set; } = 60;

    /// <summary>Whether the screen stays on while the player does nothing.</summary>
    public bool KeepsScreenOn { get; set; }

    /// <summary>Whether the window keeps showing its last frame. New frames are still drawn, but not presented.</summary>
    public bool KeepsPicture { get; set; }

    /// <summary>
    /// The action that is being carried out, or null. Work that takes longer is registered with <see cref="PlayerAction.Await"/>, so that
    /// the action lasts until the work is done.
    /// </summary>
    public PlayerAction? CurrentAction { get; internal set; }

    /// <summary>Whether the game is in the background: its window is minimised, or the machine sleeps.</summary>
    public bool IsPaused { get; private set; }

    /// <summary>
    /// Raised while the window is minimised and no frames run, with the real seconds since the last tick. The game's clock stands still.
    /// </summary>
    public Signal<Action<float>> BackgroundTick { get; } = new();

    /// <summary>
    /// Whether the game's window is active. The game also runs behind other windows: only desktop notifications depend on this.
    /// </summary>
    public bool IsInFront
    {
        get => field && !IsPaused;
        internal set;
    } = true;

    /// <summary>Whether the game is about to end, because <see cref="Quit"/> was called.</summary>
    public bool HasQuit { get; private set; }

    /// <summary>The message for the player if <see cref="Fail"/> has ended the game, otherwise null.</summary>
    public string? Failure { get; private set; }

    /// <summary>
    /// Whether the window should come to the front, because the player clicked a notification or started the game again. Any thread can set
    /// this.
    /// </summary>
    public bool WantsToBeInFront
    {
        get => _isCalled;
        set => _isCalled = value;
    }

    /// <summary>The link that the player opened last. The game sets it to null when it handles the link. Any thread can set this.</summary>
    public string? OpenedLink
    {
        get => _openedLink;
        set => _openedLink = value;
    }

    internal FrameCallbacks Frames { get; } = new();

    /// <summary>The active physics worlds.</summary>
    internal List<PhysicsWorld> Worlds { get; } = [];

    /// <summary>Incremented whenever the object tree or the drawing order may have changed.</summary>
    internal int TreeVersion { get; private set; }

    /// <summary>Runs one frame without drawing it. The calls below define the order of everything that happens in a frame.</summary>
    public void Frame(float realSeconds)
    {
        Clock.Advance(realSeconds);
        Notices.Frame();
        Input.Frame();
        Pointers.Frame();
        Focus.Frame();
        StepWorlds();
        Frames.RunFrame();
        Routines.Resume(atFrameEnd: false);
        Tweens.Frame(Clock);
        Frames.RunLateFrame();
        Layouts.Arrange();
        Focus.LateFrame();
        Routines.Resume(atFrameEnd: true);
        DestroyDoomed();
        Scenes.SwitchReady();
        Sound.Frame(Clock.RealDelta);
        Settings.Save();
    }

    /// <summary>
    /// Shows the notifications that are due, and raises <see cref="BackgroundTick"/>. The window calls this instead of <see cref="Frame"/>
    /// while it is minimised.
    /// </summary>
    public void TickInBackground(float seconds)
    {
        Notices.ShowDue();
        BackgroundTick.Listeners?.Invoke(seconds);
    }

    /// <summary>Pauses the game, as when its window is minimised. Called by the window and by tests.</summary>
    public void Pause() => Pause(Clock.MonotonicNow);

    /// <summary>Brings the game back from the background.</summary>
    public void Resume()
    {
        if (!IsPaused) return;
        IsPaused = false;
        var away = Clock.MonotonicNow - _pausedAt;
        Tell(component => component.Resume(away));
    }

    /// <summary>Ends the game after this frame. Before this returns, all active components are notified.</summary>
    public void Quit()
    {
        if (HasQuit) return;
        HasQuit = true;
        Tell(static component => component.Quit());
    }

    /// <summary>Ends the game because it can't continue safely. The player is shown the reason.</summary>
    public void Fail(string reason)
    {
        Log.Error(reason);
        Failure ??= reason;
        Quit();
    }

    /// <summary>
    /// Runs an action as the <see cref="CurrentAction"/>. The returned object is done when everything that the action has registered with
    /// it is done.
    /// </summary>
    /// <param name="from">The object that the player pressed, or null for that of the current action.</param>
    public PlayerAction RunPlayerAction(Action action, SceneObject? from = null)
    {
        var before = CurrentAction;
        var playerAction = CurrentAction = new() { From = from ?? before?.From };
        before?.Await(playerAction);
        try { action(); }
        finally { CurrentAction = before; }
        return playerAction;
    }

    /// <summary>Returns the game's only component of this type, which outlives the scenes. Creates it if there is none.</summary>
    public T GetOrAddSingleton<T>() where T : Component, new()
    {
        if (_only.TryGetValue(typeof(T), out var found) && !found.IsDestroyed) return (T)found;
        var made = new T();
        _only[typeof(T)] = made;
        return Scenes.Persistent.Root.Add(typeof(T).Name).Add(made);
    }

    /// <summary>Returns the first component of this type in the open scenes, or else among the persistent objects.</summary>
    public T? Find<T>() where T : class
    {
        foreach (var scene in Scenes.Open)
            if (scene.Root.FindBelow<T>() is { } found)
                return found;
        return Scenes.Persistent.Root.FindBelow<T>();
    }

    public void Dispose()
    {
        while (Scenes.Open.Count > 0) Scenes.Unload(Scenes.Open[^1]);
        Scenes.Persistent.Root.DestroyNow();
        Sound.StopAll();
        Settings.Save();
        Files.Dispose();
    }

    /// <summary>Fits the view into the window. Call this before each frame.</summary>
    internal void FitView(int windowWidth, int windowHeight)
    {
        // A new size moves the view under the pointer, which would change the aim of a ball that the player is pulling.
        if (View.Fit(windowWidth, windowHeight)) Input.CancelTouches();
    }

    /// <param name="since">The <see cref="Clock.MonotonicNow"/> at which the pause began.</param>
    internal void Pause(TimeSpan since)
    {
        if (IsPaused) return;
        IsPaused = true;
        _pausedAt = since;
        Input.CancelAll();
        Sound.Frame(0, isPaused: true);
        Tell(static component => component.Pause());
        Settings.Save();
    }

    internal void TreeChanged() => TreeVersion++;

    internal void DestroyAtFrameEnd(SceneObject doomed) => _doomed.Add(doomed);

    /// <summary>Whether an object will be destroyed at the end of this frame.</summary>
    internal bool IsDoomed(SceneObject it)
    {
        foreach (var doomed in _doomed)
            if (Focus.IsWithin(it, doomed))
                return true;
        return false;
    }

    /// <summary>
    /// Logs an exception from game code, so that the game can go on. With <see cref="HostOptions.ThrowErrors"/>, it is thrown instead.
    /// </summary>
    internal void Report(Exception error, object source)
    {
        if (Options.ThrowErrors) throw new InvalidOperationException($"\"{source}\" failed: {error.Message}", error);
        Log.Error($"\"{source}\" failed: {error}");
    }

    /// <summary>
    /// Logs a fault that the developers must fix, such as a missing text. With <see cref="HostOptions.ThrowErrors"/>, it is thrown instead.
    /// </summary>
    public void Complain(string fault)
    {
        if (Options.ThrowErrors) throw new InvalidOperationException(fault);
        Log.Error(fault);
    }

    /// <summary>Calls a rarely used callback on all active components.</summary>
    void Tell(Action<Component> tell)
    {
        var components = new List<Component>();
        Scenes.Persistent.Root.CollectBelow(components);
        foreach (var scene in Scenes.Open) scene.Root.CollectBelow(components);
        foreach (var component in components)
            if (component.IsActiveInHierarchy)
                tell(component);
    }

    void StepWorlds()
    {
        for (var i = 0; i < Worlds.Count;)
        {
            var world = Worlds[i];
            world.RunFrame();
            // A collision callback may have removed the world from the list.
            if (i < Worlds.Count && Worlds[i] == world) i++;
        }
    }

    void DestroyDoomed()
    {
        // Destroying an object can add others to the list. They are destroyed in the same frame.
        for (var i = 0; i < _doomed.Count; i++)
        {
            Focus.BeforeDestroy(_doomed[i]);
            _doomed[i].DestroyNow();
        }
        _doomed.Clear();
    }
}

public sealed record HostOptions
{
    /// <summary>Options for tests and simulated matches: every run is the same, and errors are thrown instead of logged.</summary>
    public static HostOptions Headless => new()
    {
        WallClock = new SteppedTime(new DateTimeOffset(2026, 1, 5, 12, 0, 0, TimeSpan.Zero)),
        Seed = 1,
        Language = CultureInfo.InvariantCulture,
        Country = "",
        ThrowErrors = true,
    };

    public const string DefaultSortingLayer = "Default";

    /// <summary>The names of the sorting layers, from the back to the front.</summary>
    public IReadOnlyList<string> SortingLayers { get; init; } = [DefaultSortingLayer];

    /// <summary>The size of a picture's point in world units. The game's view is 1920 points wide.</summary>
    public float UnitsPerPoint { get; init; } = 1;

    /// <summary>Creates the frame that marks the control with the keyboard focus, as a child of the given object.</summary>
    public Func<SceneObject, Area>? FocusRing { get; init; }

    /// <summary>
    /// The size that the game's window will have, in pixels, so that pictures can be rendered while it opens. Null if there is no window.
    /// </summary>
    public (int Width, int Height)? Window { get; init; }

    /// <summary>The source of the current date and time, and of <see cref="Clock.MonotonicNow"/>. Tests replace it.</summary>
    public TimeProvider WallClock { get; init; } = new SystemTime();

    public int? Seed { get; init; }

    /// <summary>The system's language. Tests run in English.</summary>
    public CultureInfo Language { get; init; } = CultureInfo.CurrentUICulture;

    /// <summary>
    /// The two-letter code of the country that is set on the machine, or an empty text if there is none. It must be read before the game
    /// changes the current culture to that of its texts.
    /// </summary>
    public string Country { get; init; } =
        CultureInfo.CurrentCulture.Name is not "" && RegionInfo.CurrentRegion.TwoLetterISORegionName is { Length: 2 } code ? code : "";

    /// <summary>Whether errors in game code are thrown instead of logged. For tests.</summary>
    public bool ThrowErrors { get; init; }

    /// <summary>The read-only folder with the files that ship with the game.</summary>
    public string ContentFolder { get; init; } = Files.FindContent();

    /// <summary>The folder that the game writes to. If null, a temporary folder is used, which is deleted with the host.</summary>
    public string? PlayerFolder { get; init; }
}
