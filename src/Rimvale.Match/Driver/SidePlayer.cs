namespace Rimvale.Match;

/// <summary>
/// The player of one side: the local player, a bot, a remote player or a recorded one. The match treats all of them alike: it asks for
/// their decisions and notifies them of events. The <see cref="GameManagerEventProcessor"/> repeats the actions of remote and recorded
/// players.
/// </summary>
public abstract class SidePlayer : Component
{
    public required MatchSide Side { get; init; }

    // Data and decisions that the match asks the player for.

    /// <summary>
    /// Whether this game decides when the side's balls and cards appear and how they end. Otherwise, this game only repeats what happened
    /// in the opponent's game or in a recorded match.
    /// </summary>
    public virtual bool DecidesHere => true;

    /// <summary>
    /// Whether the side's results come from another game or a recorded match: the points that its cards have collected, the end of its
    /// throws in a round, and a lost tug of war.
    /// </summary>
    public virtual bool ReportsOwnResults => false;

    /// <summary>Whether the player is ready. The first round begins when both players are.</summary>
    public virtual bool IsReady => true;

    /// <summary>The cards that an opponent brings to the match. Empty for the local player and in replays.</summary>
    public virtual List<MultiplayerCardData> Cards => [];

    /// <summary>
    /// The match seconds by which most cards of the other side are delayed, so that both games can activate them at the same time.
    /// </summary>
    public virtual float CardDelay => 0;

    /// <summary>
    /// Returns whether the match can be decided now with these scores. If not, the result comes from another game or a recorded match,
    /// usually through <see cref="GameStateManager.EndAsAgreed"/>.
    /// </summary>
    public virtual bool TryConfirmResult(int score, int othersScore) => true;

    // Events that the player is notified of.

    /// <summary>Called when the match has loaded in this game. The opponent's game may still be loading.</summary>
    public virtual void MatchDidLoad() { }

    public virtual void PlayDidBegin() { }

    /// <summary>Called in each frame from the beginning of play on, even after the match has ended.</summary>
    public virtual void UpdateWithDelta(float gameSeconds) { }

    /// <summary>Called when the end of play disables throwing and playing cards, or a tie round enables them.</summary>
    public virtual void InputStateChanged(bool isOn) { }

    /// <summary>Called when the other side has finished a round: its balls have landed, and its cards have reported their points.</summary>
    public virtual void OtherSideDidEndThrowing() { }

    /// <summary>
    /// Called when the other side is ready for a tie round. The round begins only when
    /// <see cref="GameManager.ReadyToBeginTieMessageReceived"/> is called, which this base method does at once.
    /// </summary>
    /// <param name="match">The match.</param>
    /// <param name="tieRound">The number of the tie round, from 1.</param>
    public virtual void OtherSideIsReadyForTieRound(GameManager match, int tieRound) => match.ReadyToBeginTieMessageReceived(tieRound);

    /// <summary>Called when the other side's player closes the game during the match.</summary>
    public virtual void OtherSideLeaves() { }

    public virtual void MatchDidEnd(bool hasPlayerWon) { }
}

/// <summary>
/// A player whose actions come from another game or a recorded match and are repeated by the <see cref="GameManagerEventProcessor"/>. In a
/// match without an opponent, this class stands in for the missing player.
/// </summary>
public class DistantPlayer : SidePlayer
{
    public override bool DecidesHere => false;
}
