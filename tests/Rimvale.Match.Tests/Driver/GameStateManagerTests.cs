/*
 * Tests how a match keeps time, passes through its phases and gets decided, and how active cards
 * alter the balls. Tests reach the end of a round quickly by setting playTime to gameDuration, and
 * then run the match until the expected state appears. Where a tie is needed, the scores are made
 * equal inside the polled condition, so that points arriving late can't break it. Each test has a
 * match of its own, and has to call Begin before it relies on a running round.
 */
namespace Rimvale.Match.Tests;

public sealed class GameStateManagerTests : IDisposable
{
    readonly SimulatedMatch _match = new();

    GameStateManager State => _match.State;

    public void Dispose() => _match.Dispose();

    [Theory]
    [InlineData(0.05f, 1, true)] // The gap is so small that the clock jumps.
    [InlineData(0.5f, 4, true)]
    [InlineData(2, 4, false)] // The gap is so large that the player can't throw until it is closed.
    [InlineData(-1, 1, true)] // The clock never goes back.
    public void The_match_catches_up_with_the_opponents_clock(float gap, float pace, bool mayThrow)
    {
        _match.Begin();
        _match.RunFor(3);
        var target = State.GetPlayTime() + gap;
        State.SyncToOpponentTime(target, tieRound: 0);
        // The usual clock scale in a match is 1.5, and pace multiplies it: a gap of 0.5 seconds
        // gives 4 * 1.5 = 6 until the gap is closed.
        Assert.Equal((pace * 1.5f, mayThrow), (_match.Host.Clock.Scale.Value, State.playerInputEnabled));

        _match.RunUntil(() => _match.Host.Clock.Scale.Value == 1.5f);
        // The upper bound allows for the case with a gap of -1: the clock keeps its time, which is
        // already one second past the target.
        Assert.InRange(State.GetPlayTime(), target - 0.1f, target + 1.1f);
        Assert.True(State.playerInputEnabled);

        // A time that belongs to another tie round than the current one must not change the pace.
        State.SyncToOpponentTime(target + 1, tieRound: 1);
        Assert.Equal(1.5f, _match.Host.Clock.Scale.Value);
    }

    [Theory]
    [InlineData(0.3f, 0, GameResult.Undetermined)]
    [InlineData(2, 2, GameResult.Undetermined)]
    [InlineData(15, 3.5f, GameResult.Undetermined)]
    [InlineData(25, 0, GameResult.Lost)]
    public void The_bot_plays_on_while_the_player_is_away(float realSeconds, float caughtUp, GameResult result)
    {
        _match.Begin();
        _match.RunFor(1);
        // The wall clock is stepped by hand between Pause and Resume, so the absence takes no real
        // time.
        _match.Host.Pause();
        ((SteppedTime)_match.Host.Options.WallClock).Advance(TimeSpan.FromSeconds(realSeconds));
        _match.Host.Resume();
        Assert.Equal(result, State.gameResult);

        var before = State.GetPlayTime();
        _match.RunFor(2);
        // An absence of 15 seconds has caughtUp 3.5, so two seconds of running should advance the
        // play time by 2 + 3.5 * 0.75 = 4.625. A lost match is left out, since its round no longer
        // runs.
        if (result == GameResult.Undetermined) Assert.Equal(before + 2 + caughtUp * 0.75f, State.GetPlayTime(), 0.2f);
    }

    [Fact]
    public void The_first_disconnect_decides_the_match()
    {
        _match.Begin();
        State.EnemyDisconnected();
        // The second disconnect comes when the match is already won by forfeit, and must not turn
        // the result around.
        State.PlayerDisconnected();
        // The result must not change when the time would be up.
        _match.RunFor(State.GetTimeLeft() + 5);
        Assert.Equal((MatchPhase.Over, "Won_forfeit"), (State.Phase, State.GetGameEndTypeForAnalytics()));
        Assert.False(State.playerInputEnabled);
    }

    [Fact]
    public void A_tie_is_followed_by_short_rounds_until_one_side_leads()
    {
        List<int> rounds = [];
        // Subscribed before Begin, because round 0 is expected in the list too.
        _match.Driver.gameEventManager.OnRoundDidBegin.Add(rounds.Add);
        _match.Begin();
        // This card is activated in the regular round to check that it is marked for deactivation
        // once tie rounds have been played.
        var card = TestCard.Make(CARD_TYPE.WINDY, _match.Driver.Own);
        _match.Driver.CardBook.CardActivated(card);
        for (var round = 1; round <= 2; round++)
        {
            State.gs.playTime = State.gs.gameDuration;
            _match.RunUntil(() =>
            {
                // The bot's last balls may still score.
                State.LocalPlayerState.score = State.EnemyPlayerState.score;
                return State.currentTieRound == round;
            }, atMost: 60);
            Assert.Equal((15f, MatchPhase.Running, true), (State.gs.gameDuration, State.Phase, State.playerInputEnabled));
        }
        Assert.Equal([0, 1, 2], rounds);
        Assert.True(card.markedToDeactivate);

        State.gs.playTime = State.gs.gameDuration;
        _match.RunUntil(() =>
        {
            // A lead of one point is restored at every poll, so a late ball of the bot can't cause
            // a third tie round.
            State.LocalPlayerState.score = State.EnemyPlayerState.score + 1;
            return State.DidGameEnd();
        }, atMost: 60);
        Assert.Equal(GameResult.Won, State.gameResult);
        Assert.Equal(60 + 15 + 15, State.GetTotalGameDuration(), 10f);
    }

    [Theory]
    [InlineData(1)] // The tie is being announced.
    [InlineData(3)] // The countdown runs.
    public void No_tie_round_begins_after_a_player_has_left(float seconds)
    {
        _match.Begin();
        State.gs.playTime = State.gs.gameDuration;
        _match.RunUntil(() =>
        {
            State.LocalPlayerState.score = State.EnemyPlayerState.score;
            return State.upcomingTieRound == 1;
        }, atMost: 60);
        // The wait starts when the tie round is scheduled, so the parameter chooses whether the
        // opponent leaves during the announcement or during the countdown.
        _match.RunFor(seconds);
        State.EnemyDisconnected();
        Assert.False(_match.Driver.gameStartTimer.Object.IsOn);
        // Runs well past the time at which the countdown would have finished, to show that no
        // delayed step starts the round after all.
        _match.RunFor(25);
        Assert.Equal((MatchPhase.Over, 0, false), (State.Phase, State.currentTieRound, _match.Driver.gameStartTimer.Object.IsOn));
    }

    [Fact]
    public void A_ball_whose_result_never_arrives_counts_as_missed()
    {
        _match.Begin();
        State.LocalPlayerState.score = 100;
        State.gs.playTime = State.gs.gameDuration;
        // Raises the count without a ball that could lower it again. The match must wait for it at
        // first, yet still end within the limit. The lead of 100 rules out a tie.
        State.EnemyPlayerState.numBallsInTheAir++;
        _match.RunFor(5);
        Assert.False(State.DidGameEnd());
        _match.RunUntil(State.DidGameEnd, atMost: 60);
    }

    [Fact]
    public void An_opponent_can_be_ready_for_a_tie_round_before_the_player()
    {
        _match.Begin();
        // The message for round 1 arrives while round 0 is still running, and round 1 must begin
        // all the same.
        _match.Driver.ReadyToBeginTieMessageReceived(1);
        State.gs.playTime = State.gs.gameDuration;
        _match.RunUntil(() =>
        {
            State.LocalPlayerState.score = State.EnemyPlayerState.score;
            return State.currentTieRound == 1;
        }, atMost: 60);
    }

    [Fact]
    public void Active_cards_change_the_balls_of_both_sides()
    {
        _match.Begin();
        var (own, opponent) = (_match.Driver.Own, _match.Driver.Opponent);
        // Without cards there are no changes, and float.MaxValue means that no spot is too high.
        Assert.Equal((0, float.MaxValue), (own.Balls.Changes.Count, own.Balls.HighestSpot));
        _match.Driver.CardBook.CardActivated(TestCard.Make(CARD_TYPE.FREE_ZONE, own, record: new()
        {
            respawnSpeedMultOwn = 0.5f, ownLocMod1 = 0.5f, ownLocMod2 = 0.3f, ownLocMod3 = 0.2f,
        }));
        var attack = TestCard.Make(CARD_TYPE.WINDY, opponent, record: new()
        {
            respawnSpeedMultOpp = 4, oppLocMod1 = 0.1f, oppLocMod2 = 0.1f, oppLocMod3 = 0.8f,
        });
        _match.Driver.CardBook.CardActivated(attack);
        // The own card's 0.5 and the opposing card's 4 multiply to 2. No card sets a respawn
        // factor for the opponent, whose value stays 1.
        Assert.Equal((2f, 1f), (own.Balls.Changes.Respawn, opponent.Balls.Changes.Respawn));
        // The chances are averaged over both cards: (0.5 + 0.1) / 2 = 0.3, (0.3 + 0.1) / 2 = 0.2
        // and (0.2 + 0.8) / 2 = 0.5.
        Assert.Equal((0.3f, 0.2f, 0.5f), own.Balls.Changes.Chances);
        Assert.Equal([true, false], _match.Driver.CardBook.GetCurrentActiveCardDatas(opponent)!.Select(card => card.sP));

        // Deactivation removes the card's effect at once, but the book can still find the card
        // until CardResolved is called.
        _match.Driver.CardBook.CardDeactivated(attack);
        Assert.Equal((0.5f, 0.5f, 1), (own.Balls.Changes.Respawn, own.Balls.Changes.Chances.One, own.Balls.Changes.Count));
        Assert.Same(attack, _match.Driver.CardBook.FindCard("WINDY", opponent));
        _match.Driver.CardBook.CardResolved(attack);
        Assert.Null(_match.Driver.CardBook.FindCard("WINDY", opponent));
    }

    [Fact]
    public void Shortening_a_round_reduces_the_time_left()
    {
        _match.Begin();
        var left = State.GetTimeLeft();
        State.Shorten(5);
        Assert.Equal(left - 5, State.GetTimeLeft(), 1e-3);
    }
}
