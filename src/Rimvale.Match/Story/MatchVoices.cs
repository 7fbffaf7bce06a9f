namespace Rimvale.Match;

/// <summary>
/// The voices of the crowd and of the opponent, if it is simulated. All simulated opponents sound like Otto. Only this class decides who
/// reacts to an event, and with which sound.
/// </summary>
public sealed class MatchVoices : Component
{
    /// <summary>The crowd cheers louder for a basket with more points than this.</summary>
    const int UsualScore = 3;

    /// <summary>The volume of the opponent's fans, who are few.</summary>
    const float FansVolume = 0.35f;

    /// <summary>The stereo position of the simulated opponent's voice: slightly left, where their portrait is.</summary>
    const float OttosPlace = -0.2f;
    const float OttosVolume = 0.6f;

    /// <summary>The probability that the simulated opponent comments on an ordinary shot.</summary>
    const float Talkativeness = 0.5f;
    /// <summary>The minimum time between two of the simulated opponent's comments on shots, in real seconds.</summary>
    const float Silence = 3.5f;

    // Real seconds between two heartbeats: CalmPulse when the last seconds of a close match begin, FastPulse at its end.
    const float CalmPulse = 0.95f;
    const float FastPulse = 0.5f;

    // Don't use the match's random number generator for the voices: that would change how the match goes.
    readonly Random _random = new();
    GameManager _gameManager = null!;
    double _ottoSpoke = double.NegativeInfinity;
    double _nextHeartbeat;
    bool _isBreathHeld;

    public void Init(GameManager gameManager)
    {
        _gameManager = gameManager;
        Listen(gameManager.ShotTeller.ShotFinished, Hear);
    }

    /// <summary>Plays the crowd's suspense while the player's ball bounces on the rim.</summary>
    public void HoldBreath()
    {
        _isBreathHeld = true;
        Say(Sounds.Rise, 0.8f);
    }

    public void CelebrateFirstBasket() => Say(Sounds.Cheer, 0.8f);

    public void EndMatch(bool hasWon)
    {
        if (hasWon)
        {
            Say(Sounds.Triumph);
        }
        else
        {
            Say(Sounds.Heartbreak, 0.7f);
            if (_gameManager.isBotGame) Say(Sounds.OttoGlad, OttosVolume, OttosPlace);
        }
    }

    protected override void OnFrame()
    {
        if (Clock.Delta <= 0 || Clock.RealNow < _nextHeartbeat || !Suspense.IsIn(_gameManager)) return;
        _nextHeartbeat = Clock.RealNow
            + float.Lerp(FastPulse, CalmPulse, Math.Clamp(_gameManager.gsm.GetTimeLeft() / Suspense.LastMatchSeconds, 0, 1));
        Say(Sounds.Heartbeat, 0.9f);
    }

    void Hear(ShotStory shot)
    {
        if (shot.IsOpponents) Answer(shot);
        else if (shot.IsBasket) Praise(shot);
        else Pity(shot);
        if (!shot.IsOpponents) _isBreathHeld = false;
    }

    void Praise(ShotStory shot)
    {
        if (shot.StreakStep is > 0 and var step) Say(Sounds.Streak[step - 1], 0.55f + 0.15f * step);
        else if (shot.Kind == ShotKind.Clean || shot.Points > UsualScore || shot.Streak > ShotStory.ProudStreak) Say(Sounds.Ovation);
        else Say(Sounds.Applause);
    }

    void Pity(ShotStory shot)
    {
        if (shot.EndedStreak >= ShotStory.ProudStreak) Say(Sounds.Heartbreak);
        else if (shot.Kind == ShotKind.Airball) Say(Sounds.Airball, 0.7f);
        // The crowd has held its breath already, so it doesn't gasp as well.
        else if (shot.Kind == ShotKind.RimOut && !_isBreathHeld) Say(Sounds.Gasp);
        else Say(Sounds.Sigh);
    }

    /// <summary>
    /// Plays the reaction to the opponent's shot: sometimes the opponent's own comment, if they are simulated; otherwise, applause for a
    /// basket.
    /// </summary>
    void Answer(ShotStory shot)
    {
        var isSpecial = shot.Streak == ShotStory.ProudStreak || shot.EndedStreak >= ShotStory.ProudStreak;
        var mayTalk = _gameManager.isBotGame && Clock.RealNow - _ottoSpoke >= Silence;
        if (mayTalk && (isSpecial || _random.NextSingle() < Talkativeness))
        {
            _ottoSpoke = Clock.RealNow;
            Say(shot.IsBasket ? Sounds.OttoGlad : Sounds.OttoGrumbles, OttosVolume, OttosPlace);
        }
        else if (shot.IsBasket)
        {
            Say(Sounds.Applause, FansVolume);
        }
    }

    void Say(ClipVariations clipVariations, float volume = 1, float pan = 0) => Say(clipVariations.Next, volume, pan);

    void Say(Clip clip, float volume, float pan = 0) => _gameManager.audioManager.PlayOneShotSFXPanned(pan, clip, volume);
}
