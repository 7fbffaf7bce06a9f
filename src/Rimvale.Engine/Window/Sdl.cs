using System.Runtime.InteropServices;

namespace Rimvale.Engine;

/// <summary>The functions of SDL, MonoGame's window library, that the game needs and MonoGame doesn't offer.</summary>
static unsafe partial class Sdl
{
    const string Library = "SDL2";

    static Sdl() => NativeLibrary.SetDllImportResolver(typeof(Sdl).Assembly, static (name, assembly, search) =>
    {
        if (name != Library) return 0;
        // Load the same file as MonoGame. A second copy of the library wouldn't know the game's window.
        var file = OperatingSystem.IsWindows() ? "SDL2.dll" : OperatingSystem.IsMacOS() ? "libSDL2-2.0.0.dylib" : "libSDL2-2.0.so.0";
        return NativeLibrary.Load(file, assembly, search);
    });

    /// <summary>
    /// Whether SDL thinks that the left mouse button is pressed. It doesn't notice if the button is released while the window is minimised.
    /// </summary>
    public static bool KnowsMouseDown => (GetMouseState(out _, out _) & 1) != 0;

    /// <summary>Whether the left mouse button is really pressed, according to the desktop.</summary>
    public static bool IsMouseDown => (GetGlobalMouseState(out _, out _) & 1) != 0;

    public static string ClipboardText
    {
        get => TakeText(GetClipboardText());
        set => SetClipboardText(value);
    }

    /// <summary>Whether there is a screen. Without one, SDL draws into memory.</summary>
    public static bool HasScreen => Marshal.PtrToStringUTF8(GetVideoDriver()) is not ("offscreen" or "dummy" or null);

    /// <summary>
    /// Returns the part of the desktop that windows can use, without task bars and menus, on the screen where a window opens. Returns null
    /// if the system doesn't report it.
    /// </summary>
    /// <param name="window">The window, or 0 before it exists.</param>
    public static (int X, int Y, int Width, int Height)? FindUsableArea(nint window = 0)
    {
        const uint video = 0x20;
        // Without a window, MonoGame hasn't initialized SDL yet. Initializing it twice is allowed.
        if (window == 0 && InitSubSystem(video) != 0) return null;
        var mouse = stackalloc int[2];
        _ = GetGlobalMouseState(out mouse[0], out mouse[1]);
        // MonoGame opens the window on the mouse's screen on Linux, and on the main screen elsewhere.
        var screen = window != 0 ? GetWindowScreen(window) : OperatingSystem.IsLinux() ? GetScreenAt(mouse) : 0;
        var area = stackalloc int[4];
        return GetUsableArea(Math.Max(0, screen), area) == 0 && area[2] > 0 && area[3] > 0 ? (area[0], area[1], area[2], area[3]) : null;
    }

    /// <summary>Returns the heights of a window's title bar and of its lower border, or 0 if the system doesn't report them.</summary>
    public static (int Top, int Bottom) GetBorders(nint window) =>
        GetWindowBorders(window, out var top, out _, out var bottom, out _) == 0 ? (top, bottom) : (0, 0);

    /// <summary>Returns a text that SDL has allocated for the game, and frees it.</summary>
    public static string TakeText(nint text)
    {
        try { return Marshal.PtrToStringUTF8(text) ?? ""; }
        finally { Free(text); }
    }

    /// <summary>
    /// Lets input methods show their list of words, which SDL hides on Windows, and report compositions of any length. Otherwise, SDL cuts
    /// them after ten Chinese characters.
    /// </summary>
    public static void EnableInputMethods()
    {
        _ = SetHint("SDL_IME_SHOW_UI", "1");
        _ = SetHint("SDL_IME_SUPPORT_EXTENDED_TEXT", "1");
    }

    /// <summary>Tells the input method where the player types, so that its list of words opens there.</summary>
    public static void SetTextArea(int x, int y, int width, int height)
    {
        var area = stackalloc int[] { x, y, width, height };
        SetTextInputRect(area);
    }

    public static bool IsMinimized(nint window) => (GetWindowFlags(window) & 0x40) != 0;

    public static bool IsMaximized(nint window) => (GetWindowFlags(window) & 0x80) != 0;

    /// <summary>Shows a message in a window of its own and waits until it is closed. Without a screen, it does nothing.</summary>
    [LibraryImport(Library, EntryPoint = "SDL_ShowSimpleMessageBox", StringMarshalling = StringMarshalling.Utf8)]
    public static partial int ShowMessage(uint kind, string title, string text, nint window);

    [LibraryImport(Library, EntryPoint = "SDL_AddEventWatch")]
    public static partial void AddEventWatch(delegate* unmanaged[Cdecl]<nint, byte*, int> watch, nint data);

    [LibraryImport(Library, EntryPoint = "SDL_DelEventWatch")]
    public static partial void RemoveEventWatch(delegate* unmanaged[Cdecl]<nint, byte*, int> watch, nint data);

    [LibraryImport(Library, EntryPoint = "SDL_MaximizeWindow")]
    public static partial void Maximize(nint window);

    [LibraryImport(Library, EntryPoint = "SDL_RestoreWindow")]
    public static partial void Restore(nint window);

    [LibraryImport(Library, EntryPoint = "SDL_RaiseWindow")]
    public static partial void Raise(nint window);

    [LibraryImport(Library, EntryPoint = "SDL_EnableScreenSaver")]
    public static partial void EnableScreenSaver();

    [LibraryImport(Library, EntryPoint = "SDL_DisableScreenSaver")]
    public static partial void DisableScreenSaver();

    [LibraryImport(Library, EntryPoint = "SDL_InitSubSystem")]
    private static partial int InitSubSystem(uint parts);

    [LibraryImport(Library, EntryPoint = "SDL_GetWindowDisplayIndex")]
    private static partial int GetWindowScreen(nint window);

    [LibraryImport(Library, EntryPoint = "SDL_GetPointDisplayIndex")]
    private static partial int GetScreenAt(int* point);

    [LibraryImport(Library, EntryPoint = "SDL_GetDisplayUsableBounds")]
    private static partial int GetUsableArea(int screen, int* area);

    [LibraryImport(Library, EntryPoint = "SDL_GetWindowBordersSize")]
    private static partial int GetWindowBorders(nint window, out int top, out int left, out int bottom, out int right);

    [LibraryImport(Library, EntryPoint = "SDL_GetMouseState")]
    private static partial uint GetMouseState(out int x, out int y);

    [LibraryImport(Library, EntryPoint = "SDL_GetGlobalMouseState")]
    private static partial uint GetGlobalMouseState(out int x, out int y);

    [LibraryImport(Library, EntryPoint = "SDL_GetCurrentVideoDriver")]
    private static partial nint GetVideoDriver();

    [LibraryImport(Library, EntryPoint = "SDL_GetWindowFlags")]
    private static partial uint GetWindowFlags(nint window);

    [LibraryImport(Library, EntryPoint = "SDL_SetHint", StringMarshalling = StringMarshalling.Utf8)]
    private static partial int SetHint(string name, string value);

    [LibraryImport(Library, EntryPoint = "SDL_SetTextInputRect")]
    private static partial void SetTextInputRect(int* area);

    [LibraryImport(Library, EntryPoint = "SDL_GetClipboardText")]
    private static partial nint GetClipboardText();

    [LibraryImport(Library, EntryPoint = "SDL_SetClipboardText", StringMarshalling = StringMarshalling.Utf8)]
    private static partial int SetClipboardText(string text);

    [LibraryImport(Library, EntryPoint = "SDL_free")]
    private static partial void Free(nint memory);
}
