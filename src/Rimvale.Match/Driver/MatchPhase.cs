namespace Rimvale.Match;

/// <summary>Where a match stands. It goes through these in their order, but for a tie break, after which it runs again.</summary>
public enum MatchPhase
{
    /// <summary>Play hasn't begun.</summary>
    Countdown,

    /// <summary>The clock of a round runs down.</summary>
    Running,

    /// <summary>The time is up. Balls in the air and points that cards have collected still count.</summary>
    LastBalls,

    /// <summary>Nobody led. The next round is announced and counted down.</summary>
    TieBreak,

    /// <summary>The match is decided.</summary>
    Over,
}
