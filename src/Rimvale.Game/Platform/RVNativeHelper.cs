using System.Runtime.InteropServices;

namespace Rimvale.Game;

/// <summary>What the servers are told of the game and the machine that it runs on.</summary>
public sealed record RVNativeHelper
{
    /// <summary>The game's version, such as "1.0.0".</summary>
    public string GameVersion { get; init; } = typeof(RVNativeHelper).Assembly.GetName().Version!.ToString(3);

    public string DeviceName { get; init; } = Environment.MachineName;

    public string DeviceModel { get; init; } = RuntimeInformation.RuntimeIdentifier;

    public string OSVersion { get; init; } = RuntimeInformation.OSDescription;
}
