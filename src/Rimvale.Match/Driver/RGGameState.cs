namespace Rimvale.Match;

/// <summary>The clock of a running match. All its times are match seconds.</summary>
public sealed class RGGameState
{
    /// <summary>The length of the current round.</summary>
    public float gameDuration { get; set; } = 90;

    /// <summary>What has been played of the current round.</summary>
    public float playTime { get; set; }

    /// <summary>The length of all finished rounds.</summary>
    public float totalFinishedGameDuration { get; private set; }

    public float GetTotalGameDuration() => totalFinishedGameDuration + playTime;

    /// <summary>What is left of the round; below 0 while its end is handled.</summary>
    public float GetTimeLeft() => gameDuration - playTime;

    public void ResetStateForTieRound(float duration)
    {
        totalFinishedGameDuration += gameDuration;
        (gameDuration, playTime) = (duration, 0);
    }
}
