namespace Rimvale.Match;

/// <summary>The sounds and the music of a match.</summary>
public sealed class GamePlayAudioManager : Component
{
    /// <summary>The music's volume. It stays in the background.</summary>
    const float MusicVolume = 0.42f;

    /// <summary>
    /// When this many match seconds are left in regular time, the music gets faster. It reacts with a delay of up to one bar.
    /// </summary>
    const float HurrySeconds = 13;

    /// <summary>When this many match seconds are left in a round, the crowd begins to get louder.</summary>
    const float ExcitedSeconds = 12;

    /// <summary>The stereo position of a side's sounds. It is close to the middle, because sound in only one ear is unpleasant.</summary>
    const float SidePan = 0.15f;

    readonly Dictionary<Clip, KQSoundSourceTracker> _sourceTrackers = [];

    /// <summary>Sounds that were played once and may still be audible.</summary>
    readonly List<Voice> _voices = [];
    HapticsManager? _hapticsManager;
    Band? _band;
    Voice? _music;

    /// <summary>The crowd's murmur between the shots.</summary>
    public Murmur? Crowd { get; set; }

    public HapticsConfigModel hapticsConfig { get; private set; } = new();

    public bool soundOn { get; private set; } = true;

    public bool musicOn { get; private set; } = true;

    /// <summary>Whether the match's sound effects are paused. The music and the crowd's murmur go on.</summary>
    public bool AreEffectsPaused
    {
        get;
        set
        {
            field = value;
            foreach (var tracker in _sourceTrackers.Values) tracker.SetPaused(value || !soundOn);
            foreach (var voice in _voices) voice.IsPaused = value;
        }
    }

    public void Init(MetaGameAdapter metaGameAdapter)
    {
        soundOn = metaGameAdapter.IsSoundOn();
        musicOn = metaGameAdapter.IsMusicOn();
        _hapticsManager = metaGameAdapter.GetHapticsManager();
        hapticsConfig = _hapticsManager.GetConfigModel();
        if (!musicOn) return;
        _band = Songs.Evening();
        _music = Host.Sound.Music.PlayTrack(_band, MusicVolume, fade: 2);
    }

    /// <summary>Adapts the music and the crowd to the state of the match.</summary>
    public void Follow(GameStateManager match)
    {
        var secondsLeft = match.nonTimerGame ? float.PositiveInfinity : match.GetTimeLeft();
        _band?.Hurries = match.currentTieRound > 0 || secondsLeft < HurrySeconds;
        Crowd?.IsExcited = secondsLeft < ExcitedSeconds && !match.DidGameEnd();
    }

    public void PlayOneShotSFX(Clip clip, float volume = 1) => PlayOneShotSFXPanned(0, clip, volume);

    /// <param name="pan">From -1, all on the left, to 1, all on the right.</param>
    /// <param name="clip">The sound to play.</param>
    /// <param name="volume">The volume.</param>
    public void PlayOneShotSFXPanned(float pan, Clip clip, float volume = 1)
    {
        if (!soundOn) return;
        _voices.RemoveAll(static voice => voice.IsDone);
        _voices.Add(Host.Sound.Effects.Play(clip, volume, Math.Clamp(pan, -1, 1)));
    }

    public void PlayOneShotSFXPannedToEnemySide(Clip clip, bool isEnemySide, float volume = 1) =>
        PlayOneShotSFXPanned(isEnemySide ? SidePan : -SidePan, clip, volume);

    /// <summary>
    /// Starts a looped sound, or adds another user to it if it is already playing. The last call sets the volume for all.
    /// </summary>
    public void RegisterLoopedSoundSourceForEffect(Clip clip, float volume)
    {
        if (!_sourceTrackers.TryGetValue(clip, out var tracker)) _sourceTrackers[clip] = tracker = new(Host.Sound.Effects);
        tracker.numSources++;
        tracker.Play(clip, volume);
        tracker.SetPaused(AreEffectsPaused || !soundOn);
    }

    public void RemoveLoopedSoundSourceForEffect(Clip clip)
    {
        if (!_sourceTrackers.TryGetValue(clip, out var tracker))
        {
            Log.Error($"RemoveLoopedSoundSourceForEffect called for invalid clip: {clip}");
            return;
        }
        tracker.numSources = Math.Max(0, tracker.numSources - 1);
        if (tracker.numSources == 0) tracker.CleanClip();
    }

    public void ForceStopSFX()
    {
        foreach (var tracker in _sourceTrackers.Values) tracker.ForceStop();
    }

    public void StopGamePlayMusic() => _music?.Stop(fade: 1);

    public void PlayHaptic(HapticsMode mode) => _hapticsManager?.PlayHaptics(mode);

    protected override void OnDestroyed()
    {
        ForceStopSFX();
        // Stop paused sounds, because nothing would resume them later.
        if (AreEffectsPaused) foreach (var voice in _voices) voice.Stop();
        _music?.Stop(fade: 0.5f);
    }
}
