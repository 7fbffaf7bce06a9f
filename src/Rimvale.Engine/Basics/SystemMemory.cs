using System.Runtime.InteropServices;

namespace Rimvale.Engine;

/// <summary>Settings of the system's memory allocator, which Skia and the graphics driver use for images.</summary>
public static partial class SystemMemory
{
    // The numbers of glibc's mallopt options.
    const int TrimThreshold = -1, MmapThreshold = -3, ArenaMax = -8;

    /// <summary>
    /// Makes the allocator return as much freed memory as possible to the system. Call this before anything else: glibc keeps the heaps
    /// that other threads already have, and if there are ten or more, it ignores the new limit.
    /// </summary>
    public static void BeSparing()
    {
        if (!OperatingSystem.IsLinux()) return;
        try
        {
            // By default, glibc raises this threshold when a large block is freed. Large blocks then come from the heap, which small blocks
            // fragment, so that their freed memory is hardly reused. What the driver allocates and frees in each frame is smaller than this
            // threshold: it must stay on the heap, or each frame would request it from the system.
            _ = SetOption(MmapThreshold, 4 << 20);
            // Otherwise threads get heaps of their own, and each heap keeps free memory up to the trim threshold.
            _ = SetOption(ArenaMax, 1);
            _ = SetOption(TrimThreshold, 1 << 19);
        }
        catch (EntryPointNotFoundException)
        {
            // Other C libraries don't have this function, and return freed memory anyway.
        }
    }

    /// <summary>
    /// Returns all free memory to the system, even pieces between blocks in use. Call this on a worker thread, after much was freed.
    /// </summary>
    internal static void GiveBackTheRest()
    {
        if (!OperatingSystem.IsLinux()) return;
        try { _ = Trim(0); }
        catch (EntryPointNotFoundException)
        {
            // Other C libraries don't have this function.
        }
    }

    [LibraryImport("libc", EntryPoint = "malloc_trim")]
    private static partial int Trim(nuint keep);

    [LibraryImport("libc", EntryPoint = "mallopt")]
    private static partial int SetOption(int option, int value);
}
