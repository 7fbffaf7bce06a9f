namespace Rimvale.Shared;

/// <summary>Plays the sounds that all of the game shares, as far as the player wants to hear them. It outlives the scenes.</summary>
public sealed class SoundManager : Component
{
    /// <summary>Leaves room for several loud things at once.</summary>
    const float Headroom = 0.78f;

    const float LoopFadeIn = 0.8f;
    const float LoopFadeOut = 0.25f;

    readonly List<Voice> _effects = [];
    readonly List<(SoundMusicId Music, Voice Voice)> _loops = [];

    /// <summary>The player's switches. Before anybody knows them, all are on.</summary>
    public SoundSwitches Switches { get; set; } = new();

    public HapticsManager hapticsManager { get; set; } = new();

    public bool IsMusicOn => Switches.music;

    public bool IsSFXOn => Switches.sounds;

    /// <summary>The one of this game.</summary>
    public static SoundManager Of(Host host) => host.GetOrAddSingleton<SoundManager>();

    /// <summary>Plays an effect once. The jingles of a match's end count as music.</summary>
    public Voice? playSound(SoundId sound, float volume = 1)
    {
        if (IsMusic(sound) && !IsMusicOn || !IsSFXOn || sound is < 0 or >= SoundId.SOUND_ID_MAX_COUNT) return null;
        var voice = Host.Sound.Effects.Play(Sounds.Effects[(int)sound].Next, volume);
        _effects.RemoveAll(static voice => voice.IsDone);
        _effects.Add(voice);
        return voice;
    }

    /// <summary>Plays one of the sounds that a single screen has to itself.</summary>
    public Voice? Play(ClipVariations sound, float volume = 1) => Play(sound.Next, volume);

    public Voice? Play(Clip sound, float volume = 1) => IsSFXOn ? Host.Sound.Effects.Play(sound, volume) : null;

    /// <summary>Plays something on and on.</summary>
    /// <param name="music">What to play.</param>
    /// <param name="volume">How loud it is.</param>
    /// <param name="isSfx">Whether it obeys the player's switch for effects instead of the one for music.</param>
    /// <returns>Who plays it, if the player wants to hear it.</returns>
    public GeneratedClip? playMusic(SoundMusicId music, float volume = 1, bool isSfx = false)
    {
        if (!(isSfx ? IsSFXOn : IsMusicOn) || music is < 0 or >= SoundMusicId.SOUND_ID_MUSIC_MAX_COUNT) return null;
        var player = Sounds.Music[(int)music]();
        var voice = (isSfx ? Host.Sound.Effects : Host.Sound.Music).Play(player, 0);
        _loops.Add((music, voice));
        Object.TweenNumber(0, volume, LoopFadeIn, value => voice.Volume = value).InRealTime();
        return player;
    }

    /// <summary>Ends the newest loop of this kind.</summary>
    public void StopMusicWithID(SoundMusicId music, float fade = LoopFadeOut)
    {
        var place = _loops.FindLastIndex(loop => loop.Music == music);
        if (place < 0) return;
        _loops[place].Voice.Stop(fade);
        _loops.RemoveAt(place);
    }

    public void StopMusic()
    {
        // Music that breaks off clicks.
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

/// <summary>What the player wants to hear and feel.</summary>
public sealed record SoundSwitches(bool music = true, bool sounds = true, bool haptic = true);
