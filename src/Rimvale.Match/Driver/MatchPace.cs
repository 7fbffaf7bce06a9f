namespace Rimvale.Match;

/// <summary>How fast a match runs. It slows down for the last balls of a round, and hurries while the opponent's clock is ahead.</summary>
public sealed class MatchPace : Component
{
    const float SlowMotion = 0.334f;
    const float SpeedUp = 4;

    /// <summary>A gap between both clocks, in match seconds, that is too long to let the player touch anything meanwhile.</summary>
    const float LongestGapWithTouch = 1.25f;

    IDisposable? _hold;
    float _factor = 1;
    float _target;

    /// <summary>Whether so much rushes past that the player may touch nothing.</summary>
    public bool IsTooFastToPlay { get; private set; }

    public void SlowDown() => Run(SlowMotion);

    public void BackToNormal() => Run(1);

    /// <summary>Hurries until the match is as far as the opponent's. Both times are match seconds of this round.</summary>
    public void CatchUp(float playTime, float opponentPlayTime)
    {
        // The round's end is the same for both, however long it is watched.
        if (_factor == SlowMotion) return;
        _target = opponentPlayTime;
        Run(SpeedUp);
        IsTooFastToPlay |= opponentPlayTime - playTime > LongestGapWithTouch;
    }

    /// <summary>Called in each frame, with the match seconds played in this round.</summary>
    public void Follow(float playTime)
    {
        if (_factor == SpeedUp && _target < playTime + SpeedUp * RimvaleGameConstants.baseFrameTime) BackToNormal();
    }

    void Run(float factor)
    {
        if (factor == _factor) return;
        _factor = factor;
        IsTooFastToPlay = false;
        Release(_hold);
        _hold = factor == 1 ? null : DisposeAtEnd(Clock.Scale.Multiply(factor));
    }
}
