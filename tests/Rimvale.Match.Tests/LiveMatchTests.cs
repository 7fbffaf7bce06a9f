/*
 * Runs a simulated match whose opponent is a scripted connection, so that each test decides what
 * arrives and when. The constructor gives SimulatedMatch a LiveAdapter, which hands out the one
 * SilentLine as the current match. Tests then put messages into its Inbox, or call the GameManager
 * and GameStateManager directly as if a message had come in. A test that needs play to run must
 * call Begin first, because the match waits for the opponent's Ready message. xUnit creates a new
 * instance for each test case, so cases share neither line nor match.
 */
namespace Rimvale.Match.Tests;

/// <summary>Tests of matches against a remote player.</summary>
public sealed class LiveMatchTests : IDisposable
{
    readonly SilentLine _line = new();
    readonly SimulatedMatch _match;

    public LiveMatchTests() => _match = new(connect: (_, parameters) => new LiveAdapter(parameters, _line));

    GameManager Driver => _match.Driver;

    GameStateManager State => _match.State;

    public void Dispose() => _match.Dispose();

    [Fact]
    public void Play_begins_when_both_players_are_ready()
    {
        // The inbox is still empty here, so the game sends its own Ready but must not start,
        // however long it waits.
        _match.RunFor(6);
        Assert.Contains(MultiPlayerMessageType.Ready, _line.Sent);
        Assert.False(State.didBeginGame);
        Begin();
        Assert.Null(Driver.botPlayer);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_tie_round_begins_when_both_players_are_ready(bool opponentIsFirst)
    {
        Begin();
        // The match has lasted longer than a player waits for an opponent who isn't ready.
        _match.RunFor(25);
        if (opponentIsFirst) Driver.ReadyToBeginTieMessageReceived(1);
        // Moving the clock to the full duration ends the playing time at once. The scores are
        // equal at 0:0, so a tie round has to follow.
        State.gs.playTime = State.gs.gameDuration;
        _match.RunFor(1);
        // Time is up, but the opponent may still have a ball to throw, so the next round isn't
        // prepared until their throwing has ended.
        Assert.Equal(0, State.upcomingTieRound);
        State.EnemyThrowingEnded();
        _match.RunFor(8);
        // After eight seconds this game is ready for round 1 in both cases. It has entered the
        // round only if the opponent's early message, sent before the first round was over, was
        // remembered.
        Assert.Equal((1, opponentIsFirst ? 1 : 0), (State.upcomingTieRound, State.currentTieRound));

        // If the opponent was first, this is a repeated message, which must do no harm. Otherwise
        // it is the one that the round is waiting for.
        Driver.ReadyToBeginTieMessageReceived(1);
        _match.RunUntil(() => State.currentTieRound == 1);
    }

    [Fact]
    public void The_opponents_ThrowingEnded_message_ends_only_the_round_that_it_names()
    {
        Begin();
        // The opponent's game can reach the end of the round a moment earlier than the player's game.
        EndThrowing(round: 0);
        Assert.Equal(MatchPhase.Running, State.Phase);
        State.gs.playTime = State.gs.gameDuration;
        // No second ThrowingEnded message is sent for round 0, so the tie break is reached only if
        // the early one was kept.
        _match.RunUntil(() => State.Phase == MatchPhase.TieBreak);
        Driver.ReadyToBeginTieMessageReceived(1);
        _match.RunUntil(() => State.Phase == MatchPhase.Running);

        // This names round 0 again while round 1 is being played, like a late copy. The match must
        // therefore stay in LastBalls below until a message names round 1.
        EndThrowing(round: 0);
        State.gs.playTime = State.gs.gameDuration;
        _match.RunFor(2);
        Assert.Equal(MatchPhase.LastBalls, State.Phase);
        EndThrowing(round: 1);
        _match.RunUntil(() => State.Phase == MatchPhase.TieBreak);

        void EndThrowing(int round) =>
            Driver.eventProcessor.ProcessEvent(new(MultiPlayerMessageType.ThrowingEnded) { cTRN = round }, Driver.Opponent);
    }

    [Fact]
    public void A_tie_round_begins_after_a_while_even_if_the_opponent_is_not_ready()
    {
        Begin();
        State.gs.playTime = State.gs.gameDuration;
        State.EnemyThrowingEnded();
        _match.RunUntil(() => State.upcomingTieRound == 1);
        // Nobody sends the opponent's ready message in this test, so only a time limit in the game
        // can start the round. It has to do so within 35 simulated seconds.
        _match.RunUntil(() => State.currentTieRound == 1, atMost: 35);
    }

    [Fact]
    public void A_game_that_often_freezes_still_catches_up_with_the_opponents_clock()
    {
        Begin();
        for (var i = 0; i < 4; i++)
        {
            _match.Host.Pause();
            ((SteppedTime)_match.Host.Options.WallClock).Advance(TimeSpan.FromSeconds(3));
            // The wall clock moved three seconds during the pause while the play time stood still,
            // which is how a frozen app looks to the match.
            _match.Host.Resume();
            // The opponent's match went on for two seconds, and then waited.
            var time = State.GetPlayTime() + 2;
            // If play stands at 10 s, this tick says 12 s, and after one more second the clock
            // must show between 12 and 13 s. Four rounds of this make eight seconds to catch up,
            // so a limit on the total correction would show here.
            _line.Inbox.Enqueue(new(MultiPlayerMessageType.TimeTick) { pT = time });
            _match.RunFor(1);
            Assert.InRange(State.GetPlayTime(), time, time + 1);
        }
    }

    [Theory]
    [InlineData(4, 5, true, false)]
    [InlineData(4, 5, false, false)]
    [InlineData(5, 5, true, true)]
    [InlineData(6, 5, true, true)]
    [InlineData(6, 5, false, true)]
    public void A_win_claimed_by_the_opponent_is_disputed_unless_they_lead_in_the_players_game_too(
        int score, int opponentsScore, bool isLastBallTold, bool objects)
    {
        Begin();
        (State.LocalPlayerState.score, State.EnemyPlayerState.score) = (score, opponentsScore);
        State.gs.playTime = State.gs.gameDuration;
        if (isLastBallTold) State.EnemyThrowingEnded();
        // The claimed 3:9 differs from the scores in all cases. The player's own game has to
        // decide by its own scores: at 4:5 the opponent leads here too and the claim stands, while
        // at 5:5 or 6:5 it doesn't.
        _line.Claim = new(LiveEnd.Played, 3, 9);
        _match.RunUntil(() => _line.Result is not null || _line.HasObjected);
        // If the player has won here, this game reports its own result, and the server sees that both claim to have won.
        Assert.Equal(objects, _line.HasObjected || _line.Result is { Score: 6, OpponentsScore: 5 });
    }

    [Fact]
    public void Card_sounds_are_paused_while_a_player_is_away()
    {
        Begin();
        _match.PlayCard(CARD_TYPE.UFO, byOpponent: true).RemoveTimer();
        _match.RunFor(0.1f);
        // Generated clips are left out, because those sounds must go on. The array keeps the same
        // voices for the later checks, even if other sounds start meanwhile.
        var voices = _match.Host.Sound.Voices.Where(static voice => voice.Clip is not GeneratedClip).ToArray();
        Assert.Contains(EffectSounds.Hover[0], voices.Select(static voice => voice.Clip));
        _line.Missing = Absence.Opponent;
        _match.RunFor(5);
        // A voice that had simply ended would also be silent, so the check asks for one that is
        // paused and not done, and can thus continue.
        Assert.All(voices, static voice => Assert.True(voice is { IsPaused: true, IsDone: false }));
        // The crowd and the music go on.
        Assert.All(_match.Host.Sound.Voices.Except(voices), static voice => Assert.False(voice.IsPaused));
        _line.Missing = Absence.None;
        _match.RunFor(0.1f);
        Assert.All(voices, static voice => Assert.False(voice.IsPaused));
    }

    [Fact]
    public void The_number_of_the_opponents_balls_is_limited()
    {
        Begin();
        // All 199 balls appear and are thrown without any simulated time in between, so none can
        // land and make room for the next.
        for (var ball = 1; ball < 200; ball++)
        {
            Driver.ForceBallAppear(2, Driver.Opponent, new(-1, 0), ball);
            Driver.ForceThrowBall(ball, Driver.Opponent, new(4, 8), 0);
        }
        // The lower bound matters too: a limit below 20 could swallow balls of an honest opponent
        // who throws quickly.
        Assert.InRange(Driver.Opponent.Court.balls.Count, 20, 60);
    }

    [Fact]
    public void The_opponents_balls_are_counted_once_and_score_what_their_game_reports()
    {
        Begin();
        // Ball 99 has never appeared in this game, so throwing it must not count as a ball in the
        // air.
        Driver.ForceThrowBall(99, Driver.Opponent, new(4, 8), 0);
        Assert.Equal(0, State.EnemyPlayerState.numBallsInTheAir);

        Driver.ForceBallAppear(2, Driver.Opponent, new Vector2(-1, 0), ballId: 7);
        // The same throw is delivered twice, but the number of balls in the air may only go from 0
        // to 1.
        for (var i = 0; i < 2; i++) Driver.ForceThrowBall(7, Driver.Opponent, new(4, 8), 0);
        Assert.Equal(1, State.EnemyPlayerState.numBallsInTheAir);

        // The ball misses here, but the thrower's result counts.
        _match.RunFor(4);
        // The reported result takes the ball out of the air and adds its 2 points, so the pair
        // goes from (1, 0) to (0, 2) whatever the ball did on this screen.
        Driver.BallResolved(new() { ballId = 7, didScore = true, deltaEnemyScore = 2, pointArea = 2 }, Driver.Opponent, path: null);
        Assert.Equal((0, 2), (State.EnemyPlayerState.numBallsInTheAir, State.EnemyPlayerState.score));
    }

    [Fact]
    public void The_opponents_last_ball_still_lands_after_they_have_left()
    {
        Begin();
        Driver.ForceBallAppear(2, Driver.Opponent, new(-1, 0), ballId: 7);
        Driver.ForceThrowBall(7, Driver.Opponent, new(4, 8), 0);
        var ball = Driver.Opponent.Court.GetBallWithId(7)!;
        _match.RunFor(0.2f);
        State.EnemyDisconnected();
        // Waiting for either event and then checking that the ball still exists proves that it
        // reached the post before it was removed.
        _match.RunUntil(() => ball.didTouchPost || ball.IsDestroyed);
        Assert.False(ball.IsDestroyed);
        _match.RunUntil(() => ball.IsDestroyed);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void The_match_waits_for_the_points_of_the_opponents_card_but_not_forever(bool isTold)
    {
        Begin();
        var card = _match.PlayCard(CARD_TYPE.STREAK_MULTIPLIER, byOpponent: true);
        State.gs.playTime = State.gs.gameDuration;
        card.ForceDispose();
        // The result arrives before the next frame.
        if (isTold) Driver.CardResolved(new() { uCardId = card.GetUniqueCardId(), deltaEnemyScore = 6 }, Driver.Opponent);
        State.EnemyThrowingEnded();
        // One point for the player makes the two cases end differently: with the card's 6 points
        // the player loses 1:6, without them they win 1:0.
        State.LocalPlayerState.score = 1;
        // A result that has arrived must not delay the end by more than a few seconds. Without
        // one, the match may wait, but has to give up within 45 seconds.
        _match.RunUntil(State.DidGameEnd, atMost: isTold ? 5 : 45);
        Assert.Equal(isTold ? GameResult.Lost : GameResult.Won, State.gameResult);
    }

    [Fact]
    public void A_remote_player_draws_one_card_for_each_card_that_they_play()
    {
        Begin();
        var hand = Driver.Opponent.Hand;
        // The unique ids run from 50 to 54 in the order of the list, so cards[3] is "53" and
        // cards[4] is "54".
        List<MultiplayerCardData> cards = [.. ShippedCards.Configuration.cardModelInfo.Take(5)
            .Select(static (card, number) => CardDataUtils.GetMultiplayerCardData(card, 0, 50 + number))];
        hand.Deal(Driver, cards);
        hand.Object.IsOn = true;
        var before = hand.Object.Children.Count;
        // The hand starts with 50, 51 and 52. Playing 51 frees slot 1 for 53, and 54 then pushes
        // 52 out of slot 2, which leaves 50, 53 and 54.
        Driver.ForcePlayCard("51", Driver.Opponent, context: null);
        Driver.ForceDrawCard(cards[3].cCID!, Driver.Opponent, slotIndex: 1);
        // Draw another card, but without a message that the card in this slot was played.
        Driver.ForceDrawCard(cards[4].cCID!, Driver.Opponent, slotIndex: 2);
        _match.RunFor(3);
        Assert.Equal(["50", "53", "54"], hand.Cards.Select(static card => card.GetUniqueCardId()));
        // Equal counts show that the objects of the replaced cards are gone too, and not just
        // hidden behind the new ones.
        Assert.Equal(before, hand.Object.Children.Count);

        // A card that was played doesn't come back.
        Driver.ForcePlayCard("53", Driver.Opponent, context: null);
        Driver.ForceDrawCard(cards[3].cCID!, Driver.Opponent, slotIndex: 1);
        Assert.Equal(["50", "54"], hand.Cards.Select(static card => card.GetUniqueCardId()));
    }

    /// <summary>
    /// Queues the opponent's Ready before starting the match, since the start would otherwise wait
    /// for a message that never comes.
    /// </summary>
    void Begin()
    {
        _line.Inbox.Enqueue(new(MultiPlayerMessageType.Ready));
        _match.Begin();
    }

    /// <summary>An opponent who only sends what a test puts into the inbox, and replies to clock ticks.</summary>
    sealed class SilentLine : MultiplayerMatch
    {
        /// <summary>
        /// Stays null until the game calls Finish, which is how a test can tell that the game has
        /// reported a result.
        /// </summary>
        LiveResult? _result;

        public List<MultiPlayerMessageType> Sent { get; } = [];

        public Queue<MultiPlayerMessage> Inbox { get; } = [];

        public Absence Missing { get; set; }

        public override Absence Absence => Missing;

        /// <summary>
        /// Silence is normal on this line, so an empty inbox must not look like a broken
        /// connection.
        /// </summary>
        public override bool ReceivesNothing => false;

        public override LiveResult? Result => _result;

        /// <summary>
        /// Records just the type of each message, in the order of sending. The reply to a tick has
        /// a play time of -1, so it can't push the player's clock forward; only ticks that a test
        /// queues itself do that.
        /// </summary>
        public override void SendMultiplayerMessage(MultiPlayerMessage message)
        {
            Sent.Add(message.mT);
            // Reply with a clock that is behind.
            if (message.mT == MultiPlayerMessageType.TimeTick) Inbox.Enqueue(new(MultiPlayerMessageType.TimeTick) { pT = -1 });
        }

        /// <summary>
        /// Hands out one message per call, oldest first, and null once the inbox is empty.
        /// </summary>
        public override MultiPlayerMessage? TakeMessage() => Inbox.TryDequeue(out var message) ? message : null;

        /// <summary>
        /// Ball states are dropped here and none are ever returned below, so the opponent's balls
        /// fly without corrections from the thrower's game.
        /// </summary>
        public override void SendBallState(int ball, RGNetworkedBall.BallFullSnapShot state) { }

        public override (int Ball, RGNetworkedBall.BallFullSnapShot State)? TakeBallState() => null;

        public bool HasObjected { get; private set; }

        /// <summary>
        /// Only sets a flag and leaves Result alone, so a test can tell an objection from a
        /// reported result.
        /// </summary>
        public override void DisputeEnd() => HasObjected = true;

        public override void Finish(int score, int opponentsScore) => _result = new(LiveEnd.Played, score, opponentsScore);
    }

    /// <summary>
    /// Returns the same connection on each call, so the test and the game talk over one line. Cards
    /// are looked up in the shipped configuration, which the tests also use to deal them.
    /// </summary>
    sealed class LiveAdapter(GameStartParameters parameters, MultiplayerMatch connection) : DummyMetaGameAdapter(parameters)
    {
        public override MultiplayerMatch GetCurrentMatch() => connection;

        public override CardModel? GetCardModelWithId(string cardId) => ShippedCards.Configuration.GetCardItemWithID(cardId);
    }
}
