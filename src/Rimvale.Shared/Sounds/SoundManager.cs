namespace Rimvale.Shared;

/// <summary>The component that plays the game's sounds and music, if the player has them switched on. It outlives the scenes.</summary>
public sealed class SoundManager : Component
{
    /// <summary>The volume of the effects. It leaves room for several loud ones at the same time.</summary>
    const float Headroom = 0.78f;

    const float LoopFadeIn = 0.8f;
    const float LoopFadeOut = 0.25f;

    readonly List<Voice> _effects = [];
    readonly List<(SoundMusicId Music, Voice Voice)> _loops = [];

    /// <summary>The player's settings. Until they are loaded, everything is on.</summary>
    public SoundSwitches Switches { get; set; } = new();

    public HapticsManager hapticsManager { get; set; } = new();

    public bool IsMusicOn => Switches.music;

    public bool IsSFXOn => Switches.sounds;

    /// <summary>Returns the game's only instance. The first call creates it.</summary>
    public static SoundManager Of(Host host) => host.GetOrAddSingleton<SoundManager>();

    /// <summary>Plays an effect once. The jingles at the end of a match count as music too, so they need both settings to be on.</summary>
    public Voice? playSound(SoundId sound, float volume = 1)
    {
        if (IsMusic(sound) && !IsMusicOn || !IsSFXOn || sound is < 0 or >= SoundId.SOUND_ID_MAX_COUNT) return null;
        var voice = Host.Sound.Effects.Play(Sounds.Effects[(int)sound].Next, volume);
        _effects.RemoveAll(static voice => voice.IsDone);
        _effects.Add(voice);
        return voice;
    }

    /// <summary>Plays a sound that needs no <see cref="SoundId"/>. <see cref="StopAllSounds"/> doesn't stop it.</summary>
    public Voice? Play(ClipVariations sound, float volume = 1) => Play(sound.Next, volume);

    public Voice? Play(Clip sound, float volume = 1) => IsSFXOn ? Host.Sound.Effects.Play(sound, volume) : null;

    /// <summary>Plays a loop until it is stopped.</summary>
    /// <param name="isSfx">Whether the loop follows the player's setting for effects instead of the one for music.</param>
    /// <returns>The sound that is now playing, or null if the player has switched it off.</returns>
    public GeneratedClip? playMusic(SoundMusicId music, float volume = 1, bool isSfx = false)
    {
        if (!(isSfx ? IsSFXOn : IsMusicOn) || music is < 0 or >= SoundMusicId.SOUND_ID_MUSIC_MAX_COUNT) return null;
        var player = Sounds.Music[(int)music]();
        var voice = (isSfx ? Host.Sound.Effects : Host.Sound.Music).Play(player, 0);
        _loops.Add((music, voice));
        Object.TweenNumber(0, volume, LoopFadeIn, value => voice.Volume = value).InRealTime();
        return player;
    }

    /// <summary>Stops the loop with this id. If there are several, only the newest one stops.</summary>
    public void StopMusicWithID(SoundMusicId music, float fade = LoopFadeOut)
    {
        var place = _loops.FindLastIndex(loop => loop.Music == music);
        if (place < 0) return;
        _loops[place].Voice.Stop(fade);
        _loops.RemoveAt(place);
    }

    public void StopMusic()
    {
        // Fade the music out: it would click if it stopped abruptly.
        foreach (var loop in _loops) loop.Voice.Stop(LoopFadeOut);
        _loops.Clear();
    }

    public void StopAllSounds()
    {
        StopMusic();
        foreach (var voice in _effects) voice.Stop();
        _effects.Clear();
    }

    public void PlayHaptic(HapticsMode mode) => hapticsManager.PlayHaptics(mode);

    protected override void OnCreated() => Host.Sound.Effects.Volume = Headroom;

    static bool IsMusic(SoundId sound) => sound is SoundId.SOUND_ID_LEVEL_LOSE or SoundId.SOUND_ID_LEVEL_WIN;
}

/// <summary>The player's settings for music, sounds and vibration.</summary>
public sealed record SoundSwitches(bool music = true, bool sounds = true, bool haptic = true);
