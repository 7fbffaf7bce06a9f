namespace Rimvale.Shared;

/// <summary>Lets the player feel moments of the game, where the machine can, and the configuration and the player want it.</summary>
/// <param name="vibrate">Plays a pattern. A computer's window can't.</param>
/// <param name="isWanted">The player's switch.</param>
public sealed class HapticsManager(HapticsConfigModel? config = null, Action<HapticsMode>? vibrate = null, Func<bool>? isWanted = null)
{
    readonly HapticsConfigModel _config = config ?? new();

    /// <summary>Whether there is ever anything to feel.</summary>
    public bool IsAvailable => vibrate is not null && _config.hapticsStatus;

    public HapticsConfigModel GetConfigModel() => _config;

    public void PlayHaptics(HapticsMode mode)
    {
        if (IsAvailable && isWanted?.Invoke() is not false) vibrate!(mode);
    }
}
