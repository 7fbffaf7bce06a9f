namespace Rimvale.Match;

/// <summary>The time in which everybody bites his nails.</summary>
public static class Suspense
{
    public const float LastMatchSeconds = 12;

    /// <summary>A lead that one ball can turn.</summary>
    const int NarrowLead = 3;

    /// <summary>Whether the match is about to end and can still go either way.</summary>
    public static bool IsIn(GameManager match)
    {
        var state = match.gsm;
        return state.didBeginGame && !state.DidGameEnd() && match.gameStartParameters.isRegularGame
            && !state.nonTimerGame && state.GetTimeLeft() < LastMatchSeconds
            && Math.Abs(state.LocalPlayerState.score - state.EnemyPlayerState.score) <= NarrowLead;
    }
}
