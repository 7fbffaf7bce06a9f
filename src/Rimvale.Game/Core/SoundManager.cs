using Rimvale.Engine;

namespace Rimvale.Game;

/// <summary>The sounds that all of the game shares; their numbers are their places in its list.</summary>
public enum SoundId
{
    SOUND_ID_CLAP_1POINT = 20,
    SOUND_ID_CLAP_2POINT = 21,
    SOUND_ID_CLAP_3POINT = 22,
    SOUND_ID_CLAP_1 = 23,
    SOUND_ID_CLAP_6 = 24,
    SOUND_ID_CLAP_2 = 25,
    SOUND_ID_CLAP_3 = 26,
    SOUND_ID_CLAP_4 = 27,
    SOUND_ID_CLAP_5 = 28,
    SOUND_ID_TIMEUP = 36,
    SOUND_ID_TIMETICK = 37,
    SOUND_ID_LEVEL_LOSE = 38,
    SOUND_ID_LEVEL_WIN = 39,
}

public enum SoundMusicId { SOUND_ID_MUSIC_loop_gameplay_crowd }

/// <summary>Plays the sounds that all of the game shares. It outlives the scenes.</summary>
public sealed class SoundManager : Component
{
    /// <summary>The one of this game.</summary>
    public static SoundManager Of(Host host) =>
        host.Find<SoundManager>() ?? host.Scenes.Kept.Root.Add(nameof(SoundManager)).Add<SoundManager>();

    public void playSound(SoundId sound, float volume = 1)
    {
    }

    public void playMusic(SoundMusicId music, float volume = 1)
    {
    }

    public void StopAllSounds()
    {
    }
}
