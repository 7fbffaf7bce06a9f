namespace Rimvale.Match;

/// <summary>The phases of a match, in order. After a tie break, it continues with <see cref="Running"/>.</summary>
public enum MatchPhase
{
    /// <summary>Play hasn't begun.</summary>
    Countdown,

    /// <summary>A round is being played.</summary>
    Running,

    /// <summary>
    /// The time is up or, in a lesson, its goal is reached. Balls in the air and points that cards have collected still count.
    /// </summary>
    LastBalls,

    /// <summary>The round was a tie. The next one is announced and counted down.</summary>
    TieBreak,

    /// <summary>The match is decided.</summary>
    Over,
}
