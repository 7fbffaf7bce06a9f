/*
 * Drives a simulated match to check when the drag lesson plays and whether the gesture it teaches
 * scores. The two lesson tests begin the match, throw through BallThrowGestureCompleted and then
 * read isPlayingDragTutorial. The third checks the velocity formula through static helpers and
 * never begins its match.
 */
namespace Rimvale.Match.Tests;

public sealed class DragHintTests : IDisposable
{
    readonly SimulatedMatch _match = new();

    DragTutorial Lesson => _match.Driver.dragTutorial;

    public void Dispose() => _match.Dispose();

    [Fact]
    public void The_drag_hint_shows_a_drag_that_scores_until_the_player_has_scored()
    {
        _match.Begin();
        _match.RunUntil(() => Lesson.isPlayingDragTutorial);
        _match.RunFor(0.5f);
        Assert.Equal(_match.Driver.worldSimulation.ball!.Object.WorldPosition, Lesson.dragHand.Object.WorldPosition);
        var results = new List<bool>();
        _match.Driver.gameEventManager.OnBallResolved.Add((ball, result) =>
        {
            if (!ball.enemyBall) results.Add(result.didScore);
        });
        // The throw uses the lesson's own ideal drag, converted to a velocity, so the test fails
        // if the hint teaches a drag that misses.
        var taught = _match.Driver.trajectoryHelper.CalculateVelocityFromDrag(towardsGround: false, Lesson.GetIdealScreenDrag());
        _match.Driver.BallThrowGestureCompleted(taught);
        Assert.False(Lesson.isPlayingDragTutorial);

        _match.RunUntil(() => results.Count > 0 && _match.State.ballState == BallState.Ready);
        Assert.Equal([true], results);
        Assert.False(Lesson.isPlayingDragTutorial);
    }

    [Theory]
    [InlineData(1, true)]
    [InlineData(3, false)]
    public void The_drag_hint_returns_after_misses_unless_the_player_has_scored_often(int hits, bool comesBack)
    {
        _match.Begin();
        for (var hit = 1; hit <= hits; hit++)
        {
            _match.RunUntil(() => _match.Throw() is not null);
            _match.RunUntil(() => _match.State.LocalPlayerState.numBallsInTheAir == 0);
        }
        // The assertion at the top of the loop runs before each throw, so the hint must still be
        // hidden after four misses; only the fifth may bring it back.
        for (var miss = 0; miss < 5; miss++)
        {
            Assert.False(Lesson.isPlayingDragTutorial);
            _match.RunUntil(() => _match.State.ballState == BallState.Ready);
            _match.Driver.BallThrowGestureCompleted(new Vector2(3, 3));
            _match.RunUntil(() => _match.State.LocalPlayerState.numBallsInTheAir == 0);
        }
        _match.RunFor(2);
        Assert.Equal(comesBack, Lesson.isPlayingDragTutorial);
    }

    [Theory]
    [InlineData(-8, 2)]
    [InlineData(-4, -1)]
    public void The_ideal_velocity_brings_the_ball_down_on_the_target(float x, float y)
    {
        var velocity = GameManager.CalculateIdealVelocity(fallHeight: 3, new(x, y));
        // Horizontal speed is taken as constant, so x divided by it is the flight time. Both have
        // the same sign here, which keeps the time positive.
        var time = x / velocity.X;
        Assert.Equal(y, TrajectoryHelper.PlaceAfter(time, velocity).Y, 1e-3f);
        Assert.True(velocity.Y < 15 * time);
    }
}
