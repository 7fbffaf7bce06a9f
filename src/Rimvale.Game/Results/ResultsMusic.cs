namespace Rimvale.Game;

/// <summary>The music of the results, cheerful or consoling.</summary>
static class ResultsMusic
{
    /// <summary>The pause before the music, in real seconds. Meanwhile the jingle and the crowd can be heard.</summary>
    const float Delay = 1;

    /// <summary>Replaces the match's music. Run this on the component that shows the results, so that it stops with them.</summary>
    public static IEnumerator<Wait> Play(SoundManager sounds, bool hasWon)
    {
        sounds.StopMusic();
        yield return Wait.RealSeconds(Delay);
        if (hasWon) sounds.playMusic(SoundMusicId.SOUND_ID_SFX_RIMVALE_MUSIC_WIN, 0.8f);
        else sounds.playMusic(SoundMusicId.SOUND_ID_SFX_RIMVALE_MUSIC_LOOSE, 0.5f);
    }
}
