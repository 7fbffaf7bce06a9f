using System.Runtime.InteropServices;

namespace Rimvale.Engine;

/// <summary>Settings of the system's memory allocator, which Skia and the graphics driver use for images.</summary>
public static partial class SystemMemory
{
    // The numbers of glibc's mallopt options.
    const int TrimThreshold = -1, MmapThreshold = -3, ArenaMax = -8;

    /// <summary>
    /// Makes the allocator return more of the freed memory to the system. Call this before anything else: glibc keeps the heaps that other
    /// threads already have. If there are ten heaps or more, glibc even ignores the new limit on their number.
    /// </summary>
    public static void BeSparing()
    {
        if (!OperatingSystem.IsLinux()) return;
        try
        {
            // glibc requests blocks of at least this size directly from the system, and returns them when they are freed. Without a fixed
            // size, glibc raises it over time. Large blocks then come from the heap, where small blocks between them keep freed memory from
            // being returned. The blocks that the graphics driver allocates in each frame are smaller than this size. They must stay on the
            // heap, or each frame would request them from the system.
            _ = SetOption(MmapThreshold, 4 << 20);
            // Use one heap for all threads, because each heap keeps free memory up to the trim threshold.
            _ = SetOption(ArenaMax, 1);
            _ = SetOption(TrimThreshold, 1 << 19);
        }
        catch (EntryPointNotFoundException)
        {
            // C libraries other than glibc may lack mallopt. They return freed memory anyway.
        }
    }

    /// <summary>
    /// Returns free memory to the system, even whole pages between blocks in use. This can take a while, so call it on a worker thread, and
    /// only after much was freed.
    /// </summary>
    internal static void GiveBackTheRest()
    {
        if (!OperatingSystem.IsLinux()) return;
        try { _ = Trim(0); }
        catch (EntryPointNotFoundException)
        {
            // C libraries other than glibc may lack malloc_trim.
        }
    }

    [LibraryImport("libc", EntryPoint = "malloc_trim")]
    private static partial int Trim(nuint keep);

    [LibraryImport("libc", EntryPoint = "mallopt")]
    private static partial int SetOption(int option, int value);
}
