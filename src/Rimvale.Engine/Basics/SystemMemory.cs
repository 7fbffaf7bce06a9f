using System.Runtime.InteropServices;

namespace Rimvale.Engine;

/// <summary>What the system's allocator does with the memory of pictures, Skia's and the graphics driver's.</summary>
public static partial class SystemMemory
{
    // As Linux's C library numbers its options.
    const int TrimThreshold = -1, MmapThreshold = -3, ArenaMax = -8;

    /// <summary>
    /// Has as much as possible given back to the system when it is freed. To be called before anything else: with its first threads, Linux's C library
    /// decides how many heaps it will have.
    /// </summary>
    public static void BeSparing()
    {
        if (!OperatingSystem.IsLinux()) return;
        try
        {
            // By itself it begins to keep large pieces once the first was freed, and never finds room for the next among the small ones that lie
            // between. What the driver takes and frees in each frame is smaller and must stay, or each frame would ask the system for it.
            _ = SetOption(MmapThreshold, 4 << 20);
            // Each thread would have a heap of its own, and each heap keeps so much for ever.
            _ = SetOption(ArenaMax, 1);
            _ = SetOption(TrimThreshold, 1 << 19);
        }
        catch (EntryPointNotFoundException)
        {
            // Other C libraries give them back anyway.
        }
    }

    /// <summary>Gives back all that lies free between other pieces. To be called off the frame loop, when much was freed.</summary>
    internal static void GiveBackTheRest()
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
