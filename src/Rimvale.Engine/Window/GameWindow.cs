using System.Diagnostics;
using System.Runtime.InteropServices;
using Microsoft.Xna.Framework;
using Microsoft.Xna.Framework.Graphics;

namespace Rimvale.Engine;

/// <summary>The native window in which a host runs.</summary>
public sealed class GameWindow : Game
{
    readonly Host _host;
    readonly GraphicsDeviceManager _graphics;
    readonly Speakers _speakers = new();
    readonly WindowInput _input;
    readonly StallDetector _stalls = new();
    readonly PosixSignalRegistration[] _signals;
    volatile bool _isToldToEnd;

    /// <summary>The <see cref="Clock.MonotonicNow"/> of the last frame.</summary>
    TimeSpan _lastFrame;
    long _lastPicture;
    bool _wasMaximized;

    /// <summary>Whether the screen is kept from switching off. SDL does that from the start.</summary>
    bool _keepsScreenOn = true;

    /// <summary>The window's last position and size while it was neither full screen nor maximised.</summary>
    Rectangle? _lastWindow;
    Renderer? _renderer;

    /// <summary>The caret's last position that SDL knows, in pixels of the window.</summary>
    (int X, int Y, int Height) _caret;

    public GameWindow(Host host, string title, int width = 1280, int height = 720, bool isFullScreen = false)
    {
        _host = host;
        _graphics = new GraphicsDeviceManager(this)
        {
            GraphicsProfile = GraphicsProfile.HiDef,
            PreferredBackBufferWidth = width,
            PreferredBackBufferHeight = height,
            PreferredDepthStencilFormat = DepthFormat.Depth24Stencil8,
            SynchronizeWithVerticalRetrace = true,
            IsFullScreen = isFullScreen,
            // Use a window without a border for full screen. It switches at once, and lets other programs come to the front.
            HardwareModeSwitch = false,
        };
        IsFixedTimeStep = false;
        MaxElapsedTime = StallDetector.LongestFrame;
        InactiveSleepTime = TimeSpan.Zero;
        IsMouseVisible = true;
        Window.Title = title;
        Window.AllowUserResizing = true;

        Sdl.EnableInputMethods();
        _input = new WindowInput(host, () => new(Window.ClientBounds.Width, Window.ClientBounds.Height));
        host.Input.Clipboard = new SystemClipboard();
        host.Sound.Speakers = _speakers;
        host.Notices.Desktop = new SystemDesktop(notice =>
        {
            host.Notices.Click(notice);
            host.WantsToBeInFront = true;
        });
        _signals =
        [
            PosixSignalRegistration.Create(PosixSignal.SIGINT, EndByItself),
            PosixSignalRegistration.Create(PosixSignal.SIGTERM, EndByItself),
            PosixSignalRegistration.Create(PosixSignal.SIGHUP, EndByItself),
        ];
        _lastFrame = host.Clock.MonotonicNow;
    }

    /// <summary>
    /// Whether there is a screen to show the window on. A remote shell has none, and neither does a session that has ended.
    /// </summary>
    public static bool HasScreen => Sdl.HasScreen;

    /// <summary>Whether the window could be opened. That needs OpenGL.</summary>
    public bool HasGraphics { get; private set; }

    /// <summary>Returns the size of a window that fills most of the desktop, in pixels. The task bar stays visible.</summary>
    public static (int Width, int Height) FindSize()
    {
        const float share = 0.9f;
        if (Sdl.FindUsableArea() is not { } area) return (1280, 720);
        var height = share * Math.Min(area.Height, area.Width * View.Size.Y / View.Size.X);
        return ((int)(height * View.Size.X / View.Size.Y), (int)height);
    }

    /// <summary>Tells the player why the game can't run, whether it has a window or not, and waits until they have read it.</summary>
    public static void ShowError(string title, string text)
    {
        const uint error = 0x10;
        Console.Error.WriteLine(text);
        _ = Sdl.ShowMessage(error, title, text, 0);
    }

    protected override void Update(GameTime gameTime)
    {
        if (Sdl.IsMinimized(Window.Handle))
        {
            _host.Pause();
            _host.TickInBackground((float)gameTime.ElapsedGameTime.TotalSeconds);
            if (_host.WantsToBeInFront) Sdl.Restore(Window.Handle);
            SuppressDraw();
            Thread.Sleep(50);
        }
        else
        {
            if (_host.WantsToBeInFront) Sdl.Raise(Window.Handle);
            _host.WantsToBeInFront = false;
            _host.Resume();
            // The player sees the game itself now, so its notifications aren't needed any more.
            if (IsActive && !_host.IsInFront) _host.Notices.Clear();
            _host.IsInFront = IsActive;
            _input.Frame();
            Frame((float)gameTime.ElapsedGameTime.TotalSeconds);
        }
        _lastFrame = _host.Clock.MonotonicNow;
        if (_host.HasQuit || _isToldToEnd) Exit();
    }

    protected override void LoadContent()
    {
        if (!_graphics.IsFullScreen) MoveToMiddle();
        // MonoGame opens every window at 800 × 480 and then resizes it. The graphics card keeps drawing at the old size until a first frame
        // has been shown, so show an empty one.
        GraphicsDevice.Clear(Microsoft.Xna.Framework.Color.Black);
        GraphicsDevice.Present();
        _renderer = new Renderer(_host, GraphicsDevice);
        HasGraphics = true;
    }

    protected override void Draw(GameTime gameTime) => _renderer!.Draw();

    protected override void EndDraw()
    {
        // EndDraw shows the new frame. Without it, the window keeps showing the last one.
        if (!_host.KeepsPicture) base.EndDraw();
        KeepPace();
    }

    protected override void OnExiting(object sender, ExitingEventArgs args)
    {
        _host.Quit();
        base.OnExiting(sender, args);
    }

    protected override void Dispose(bool disposing)
    {
        if (disposing)
        {
            foreach (var signal in _signals) signal.Dispose();
            _input.Dispose();
            _renderer?.Dispose();
            _host.Sound.StopAll();
            _host.Sound.Speakers = null;
            _speakers.Dispose();
            _host.Notices.Clear();
            _host.Notices.Desktop = null;
        }
        base.Dispose(disposing);
    }

    void Frame(float seconds)
    {
        if (_stalls.IsStall(_host.Clock.MonotonicNow - _lastFrame))
        {
            // The computer doesn't announce that it will sleep, so the game only learns of the pause afterwards, together with its end. A
            // match may then have to catch up with the opponent.
            _host.Pause(since: _lastFrame);
            _host.Resume();
            seconds = 0;
        }
        var bounds = Window.ClientBounds;
        if (!_graphics.IsFullScreen && !Sdl.IsMaximized(Window.Handle)) _lastWindow = bounds;
        _host.FitView(bounds.Width, bounds.Height);
        _host.Frame(seconds);
        PlaceInputMethod();
        if (_host.Input.WasPressed(Key.F11)) SwitchFullScreen();
        if (_keepsScreenOn == _host.KeepsScreenOn) return;
        _keepsScreenOn = _host.KeepsScreenOn;
        if (_keepsScreenOn) Sdl.DisableScreenSaver();
        else Sdl.EnableScreenSaver();
    }

    /// <summary>Tells the input method where the caret is, so that its list of words opens there.</summary>
    void PlaceInputMethod()
    {
        if (_host.Focus.Current is not TextField { Object.IsDestroyed: false } field) return;
        var (top, bottom) = field.FindCaretEnds();
        var (from, to) = (_host.View.ToPixel(top), _host.View.ToPixel(bottom));
        var caret = ((int)from.X, (int)from.Y, Math.Max(1, (int)(to.Y - from.Y)));
        if (caret == _caret) return;
        _caret = caret;
        Sdl.SetTextArea(_caret.X, _caret.Y, 1, _caret.Height);
    }

    /// <summary>Moves the window with its title bar to the middle of the desktop's usable area. MonoGame ignores the task bar.</summary>
    void MoveToMiddle()
    {
        if (Sdl.FindUsableArea(Window.Handle) is not { } area) return;
        var (top, bottom) = Sdl.GetBorders(Window.Handle);
        var size = Window.ClientBounds;
        Window.Position = new(
            area.X + Math.Max(0, (area.Width - size.Width) / 2),
            area.Y + top + Math.Max(0, (area.Height - top - size.Height - bottom) / 2));
    }

    /// <summary>Switches to full screen, or back to the window as the player left it.</summary>
    void SwitchFullScreen()
    {
        if (!_graphics.IsFullScreen) _wasMaximized = Sdl.IsMaximized(Window.Handle);
        if (_lastWindow is { } last) (_graphics.PreferredBackBufferWidth, _graphics.PreferredBackBufferHeight) = (last.Width, last.Height);
        _graphics.ToggleFullScreen();
        if (_graphics.IsFullScreen) return;
        if (_lastWindow is { } place) Window.Position = place.Location;
        if (_wasMaximized) Sdl.Maximize(Window.Handle);
    }

    /// <summary>Called when the player logs off or ends the program from a console. The game still gets time to save.</summary>
    void EndByItself(PosixSignalContext signal)
    {
        signal.Cancel = true;
        _isToldToEnd = true;
    }

    /// <summary>
    /// Waits until three quarters of a frame's time have passed. The rest is up to the screen, which shows the next frame at its own rate.
    /// If the game tried to meet the exact time too, it would stutter.
    /// </summary>
    void KeepPace()
    {
        var left = 0.75 / _host.FrameRate - Stopwatch.GetElapsedTime(_lastPicture).TotalSeconds;
        if (left > 0) Thread.Sleep(TimeSpan.FromSeconds(left));
        _lastPicture = Stopwatch.GetTimestamp();
    }

    sealed class SystemClipboard : Clipboard
    {
        public override string Text
        {
            get => Sdl.ClipboardText;
            set => Sdl.ClipboardText = value;
        }
    }
}
