/*
 * Simulates touches that overlap the appearance, the removal or the absence of a ball, and counts
 * the throws that result. The constructor attaches a simulated input and records the velocity of
 * the player's throws, ignoring the bot's. Pull presses and moves but never releases, so a test
 * decides when the drag ends, and can let balls, rounds and countdowns change under it.
 */
namespace Rimvale.Match.Tests;

/// <summary>Tests of drags around the moments when a ball appears or is removed.</summary>
public sealed class GameManagerInputHelperTests : IDisposable
{
    static readonly Vector2 Start = new(1500, 400);
    /// <summary>
    /// All drags share this start and way, so equal drags can be expected to give equal velocities.
    /// </summary>
    static readonly Vector2 Way = new(120, -150);

    readonly SimulatedMatch _match = new(duration: 30);
    readonly SimulatedInput _input;
    readonly List<Vector2> _throws = [];

    public GameManagerInputHelperTests()
    {
        _input = new(_match.Host);
        _match.Driver.gameEventManager.OnBallThrown.Add(ball =>
        {
            if (!ball.enemyBall) _throws.Add(ball.rigidBody.Velocity);
        });
    }

    public void Dispose() => _match.Dispose();

    bool IsBallThere => _match.State.ballState == BallState.Ready;

    /// <param name="lead">The match seconds from the touch until the ball appears.</param>
    [Theory]
    [InlineData(0.05f)]
    [InlineData(0.25f)]
    [InlineData(0.9f)]
    public void A_drag_that_begins_before_the_ball_appears_throws_it_normally(float lead)
    {
        _match.Begin();
        _match.RunUntil(() => IsBallThere);
        // This ordinary drag, made with the ball in place, supplies the velocity with which the
        // early drag is compared.
        Pull();
        _match.RunFor(0.3f);
        _input.Release();
        // Waits until the next ball is scheduled but not yet there, with at most the given lead
        // remaining.
        _match.RunUntil(() => _match.Driver.Own.Balls.Scheduled is { isFulfilled: false } next && next.secondsToMake <= lead);

        Pull();
        // The finger is down, but without a ball this doesn't count as dragging yet.
        Assert.False(_match.Driver.inputHelper.GetIsDragging());
        _match.RunUntil(() => IsBallThere);
        // A drag that has lasted long enough shows its aim as soon as the ball appears.
        _match.RunFor(lead < 0.2f ? 0.3f : 0.04f);
        Assert.True(_match.Driver.trajectoryHelper.isTrajectoryActive);
        _input.Release();
        _match.RunFor(0.1f);
        Assert.Equal(2, _throws.Count);
        Assert.Equal(_throws[0], _throws[1]);
    }

    [Fact]
    public void A_drag_continues_with_the_next_ball_if_its_ball_is_removed()
    {
        _match.Begin();
        _match.RunUntil(() => IsBallThere);
        Pull();
        _match.RunFor(0.5f);
        // Takes the ball away in the middle of the drag. The aim must disappear, and then return
        // with the next ball although the finger hasn't moved or lifted.
        _match.Driver.RescheduleBall(_match.Driver.Own, mustChangeSpot: true);
        _match.RunFor(0.02f);
        Assert.False(_match.Driver.trajectoryHelper.isTrajectoryActive);
        _match.RunUntil(() => _match.Driver.trajectoryHelper.isTrajectoryActive);
        _input.Release();
        _match.RunFor(0.1f);
        Assert.Single(_throws);
    }

    [Fact]
    public void A_drag_without_a_ball_throws_nothing_and_does_not_affect_the_next_drag()
    {
        _match.Begin();
        _match.RunUntil(() => IsBallThere);
        // This throw leaves the player without a ball and is the one counted below. The drag that
        // follows is released before the next ball appears, so it must not be kept for that ball.
        _match.Throw();
        Pull();
        _match.RunFor(0.1f);
        _input.Release();
        _match.RunUntil(() => IsBallThere);
        _match.RunFor(0.5f);
        Assert.Single(_throws);
        Pull();
        _match.RunFor(0.3f);
        _input.Release();
        _match.RunFor(0.1f);
        Assert.Equal(2, _throws.Count);
    }

    [Fact]
    public void A_drag_ends_with_its_round_and_a_drag_during_a_countdown_takes_the_first_ball()
    {
        _match.RunUntil(() => _match.Driver.gameStartTimer.Object.IsActiveInHierarchy);
        Pull();
        _match.Begin();
        _match.RunUntil(() => _match.Driver.trajectoryHelper.isTrajectoryActive);

        // The finger stays down from the first round into the tie round. The old drag must not
        // take a new ball, so the release throws nothing.
        PlayTie();
        _input.Release();
        _match.RunFor(0.1f);
        Assert.Empty(_throws);

        // Here the drag begins after the old round has ended, so it is valid for the first ball of
        // the new one.
        PlayTie(Pull);
        _input.Release();
        _match.RunFor(0.1f);
        Assert.Single(_throws);
    }

    /// <summary>Lets the round's time run out, and runs the match until half a second into the tie round.</summary>
    void PlayTie(Action? duringCountdown = null)
    {
        // The scores aren't touched here, so they must be level for the tie break to come.
        _match.State.gs.playTime = _match.State.gs.gameDuration;
        _match.RunUntil(() => _match.State.Phase == MatchPhase.TieBreak);
        duringCountdown?.Invoke();
        _match.RunUntil(() => _match.State.Phase == MatchPhase.Running && IsBallThere);
        _match.RunFor(0.5f);
    }

    /// <summary>
    /// The short runs let the match notice the press and the move as separate steps. The drag is
    /// still held on return, after 0.04 seconds.
    /// </summary>
    void Pull()
    {
        _input.Press(Start);
        _match.RunFor(0.02f);
        _input.Move(Start + Way);
        _match.RunFor(0.02f);
    }
}
