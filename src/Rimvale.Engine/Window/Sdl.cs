using System.Runtime.InteropServices;

namespace Rimvale.Engine;

/// <summary>The few functions of the window library that MonoGame brings along and doesn't hand on.</summary>
static unsafe partial class Sdl
{
    const string Library = "SDL2";

    static Sdl() => NativeLibrary.SetDllImportResolver(typeof(Sdl).Assembly, static (name, assembly, search) =>
    {
        if (name != Library) return 0;
        // It must be the very file that MonoGame loads, or it would know nothing of our window.
        var file = OperatingSystem.IsWindows() ? "SDL2.dll" : OperatingSystem.IsMacOS() ? "libSDL2-2.0.0.dylib" : "libSDL2-2.0.so.0";
        return NativeLibrary.Load(file, assembly, search);
    });

    /// <summary>Whether the library takes the mouse's first button for pressed. What happens while no window is seen, it doesn't hear.</summary>
    public static bool KnowsMouseDown => (GetMouseState(out _, out _) & 1) != 0;

    /// <summary>Whether the button is pressed in truth. That is asked of the desktop.</summary>
    public static bool IsMouseDown => (GetGlobalMouseState(out _, out _) & 1) != 0;

    public static string ClipboardText
    {
        get
        {
            var text = GetClipboardText();
            try { return Marshal.PtrToStringUTF8(text) ?? ""; }
            finally { Free(text); }
        }
        set => SetClipboardText(value);
    }

    /// <summary>Whether what is drawn is seen. Where the library finds no screen, it draws into memory.</summary>
    public static bool HasScreen => Marshal.PtrToStringUTF8(GetVideoDriver()) is not ("offscreen" or "dummy" or null);

    public static bool IsMinimized(nint window) => (GetWindowFlags(window) & 0x40) != 0;

    public static bool IsMaximized(nint window) => (GetWindowFlags(window) & 0x80) != 0;

    /// <summary>Shows a message in a window of its own and waits until it is closed. Where there is no screen, nothing happens.</summary>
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

    [LibraryImport(Library, EntryPoint = "SDL_GetMouseState")]
    private static partial uint GetMouseState(out int x, out int y);

    [LibraryImport(Library, EntryPoint = "SDL_GetGlobalMouseState")]
    private static partial uint GetGlobalMouseState(out int x, out int y);

    [LibraryImport(Library, EntryPoint = "SDL_GetCurrentVideoDriver")]
    private static partial nint GetVideoDriver();

    [LibraryImport(Library, EntryPoint = "SDL_GetWindowFlags")]
    private static partial uint GetWindowFlags(nint window);

    [LibraryImport(Library, EntryPoint = "SDL_GetClipboardText")]
    private static partial nint GetClipboardText();

    [LibraryImport(Library, EntryPoint = "SDL_SetClipboardText", StringMarshalling = StringMarshalling.Utf8)]
    private static partial int SetClipboardText(string text);

    [LibraryImport(Library, EntryPoint = "SDL_free")]
    private static partial void Free(nint memory);
}
