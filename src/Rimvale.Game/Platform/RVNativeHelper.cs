using System.ComponentModel;
using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Rimvale.Game;

/// <summary>The machine that the game runs on: its description for the servers, and its abilities.</summary>
public sealed record RVNativeHelper
{
    /// <summary>The game's version, such as "1.0.0".</summary>
    public string GameVersion { get; init; } = typeof(RVNativeHelper).Assembly.GetName().Version!.ToString(3);

    /// <summary>
    /// The kind of computer. Other players can see it, so it isn't the computer's own name, which often contains its owner's.
    /// </summary>
    public string DeviceName { get; init; } = OperatingSystem.IsWindows() ? "Windows PC" : OperatingSystem.IsMacOS() ? "Mac" : "Linux PC";

    public string DeviceModel { get; init; } = RuntimeInformation.RuntimeIdentifier;

    public string OSVersion { get; init; } = RuntimeInformation.OSDescription;

    /// <summary>The IANA name of the machine's time zone, or an empty text if it has none.</summary>
    public string TimeZone { get; init; } = TimeZoneInfo.Local is { HasIanaId: true } zone ? zone.Id
        : TimeZoneInfo.TryConvertWindowsIdToIanaId(TimeZoneInfo.Local.Id, out var name) ? name : "";

    /// <summary>The platform's game services, or null if it has none.</summary>
    public IGameServices? GameServices { get; init; }

    /// <summary>Plays a vibration pattern. Null if the machine can't vibrate.</summary>
    public Action<HapticsMode>? Vibrate { get; init; }

    /// <summary>
    /// Opens a page in the player's browser, or a new mail in their mail program. Returns whether the system has a program for it.
    /// </summary>
    public Func<Uri, Task<bool>> Browse { get; init; } = static async page =>
    {
        // The system receives the address unchanged, and doesn't build a command line from it.
        using var opener = Process.Start(new ProcessStartInfo(page.AbsoluteUri) { UseShellExecute = true });
        // Windows reports a missing program with an exception, and returns the browser itself, or null if it was already running.
        if (opener is null || OperatingSystem.IsWindows()) return true;
        // Elsewhere, a small program looks for the browser, and fails soon if there is none. It may also run as long as the browser does.
        using var timeout = new CancellationTokenSource(TimeSpan.FromSeconds(10));
        try
        {
            await opener.WaitForExitAsync(timeout.Token);
            return opener.ExitCode == 0;
        }
        catch (OperationCanceledException)
        {
            return true;
        }
    };

    /// <summary>
    /// Opens a link if it leads to a web page or a mail, and returns whether that worked. The link may be untrusted: it can't open anything
    /// on this machine.
    /// </summary>
    public async Task<bool> OpenLink(string link)
    {
        if (!Uri.TryCreate(link, UriKind.Absolute, out var page) || page.Scheme is not ("http" or "https" or "mailto"))
        {
            Log.Warning($"\"{link}\" isn't the address of a web page or mail.");
            return false;
        }
        try
        {
            if (await Browse(page)) return true;
            Log.Warning("The link can't be opened: the system has no program for it.");
        }
        catch (Exception error) when (error is Win32Exception or InvalidOperationException or PlatformNotSupportedException)
        {
            Log.Warning($"The link can't be opened: {error.Message}");
        }
        return false;
    }
}
