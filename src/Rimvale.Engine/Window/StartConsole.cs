using System.Runtime.InteropServices;

namespace Rimvale.Engine;

/// <summary>The console from which a program was started, if it was.</summary>
public static partial class StartConsole
{
    const int Parent = -1;

    /// <summary>Lets the program write there. On Windows one that has a window is otherwise given no console, or one that nobody asked for.</summary>
    public static void Join()
    {
        if (OperatingSystem.IsWindows()) _ = AttachConsole(Parent);
    }

    [LibraryImport("kernel32")]
    private static partial int AttachConsole(int process);
}
