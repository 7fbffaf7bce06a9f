namespace Rimvale.Shared;

/// <summary>
/// The vibration at important moments of the game, where the device supports it and both the configuration and the player want it.
/// </summary>
/// <param name="vibrate">Plays a vibration pattern. Null on devices that can't vibrate, such as computers.</param>
/// <param name="isWanted">Returns whether the player has switched vibration on.</param>
public sealed class HapticsManager(HapticsConfigModel? config = null, Action<HapticsMode>? vibrate = null, Func<bool>? isWanted = null)
{
    readonly HapticsConfigModel _config = config ?? new();

    /// <summary>Whether the device and the configuration allow vibration.</summary>
    public bool IsAvailable => vibrate is not null && _config.hapticsStatus;

    public HapticsConfigModel GetConfigModel() => _config;

    public void PlayHaptics(HapticsMode mode)
    {
        if (IsAvailable && isWanted?.Invoke() is not false) vibrate!(mode);
    }
}
