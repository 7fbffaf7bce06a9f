namespace Rimvale.Match;

/// <summary>The clock and the flags of a running match. All its times are match seconds but the one that says otherwise.</summary>
public sealed class RGGameState(MatchSide own)
{
    /// <summary>The length of the current round.</summary>
    public float gameDuration { get; set; } = 90;

    /// <summary>What has been played of the current round.</summary>
    public float playTime { get; set; }

    /// <summary>The length of all finished rounds.</summary>
    public float totalFinishedGameDuration { get; private set; }

    /// <summary>How long a message is taken to be on its way to the opponent.</summary>
    public float currentPing { get; } = 1;

    public bool inSlowMotion { get; set; }

    // The round's end, step by step.
    public bool timeUp { get; set; }
    public bool didBroadcastTimeUpEvent { get; set; }
    public bool didSendThrowingEndedMessage { get; set; }
    public bool didReceiveEnemyThrowingEndedMessage { get; set; }
    public bool didHandleGameOver { get; set; }

    public bool gameDidStart { get; set; }

    /// <summary>Whether the match is over, not only the round.</summary>
    public bool didCompletelyHandleGameEnd { get; set; }

    /// <summary>The local player's side.</summary>
    public MatchSide Own { get; } = own;

    /// <summary>Ended cards whose result is still to come.</summary>
    public List<Card> cardsWaitingToBeResolved { get; } = [];

    /// <summary>Ended cards that are still on the screen.</summary>
    public List<Card> deactivatedButNotFinishedCards { get; } = [];

    public PlayerState LocalPlayerState => Own.State;

    public PlayerState EnemyPlayerState => Own.Other.State;

    public float GetTotalGameDuration() => totalFinishedGameDuration + playTime;

    /// <summary>What is left of the round; below 0 while its end is handled.</summary>
    public float GetTimeLeft() => gameDuration - playTime;

    /// <summary>Whether this game has told what cards have collected, as far as that is its business.</summary>
    public bool AreOwnCardsSettled()
    {
        return AreSettled(LocalPlayerState) && AreSettled(EnemyPlayerState);

        static bool AreSettled(PlayerState player)
        {
            foreach (var card in player.activeCards)
                if (card.needsToBeResolved && !card.IsNetworkResolved())
                    return false;
            return true;
        }
    }

    public bool AreAllCardsResolved() => cardsWaitingToBeResolved.Count == 0;

    public bool IsLocalThrowingEndedAndAllLocalBallsResolved() => timeUp && LocalPlayerState.numBallsInTheAir <= 0;

    public bool IsEnemyThrowingEndedAndAllEnemyBallsResolved() =>
        didReceiveEnemyThrowingEndedMessage && EnemyPlayerState.numBallsInTheAir <= 0;

    public void ResetStateForTieRound(float duration)
    {
        totalFinishedGameDuration += gameDuration;
        gameDuration = duration;
        playTime = 0;
        didBroadcastTimeUpEvent = false;
        didSendThrowingEndedMessage = false;
        didReceiveEnemyThrowingEndedMessage = false;
        didHandleGameOver = false;
        timeUp = false;
        cardsWaitingToBeResolved.Clear();
        deactivatedButNotFinishedCards.Clear();
    }
}
