using System.Runtime.InteropServices;

namespace Rimvale.Engine;

/// <summary>What the system's allocator does with the memory of pictures, Skia's and the graphics driver's.</summary>
static partial class SystemMemory
{
    // As Linux's C library numbers its options.
    const int TrimThreshold = -1, MmapThreshold = -3;

    /// <summary>
    /// Has large pieces given back to the system when they are freed. By itself, Linux's C library begins to keep them once the
    /// first was freed, and never finds room for the next among the small ones that lie between.
    /// </summary>
    public static void GiveBackLargePieces()
    {
        if (!OperatingSystem.IsLinux()) return;
        try
        {
            // What the driver takes and frees in each frame is smaller and must stay, or each frame would ask the system for it.
            _ = SetOption(MmapThreshold, 4 << 20);
            _ = SetOption(TrimThreshold, 4 << 20);
        }
        catch (EntryPointNotFoundException)
        {
            // Other C libraries give them back anyway.
        }
    }

    /// <summary>Gives back all that lies free between other pieces. To be called off the frame loop, when much was freed.</summary>
    public static void GiveBackTheRest()
    {
        if (!OperatingSystem.IsLinux()) return;
        try { _ = Trim(0); }
        catch (EntryPointNotFoundException)
        {
            // As above.
        }
    }

    [LibraryImport("libc", EntryPoint = "malloc_trim")]
    private static partial int Trim(nuint keep);

    [LibraryImport("libc", EntryPoint = "mallopt")]
    private static partial int SetOption(int option, int value);
}
