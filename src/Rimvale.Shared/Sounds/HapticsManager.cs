namespace Rimvale.Shared;

/// <summary>Lets the player feel moments of the game, where the configuration and the player want it.</summary>
public sealed class HapticsManager(HapticsConfigModel? config = null)
{
    readonly HapticsConfigModel _config = config ?? new();

    public HapticsConfigModel GetConfigModel() => _config;

    /// <summary>Plays a pattern on a device that has such a thing. A computer's window hasn't.</summary>
    public void PlayHaptics(HapticsMode mode)
    {
    }
}
