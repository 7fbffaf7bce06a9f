using Rimvale.Engine;
using Rimvale.Rules;

namespace Rimvale.Game;

/// <summary>The sounds and the music of a match.</summary>
public sealed class GamePlayAudioManager : Component
{
    public void Init(MetaGameAdapter metaGameAdapter)
    {
    }

    public void PlayOneShotSFX(Clip clip, float volume)
    {
    }

    /// <param name="pan">From -1, the local hoop, to 1, the opponent's.</param>
    public void PlayOneShotSFXPanned(float pan, Clip clip, float volume)
    {
    }

    public HapticsConfigModel hapticsConfig { get; } = new();

    public void PlayHaptic(HapticsMode mode)
    {
    }

    public void StopGamePlayMusic()
    {
    }
}
