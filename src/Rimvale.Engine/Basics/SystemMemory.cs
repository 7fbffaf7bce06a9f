using System.Runtime.InteropServices;

namespace Rimvale.Engine;

/// <summary>What the system's allocator does with the memory of pictures, Skia's and the graphics driver's.</summary>
static partial class SystemMemory
{
    /// <summary>
    /// Has large pieces given back to the system when they are freed. By itself, Linux's C library begins to keep them once the
    /// first was freed, and never finds room for the next among the small ones that lie between.
    /// </summary>
    public static void GiveBackLargePieces()
    {
        const int MmapThreshold = -3;
        if (!OperatingSystem.IsLinux()) return;
        try { _ = SetOption(MmapThreshold, 256 * 1024); }
        catch (EntryPointNotFoundException)
        {
            // Other C libraries give them back anyway.
        }
    }

    [LibraryImport("libc", EntryPoint = "mallopt")]
    private static partial int SetOption(int option, int value);
}
