namespace Rimvale.Match;

/// <summary>The clock of a running match. All its times are match seconds.</summary>
public sealed class RGGameState
{
    /// <summary>The length of the current round.</summary>
    public float gameDuration { get; set; } = 90;

    /// <summary>The time played in the current round.</summary>
    public float playTime { get; set; }

    /// <summary>The length of all finished rounds.</summary>
    public float totalFinishedGameDuration { get; private set; }

    public float GetTotalGameDuration() => totalFinishedGameDuration + playTime;

    /// <summary>Returns the time left in the round. It is negative after the time is up, and in matches without a clock.</summary>
    public float GetTimeLeft() => gameDuration - playTime;

    public void ResetStateForTieRound(float duration)
    {
        totalFinishedGameDuration += gameDuration;
        (gameDuration, playTime) = (duration, 0);
    }
}
