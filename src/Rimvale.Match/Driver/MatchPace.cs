namespace Rimvale.Match;

/// <summary>
/// The speed of a match, which runs in slow motion for the last balls of a round, and faster to catch up with a remote opponent's clock or
/// after an absence of the player.
/// </summary>
public sealed class MatchPace : Component
{
    const float SlowMotion = 0.334f;
    const float SpeedUp = 4;

    /// <summary>
    /// If the opponent's clock is ahead by more than this, in match seconds, the player can't throw while the match catches up.
    /// </summary>
    const float LongestGapWithTouch = 1.25f;

    IDisposable? _hold;
    float _factor = 1;
    float _target;

    /// <summary>Whether the match is catching up so much that the player's input is disabled.</summary>
    public bool IsTooFastToPlay { get; private set; }

    public void SlowDown() => Run(SlowMotion);

    public void BackToNormal() => Run(1);

    /// <summary>Runs faster until the match has caught up with the opponent's clock. Both times are match seconds of this round.</summary>
    public void CatchUp(float playTime, float opponentPlayTime)
    {
        // Don't speed up while the last balls are shown in slow motion: the round ends in the same way in both games, however long this
        // takes.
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
