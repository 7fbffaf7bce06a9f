using static Rimvale.Match.MultiPlayerMessageType;

namespace Rimvale.Match;

/// <summary>
/// The sender that writes what one side does to the match log, and sends it to the opponent's game if the opponent is another player.
/// </summary>
sealed class MatchLogSender(GameManager match, MultiplayerMatchLog log, MatchSide side, MultiplayerMatch? connection = null)
    : GameMessageSender
{
    /// <summary>The match time at which the most recently drawn card appears in the hand in the opponent's game.</summary>
    float _drawn;

    public override void PlayerBallAppeared(int zone, Vector2 position, int ballId) =>
        Record(new(BallAppeared) { a = zone, bP = Own(position), gBID = ballId });

    public override void PlayerThrewBall(
        int ballId, int zone, Vector2 position, Vector2 velocity, float angularVelocity, bool mustBounce,
        List<MultiplayerCardData>? activeCards) =>
        Record(new(ThrowBall)
        {
            gBID = ballId, a = zone, bP = Own(position), bV = Own(velocity), bAV = Own(angularVelocity), bMB = mustBounce,
            cData = activeCards
        });

    public override void PlayerInAirBallPush(int ballId, Vector2 position, Vector2 velocity, float angularVelocity, Vector2 impulse) =>
        Record(new(InAirBallPush)
        {
            gBID = ballId, bP = Own(position), bV = Own(velocity), bAV = Own(angularVelocity), iABPI = Own(impulse)
        });

    public override void PlayerBallIntermediateScoreEvent(BallThrowResult result) =>
        Record(new(IntermediaryBallScoreEvent) { bR = result.SeenFrom(side) });

    public override void PlayerBallResolved(BallThrowResult result, RGBall.BallPath? path) =>
        Record(new(BallResolved) { bR = result.SeenFrom(side), ballPath = path });

    public override void PlayerCardPlayed(Card card, CardContextData? context, float delay) => Record(
        new(CardPlayed) { cCID = card.GetCannonicalCardId(), uCID = card.GetUniqueCardId(), ccd = context?.SeenFrom(side) },
        // A card can't be played before it is drawn.
        MathF.Max(Now + delay, _drawn),
        delay);

    /// <summary>
    /// Records a drawn card. In the opponent's game, the card appears in the hand later: its slot becomes free only when the card that was
    /// played before takes effect.
    /// </summary>
    public override void PlayerCardDrawn(MultiplayerCardData card, int slot) =>
        Record(new(CardDrawn) { cCID = card.cCID, uCID = card.uCID, sI = slot }, _drawn = Now + side.Other.Player.CardDelay);

    public override void PlayerCardResolved(CardResults results, bool samePlayer) =>
        Record(new(CardResolved) { cR = results.SeenFrom(side), sP = samePlayer });

    public override void LocalPlayerThrowingEnded() => Record(new(ThrowingEnded));

    public override void LocalPlayerReadyToBeginTieRound(int tieRound) => Record(new(ReadyToBeginTieRound) { tRNTB = tieRound });

    public override void PlayerDidLoseWithTugOfWar() => Record(new(TugOfWarLost));

    // Messages describe the court as the acting player sees it: with the hoop that they throw at on the left.

    Vector2 Own(Vector2 place) => side.Mirror(place);

    float Own(float spin) => side.Direction * spin;

    float Now => match.gsm.GetTieAdjustedPlayTime();

    void Record(MultiPlayerMessage message) => Record(message, Now);

    /// <param name="message">The message.</param>
    /// <param name="time">The match time at which it takes effect in the opponent's game.</param>
    /// <param name="delay">The match seconds until it takes effect here.</param>
    void Record(MultiPlayerMessage message, float time, float delay = 0)
    {
        var state = match.gsm;
        (message.ts, message.cTRN) = (time, state.currentTieRound);
        connection?.SendMultiplayerMessage(message);
        var scores = (match.Own.State.score, match.Opponent.State.score);
        if (side.IsOwn) log.LocalPlayerSentMessage(message, state.GetPlayTime(), state.currentTieRound, scores, delay);
        else log.EnemyPlayerMessageGenerated(message, state.GetPlayTime(), state.currentTieRound, scores);
    }
}
