namespace Rimvale.Match;

/// <summary>Everybody who raises his voice over a match: the crowd, and Otto. Here alone is chosen who says what.</summary>
public sealed class MatchVoices : Component
{
    /// <summary>What a usual basket brings at most. The crowd goes wild about more.</summary>
    const int UsualScore = 3;

    /// <summary>The opponent's fans are few.</summary>
    const float FansVolume = 0.35f;

    /// <summary>Otto speaks from his portrait, which hangs on the left.</summary>
    const float OttosPlace = -0.2f;
    const float OttosVolume = 0.6f;

    /// <summary>How often Otto comments on a shot that is nothing special, and his shortest silence in real seconds.</summary>
    const float Talkativeness = 0.5f;
    const float Silence = 3.5f;

    /// <summary>Real seconds between the heartbeats when a close match has some time left, and at its end.</summary>
    const float CalmPulse = 0.95f;
    const float FastPulse = 0.5f;

    // The voices must not touch the match's dice, or a match would play differently with them.
    readonly Random _random = new();
    GameManager _gameManager = null!;
    double _ottoSpoke = double.NegativeInfinity;
    double _nextHeartbeat;
    bool _isBreathHeld;

    public void Init(GameManager gameManager)
    {
        _gameManager = gameManager;
        Listen(gameManager.ShotTeller.Told, Hear);
    }

    /// <summary>The player's ball dances on the rim.</summary>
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
        // Who has held his breath can't catch it once more.
        else if (shot.Kind == ShotKind.RimOut && !_isBreathHeld) Say(Sounds.Gasp);
        else Say(Sounds.Sigh);
    }

    /// <summary>The opponent's shot: Otto has a word for some of them, and otherwise his fans do.</summary>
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
