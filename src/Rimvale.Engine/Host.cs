using System.Globalization;

namespace Rimvale.Engine;

/// <summary>
/// The host that a game runs in: it owns everything there is one of, and runs the frames. It needs no window; a test
/// makes one and calls <see cref="Frame"/> as often as it likes.
/// </summary>
public sealed class Host : IDisposable
{
    readonly List<SceneObject> _doomed = [];
    readonly Dictionary<Type, Component> _only = [];
    DateTimeOffset _pausedAt;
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

    /// <summary>What the game says on the desktop while it is in the background.</summary>
    public DesktopNotices Notices { get; }

    public Art Art { get; }

    /// <summary>The game's dice. With a seed in the options, they fall alike each time.</summary>
    public Random Random { get; }

    public Templates Templates { get; } = new();

    public Scenes Scenes { get; }

    public Routines Routines { get; } = new();

    public Tweens Tweens { get; } = new();

    public Pointers Pointers { get; }

    public Focus Focus { get; }

    public Layouts Layouts { get; }

    /// <summary>How many frames a second the game wants. The screen's own rhythm decides how near it gets.</summary>
    public int FrameRate { get; set; } = 60;

    /// <summary>Whether the screen stays on although nobody touches anything.</summary>
    public bool KeepsScreenOn { get; set; }

    /// <summary>Whether the window goes on showing its last picture, while the next ones are drawn unseen.</summary>
    public bool KeepsPicture { get; set; }

    /// <summary>What is being done for the player at this moment, if anything. Whatever takes time or needs an answer tells it.</summary>
    public PlayerAction? CurrentAction { get; internal set; }

    /// <summary>Whether the game is in the background: its window is minimised, or the machine sleeps.</summary>
    public bool IsPaused { get; private set; }

    /// <summary>The game's clock stands still, and so many real seconds have passed.</summary>
    public Signal<Action<float>> BackgroundTick { get; } = new();

    /// <summary>Whether the player looks at the game: its window is neither minimised nor behind another one. Nothing but notices depends on it.</summary>
    public bool IsInFront
    {
        get => field && !IsPaused;
        internal set;
    } = true;

    /// <summary>Whether the game has been told that it ends.</summary>
    public bool HasQuit { get; private set; }

    /// <summary>Why the game ended by itself, for the player to read; nothing when they wanted it to.</summary>
    public string? Failure { get; private set; }

    /// <summary>
    /// Whether the player calls for the window from elsewhere: they clicked a notice, or started the game once more. Any thread may say so, and the window
    /// comes to the front.
    /// </summary>
    public bool IsCalled
    {
        get => _isCalled;
        set => _isCalled = value;
    }

    /// <summary>The link with which the player came last, until the game takes it from here. Any thread may bring one.</summary>
    public string? OpenedLink
    {
        get => _openedLink;
        set => _openedLink = value;
    }

    internal FrameCallbacks Frames { get; } = new();

    /// <summary>The physics worlds that are live.</summary>
    internal List<PhysicsWorld> Worlds { get; } = [];

    /// <summary>Counts up when objects came, went, were switched or changed their order.</summary>
    internal int TreeVersion { get; private set; }

    /// <summary>Runs one frame, all but the drawing. This is the order of everything that happens in the game.</summary>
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

    /// <summary>Some seconds have passed in which the window was minimised. Whoever must still hear the world listens to <see cref="BackgroundTick"/>.</summary>
    public void TickInBackground(float seconds)
    {
        Notices.ShowDue();
        BackgroundTick.Tell?.Invoke(seconds);
    }

    /// <summary>Sends the game to the background. The window does this, and tests.</summary>
    public void Pause() => Pause(Clock.UtcNow);

    /// <summary>Brings the game back from the background.</summary>
    public void Resume()
    {
        if (!IsPaused) return;
        IsPaused = false;
        var away = Clock.UtcNow - _pausedAt;
        Tell(component => component.Resume(away));
    }

    /// <summary>Ends the game after this frame. Everybody hears of it before this returns.</summary>
    public void Quit()
    {
        if (HasQuit) return;
        HasQuit = true;
        Tell(static component => component.Quit());
    }

    /// <summary>Ends the game because it can't go on without harm. The player is told why.</summary>
    public void Fail(string reason)
    {
        Log.Error(reason);
        Failure ??= reason;
        Quit();
    }

    /// <summary>Does something for the player, and answers what waits for all that comes of it.</summary>
    /// <param name="from">What they pressed.</param>
    public PlayerAction RunPlayerAction(Action action, SceneObject? from = null)
    {
        var before = CurrentAction;
        var playerAction = CurrentAction = new() { From = from ?? before?.From };
        before?.Await(playerAction);
        try { action(); }
        finally { CurrentAction = before; }
        return playerAction;
    }

    /// <summary>The game's one component of a kind, which outlives the scenes. Who asks for it first makes it.</summary>
    public T GetOrAddSingleton<T>() where T : Component, new()
    {
        if (_only.TryGetValue(typeof(T), out var found) && !found.IsDestroyed) return (T)found;
        var made = new T();
        _only[typeof(T)] = made;
        return Scenes.Persistent.Root.Add(typeof(T).Name).Add(made);
    }

    /// <summary>The first component of this type in the open scenes and among the kept objects.</summary>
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

    internal void Pause(DateTimeOffset since)
    {
        if (IsPaused) return;
        IsPaused = true;
        _pausedAt = since;
        Input.LetGo();
        Sound.Frame(0, isPaused: true);
        Tell(static component => component.Pause());
        Settings.Save();
    }

    internal void TreeChanged() => TreeVersion++;

    internal void DestroyAtFrameEnd(SceneObject doomed) => _doomed.Add(doomed);

    /// <summary>Takes an error out of game code: the log has it and play goes on, but a test shall hear of it.</summary>
    internal void Report(Exception error, object source)
    {
        if (Options.ThrowErrors) throw new InvalidOperationException($"\"{source}\" failed: {error.Message}", error);
        Log.Error($"\"{source}\" failed: {error}");
    }

    /// <summary>Tells the game's makers of something to mend, such as a text that isn't there: the log has it, and a test fails.</summary>
    public void Complain(string fault)
    {
        if (Options.ThrowErrors) throw new InvalidOperationException(fault);
        Log.Error(fault);
    }

    /// <summary>Tells all live components something that seldom happens.</summary>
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
    /// <summary>For tests: every run is the same, and no error is passed over.</summary>
    public static HostOptions Headless => new()
    {
        WallClock = new SteppedTime(new DateTimeOffset(2026, 1, 5, 12, 0, 0, TimeSpan.Zero)),
        Seed = 1,
        Language = CultureInfo.InvariantCulture,
        ThrowErrors = true,
    };

    /// <summary>The sorting layer of everything that isn't put on another one.</summary>
    public const string DefaultSortingLayer = "Default";

    /// <summary>The names of the sorting layers, from the back to the front.</summary>
    public IReadOnlyList<string> SortingLayers { get; init; } = [DefaultSortingLayer];

    /// <summary>How large a point of a picture is in the world. A screen is 1920 points wide.</summary>
    public float UnitsPerPoint { get; init; } = 1;

    /// <summary>Makes what is seen around the control that the keyboard speaks to, below an object.</summary>
    public Func<SceneObject, Area>? FocusRing { get; init; }

    /// <summary>
    /// The size in pixels that the game's window will have, if there is one, so that pictures can be made ready while it opens.
    /// </summary>
    public (int Width, int Height)? Window { get; init; }

    /// <summary>The clock on the wall, which tests replace.</summary>
    public TimeProvider WallClock { get; init; } = TimeProvider.System;

    public int? Seed { get; init; }

    /// <summary>The language of the machine. Tests speak English.</summary>
    public CultureInfo Language { get; init; } = CultureInfo.CurrentUICulture;

    /// <summary>Whether an error in game code is thrown on instead of written to the log. For tests.</summary>
    public bool ThrowErrors { get; init; }

    /// <summary>The read-only folder with what ships with the game.</summary>
    public string ContentFolder { get; init; } = Files.FindContent();

    /// <summary>The folder that the game writes to. Without one, what is written is gone with the host.</summary>
    public string? PlayerFolder { get; init; }
}
