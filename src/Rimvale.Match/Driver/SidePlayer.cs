namespace Rimvale.Match;

/// <summary>
/// Who plays a side: a finger, a simulated opponent, somebody far away or a recording. The match knows no kinds of players. It asks them what
/// they decide, and tells them what happens. What somebody did elsewhere reaches it through the <see cref="GameManagerEventProcessor"/>.
/// </summary>
public abstract class SidePlayer : Component
{
    public required MatchSide Side { get; init; }

    // What they decide.

    /// <summary>
    /// Whether balls and cards of the side come, fly and end as it is decided here. Otherwise they only repeat what was done elsewhere, and
    /// come when that is told.
    /// </summary>
    public virtual bool DecidesHere => true;

    /// <summary>Whether another game tells what the side's cards have collected, that its last ball of a round has landed, and that it has lost the rope.</summary>
    public virtual bool ReportsOwnResults => false;

    /// <summary>Whether they are there to play. The first round begins when both are.</summary>
    public virtual bool IsReady => true;

    /// <summary>The cards that they bring along.</summary>
    public virtual List<MultiplayerCardData> Cards => [];

    /// <summary>The match seconds after which a card works that the other side plays, so that it does so in both games at the same time.</summary>
    public virtual float CardDelay => 0;

    /// <summary>
    /// Whether the match may be decided now, as it stands. If not, another game has its say, and <see cref="GameStateManager.EndAsAgreed"/> follows.
    /// </summary>
    public virtual bool TryConfirmResult(int score, int othersScore) => true;

    // What they are told.

    /// <summary>The match is there. The other side may not be yet.</summary>
    public virtual void MatchDidLoad() { }

    public virtual void PlayDidBegin() { }

    /// <summary>Called in each frame while a match is played.</summary>
    public virtual void UpdateWithDelta(float gameSeconds) { }

    /// <summary>They may throw and play cards now, or no longer.</summary>
    public virtual void InputStateChanged(bool isOn) { }

    /// <summary>The other side's last ball of a round has landed.</summary>
    public virtual void OtherSideDidEndThrowing() { }

    /// <summary>The other side is ready for a tie round, and waits for <see cref="GameManager.ReadyToBeginTieMessageReceived"/>.</summary>
    /// <param name="match">The match.</param>
    /// <param name="tieRound">Its number, from 1.</param>
    public virtual void OtherSideIsReadyForTieRound(GameManager match, int tieRound) => match.ReadyToBeginTieMessageReceived(tieRound);

    /// <summary>The other side goes before the match has ended.</summary>
    public virtual void OtherSideLeaves() { }

    public virtual void MatchDidEnd(bool hasPlayerWon) { }
}

/// <summary>Somebody who plays elsewhere, or played long ago, and also nobody at all. Whoever hears of them feeds the <see cref="GameManagerEventProcessor"/>.</summary>
public class DistantPlayer : SidePlayer
{
    public override bool DecidesHere => false;
}
