namespace Rimvale.Match;

/// <summary>The sounds and the music of a match.</summary>
public sealed class GamePlayAudioManager : Component
{
    /// <summary>The music stays behind the match.</summary>
    const float MusicVolume = 0.42f;

    /// <summary>What is left of a round when the band begins to hurry. It takes up to a bar to notice.</summary>
    const float HurrySeconds = 13;

    /// <summary>What is left of a round when the crowd begins to rise.</summary>
    const float ExcitedSeconds = 12;

    /// <summary>How far a side's sounds are from the middle. Nobody wants a match in one ear.</summary>
    const float SidePan = 0.15f;

    readonly Dictionary<Clip, KQSoundSourceTracker> _sourceTrackers = [];

    /// <summary>What was played once and may still be heard.</summary>
    readonly List<Voice> _voices = [];
    HapticsManager? _hapticsManager;
    Band? _band;
    Voice? _music;

    /// <summary>The people who talk between the shots.</summary>
    public Murmur? Crowd { get; set; }

    public HapticsConfigModel hapticsConfig { get; private set; } = new();

    public bool soundOn { get; private set; } = true;

    public bool musicOn { get; private set; } = true;

    /// <summary>Whether all that is heard of the match is held where it is. Music and crowd go on.</summary>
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

    /// <summary>Lets the music and the crowd follow the match.</summary>
    public void Follow(GameStateManager match)
    {
        var secondsLeft = match.nonTimerGame ? float.PositiveInfinity : match.GetTimeLeft();
        _band?.Hurries = match.currentTieRound > 0 || secondsLeft < HurrySeconds;
        Crowd?.IsExcited = secondsLeft < ExcitedSeconds && !match.DidGameEnd();
    }

    public void PlayOneShotSFX(Clip clip, float volume = 1) => PlayOneShotSFXPanned(0, clip, volume);

    /// <param name="pan">From -1, all on the left, to 1, all on the right.</param>
    /// <param name="clip">What to play.</param>
    /// <param name="volume">How loud it is.</param>
    public void PlayOneShotSFXPanned(float pan, Clip clip, float volume = 1)
    {
        if (!soundOn) return;
        _voices.RemoveAll(static voice => voice.IsDone);
        _voices.Add(Host.Sound.Effects.Play(clip, volume, Math.Clamp(pan, -1, 1)));
    }

    public void PlayOneShotSFXPannedToEnemySide(Clip clip, bool isEnemySide, float volume = 1) =>
        PlayOneShotSFXPanned(isEnemySide ? SidePan : -SidePan, clip, volume);

    /// <summary>Begins a loop, or joins those who want to hear it already. It is as loud as the last of them asked.</summary>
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
        // Nobody would let them go on.
        if (AreEffectsPaused) foreach (var voice in _voices) voice.Stop();
        _music?.Stop(fade: 0.5f);
    }
}
