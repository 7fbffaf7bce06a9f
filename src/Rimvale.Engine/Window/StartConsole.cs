using System.Runtime.InteropServices;

namespace Rimvale.Engine;

/// <summary>The console from which the program was started, if there is one.</summary>
public static partial class StartConsole
{
    const int Parent = -1;

    /// <summary>
    /// Lets the program write to the console from which it was started. On Windows, a program with a window can't do that by itself.
    /// </summary>
    public static void Join()
    {
        if (OperatingSystem.IsWindows()) _ = AttachConsole(Parent);
    }

    [LibraryImport("kernel32")]
    private static partial int AttachConsole(int process);
}
