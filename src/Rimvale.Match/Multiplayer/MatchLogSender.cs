using static Rimvale.Match.MultiPlayerMessageType;

namespace Rimvale.Match;

/// <summary>Writes what one side does into the match log.</summary>
sealed class MatchLogSender(GameManager match, MultiplayerMatchLog log, MatchSide side) : GameMessageSender
{
    public override void PlayerBallAppeared(int zone, Vector2 position, int ballId, int viewId) =>
        Record(new(BallAppeared) { a = zone, bP = Own(position), gBID = ballId, pVID = viewId });

    public override void PlayerThrewBall(
        int ballId, int zone, Vector2 position, Vector2 velocity, float angularVelocity, List<MultiplayerCardData>? activeCards) =>
        Record(new(ThrowBall) { gBID = ballId, a = zone, bP = Own(position), bV = Own(velocity), bAV = Own(angularVelocity), cData = activeCards });

    public override void PlayerInAirBallPush(int ballId, Vector2 position, Vector2 velocity, float angularVelocity, Vector2 impulse) =>
        Record(new(InAirBallPush) { gBID = ballId, bP = Own(position), bV = Own(velocity), bAV = Own(angularVelocity), iABPI = Own(impulse) });

    public override void PlayerBallIntermediateScoreEvent(BallThrowResult result) => Record(new(IntermediaryBallScoreEvent) { bR = result.SeenFrom(side) });

    public override void PlayerBallResolved(BallThrowResult result, RGBall.BallPath? path) => Record(new(BallResolved) { bR = result.SeenFrom(side), ballPath = path });

    public override void PlayerCardPlayed(Card card, CardContextData? context) =>
        Record(new(CardPlayed) { cCID = card.GetCannonicalCardId(), uCID = card.GetUniqueCardId(), ccd = context?.SeenFrom(side) });

    public override void PlayerCardDrawn(MultiplayerCardData card, int slot) => Record(new(CardDrawn) { cCID = card.cCID, uCID = card.uCID, sI = slot });

    public override void PlayerCardResolved(CardResults results, bool samePlayer) =>
        Record(new(CardResolved) { cR = results.SeenFrom(side), sP = samePlayer });

    public override void LocalPlayerThrowingEnded() => Record(new(ThrowingEnded));

    public override void LocalPlayerReadyToBeginTieRound(int tieRound) => Record(new(ReadyToBeginTieRound) { tRNTB = tieRound });

    public override void PlayerDidLoseWithTugOfWar() => Record(new(TugOfWarLost));

    // Each side sees itself on the right.

    Vector2 Own(Vector2 place) => side.Mirror(place);

    float Own(float spin) => side.Direction * spin;

    void Record(MultiPlayerMessage message)
    {
        var state = match.gsm;
        var scores = (match.Own.State.score, match.Opponent.State.score);
        if (side.IsOwn) log.LocalPlayerSentMessage(message, state.GetPlayTime(), state.currentTieRound, scores);
        else log.EnemyPlayerMessageGenerated(message, state.GetPlayTime(), state.currentTieRound, scores);
    }
}
