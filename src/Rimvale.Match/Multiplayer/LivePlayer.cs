namespace Rimvale.Match;

/// <summary>Another player, over a session that outlives the match.</summary>
sealed class LivePlayer(PlayerVsPlayer session, MultiplayerMatch? line) : DistantPlayer
{
    public override bool SpeaksForItself => true;

    public override bool IsReady => session.CanPlayGame();

    public override List<MultiplayerCardData> Cards => line?.enemyCards ?? [];

    public override void MatchDidLoad()
    {
        session.OnGameLoad();
        line?.GameSceneDidLoad();
    }

    public override void PlayDidBegin() => line?.GameDidBegin();

    public override void OtherSideDidEndThrowing() => Side.Other.Sender?.LocalPlayerThrowingEnded();

    public override void OtherSideIsReadyForTieRound(GameManager match, int tieRound) => Side.Other.Sender?.LocalPlayerReadyToBeginTieRound(tieRound);

    public override void MatchDidEnd(bool hasPlayerWon) => session.handleGameOver(hasPlayerWon);
}
