namespace Rimvale.Game;

/// <summary>One of the matches of a session between two players.</summary>
/// <param name="session">The session.</param>
/// <param name="rooms">The connection to the other player.</param>
/// <param name="number">The match's number in the session, from 0.</param>
sealed class LiveMatch(PlayerVsPlayer session, Multiplayer rooms, int number) : MultiplayerMatch
{
    readonly Queue<MultiPlayerMessage> _messages = [];
    readonly Queue<(int, RGNetworkedBall.BallFullSnapShot)> _ballStates = [];
    LiveResult? _result;

    public int Number => number;

    /// <summary>Whether the opponent's cards have arrived.</summary>
    public bool AreCardsKnown { get; set; }

    public override Absence Absence =>
        rooms.state == MultiplayerState.RoomDisconnectWithException ? Absence.Player : rooms.IsOtherThere ? Absence.None : Absence.Opponent;

    public override bool ReceivesNothing => rooms.ReceivesNothing;

    public override LiveResult? Result => _result;

    public override void SendMultiplayerMessage(MultiPlayerMessage message) => session.SendMessage(message);

    public override MultiPlayerMessage? TakeMessage() => _messages.TryDequeue(out var message) ? message : null;

    public override void SendBallState(int ball, RGNetworkedBall.BallFullSnapShot state) => rooms.SendBallState(ball, state);

    public override (int Ball, RGNetworkedBall.BallFullSnapShot State)? TakeBallState() =>
        _ballStates.TryDequeue(out var state) ? state : null;

    public override void Finish(int score, int opponentsScore) => rooms.Finish(new(number, score, opponentsScore));

    /// <summary>Whether <see cref="DisputeEnd"/> was called.</summary>
    public bool HasObjected { get; private set; }

    public override void DisputeEnd()
    {
        HasObjected = true;
        rooms.DisputeEnd();
    }

    public void Add(MultiPlayerMessage message) => _messages.Enqueue(message);

    public void Add(int ball, RGNetworkedBall.BallFullSnapShot state) => _ballStates.Enqueue((ball, state));

    /// <summary>
    /// Sets the match's result. Later calls have no effect, except that they add the score to the result of a player who has left.
    /// </summary>
    public void End(LiveResult result) =>
        _result = _result is { End: LiveEnd.PlayerLeft, Score: null } ? result with { End = LiveEnd.PlayerLeft } : _result ?? result;
}
