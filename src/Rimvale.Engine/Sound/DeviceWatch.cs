using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Rimvale.Engine;

/// <summary>
/// Moves the game's sound to the system's default audio device if the current device is lost, or if the player chooses another default.
/// MonoGame opens a device only once. If the player unplugged the headphones, the game would stay silent.
/// </summary>
/// <remarks>Opening a device can take a while, so the checks don't run on the game's thread.</remarks>
sealed partial class DeviceWatch : IDisposable
{
    const string Library = "openal";

    // OpenAL's numbers for the state of a connection, for the devices that play sound, and for the event of a new default device.
    const int Connected = 0x313, Playback = 0x19D4, DefaultChanged = 0x19D6;

    static volatile bool _hasNewDefault;

    readonly PeriodicTimer _timer = new(TimeSpan.FromSeconds(1));
    readonly Task _watching;

    /// <summary>Starts to watch the device that MonoGame has opened.</summary>
    public DeviceWatch() => _watching = Watch();

    /// <summary>Returns whether the system has an audio device that can be opened.</summary>
    public static bool HasDevice()
    {
        try
        {
            var device = OpenDevice(0);
            return device != 0 && CloseDevice(device) != 0;
        }
        catch (Exception error) when (error is DllNotFoundException or EntryPointNotFoundException)
        {
            // MonoGame may still find the library by another name.
            return true;
        }
    }

    public void Dispose()
    {
        _timer.Dispose();
        // MonoGame will close the device, which it mustn't do during a check.
        _watching.Wait();
    }

    async Task Watch()
    {
        try
        {
            // Prepare while the constructor is running, before any sound plays. Everything after it runs on another thread.
            Prepare();
            while (await _timer.WaitForNextTickAsync().ConfigureAwait(false)) Check();
        }
        catch (Exception error) when (error is DllNotFoundException or EntryPointNotFoundException)
        {
            Log.Info($"If the audio device is lost, the game will stay silent: {error.Message}");
        }
    }

    static unsafe void Prepare()
    {
        // Without this, OpenAL ends all sounds when their device is lost. Now they pause, and the music continues on the next device.
        if (GetNumber("AL_STOP_SOURCES_ON_DISCONNECT_SOFT") is > 0 and var endsSounds) Disable(endsSounds);

        // Linux and macOS move the sound to a new default device by themselves. Windows only reports the change.
        if (!OperatingSystem.IsWindows()) return;
        var setCallback = (delegate* unmanaged[Cdecl]<delegate* unmanaged[Cdecl]<int, int, nint, int, byte*, nint, void>, nint, void>)
            GetFunction(0, "alcEventCallbackSOFT");
        var setEvents = (delegate* unmanaged[Cdecl]<int, int*, byte, byte>)GetFunction(0, "alcEventControlSOFT");
        if (setCallback == null || setEvents == null) return;
        var defaultChanged = DefaultChanged;
        setCallback(&OnDefaultChanged, 0);
        setEvents(1, &defaultChanged, 1);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static unsafe void OnDefaultChanged(int type, int deviceType, nint device, int length, byte* message, nint data) =>
        _hasNewDefault |= deviceType == Playback;

    static unsafe void Check()
    {
        var device = GetDevice(GetContext());
        // A library that doesn't know the answer leaves this as it is.
        var isConnected = 1;
        GetIntegers(device, Connected, 1, ref isConnected);
        if (isConnected != 0 && !_hasNewDefault) return;
        _hasNewDefault = false;
        var reopen = (delegate* unmanaged[Cdecl]<nint, nint, nint, byte>)GetFunction(device, "alcReopenDeviceSOFT");
        if (reopen != null && reopen(device, 0, 0) != 0) Log.Info("The sound has moved to the system's current audio device.");
    }

    [LibraryImport(Library, EntryPoint = "alGetEnumValue", StringMarshalling = StringMarshalling.Utf8)]
    private static partial int GetNumber(string name);

    [LibraryImport(Library, EntryPoint = "alDisable")]
    private static partial void Disable(int option);

    [LibraryImport(Library, EntryPoint = "alcOpenDevice")]
    private static partial nint OpenDevice(nint name);

    [LibraryImport(Library, EntryPoint = "alcCloseDevice")]
    private static partial byte CloseDevice(nint device);

    [LibraryImport(Library, EntryPoint = "alcGetCurrentContext")]
    private static partial nint GetContext();

    [LibraryImport(Library, EntryPoint = "alcGetContextsDevice")]
    private static partial nint GetDevice(nint context);

    [LibraryImport(Library, EntryPoint = "alcGetIntegerv")]
    private static partial void GetIntegers(nint device, int name, int count, ref int value);

    [LibraryImport(Library, EntryPoint = "alcGetProcAddress", StringMarshalling = StringMarshalling.Utf8)]
    private static partial nint GetFunction(nint device, string name);
}
