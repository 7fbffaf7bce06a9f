namespace Rimvale.Match;

/// <summary>The suspense in the last seconds of a close match.</summary>
public static class Suspense
{
    public const float LastMatchSeconds = 12;

    /// <summary>The maximum lead in a close match: one ball can make up for it.</summary>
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
