namespace Rimvale.Match.Tests;

/// <summary>Cards that change a hoop: its pictures, its colliders and the check for baskets must fit together.</summary>
public sealed class HoopKindTests : IDisposable
{
    readonly SimulatedMatch _match = new(duration: 120);
    readonly List<BallThrowResult> _results = [];

    public HoopKindTests()
    {
        _match.Begin();
        _match.Driver.gameEventManager.OnBallResolved.Add((ball, result) =>
        {
            if (!ball.enemyBall) _results.Add(result);
        });
    }

    BasketPost Post => _match.Driver.courtPack.leftBasketPost;

    public void Dispose() => _match.Dispose();

    [Fact]
    public void A_ball_in_the_second_hoop_costs_points_only_once_and_the_score_shows_it()
    {
        _match.PlayCard(CARD_TYPE.TWO_BASKETS, byOpponent: true, value: 2);
        _match.RunFor(1);
        Drop(Post.GetHoopGroupEdgePointPosition() + new Vector2(0.75f, 1));
        _match.RunUntil(() => _results.Exists(static result => !result.intermediaryResult));
        Assert.Equal([-2, 0], _results.Select(static result => result.deltaLocalScore));
        Assert.Equal(-2, _match.State.LocalPlayerState.score);
        _match.RunUntil(() => _match.Driver.hudManager.rightScoreDisplay!.GetDisplayedScore() == -2);

        // The real hoop still works as usual.
        Drop(Post.GetHoopMiddlePosition() + new Vector2(0, 1));
        _match.RunUntil(() => _results is [.., { didScore: true }]);
    }

    [Theory]
    [InlineData(CARD_TYPE.MOVING_HOOPS, 0.7f)]
    [InlineData(CARD_TYPE.HOOP_TILT_UP, 0.8f)]
    [InlineData(CARD_TYPE.HOOP_TILT_DOWN, 0.8f)]
    [InlineData(CARD_TYPE.DR_DIET, 0.7f)]
    [InlineData(CARD_TYPE.KIDS_HOOP, 0.7f)]
    public void A_ball_scores_where_the_changed_hoop_is_drawn(CARD_TYPE kind, float value)
    {
        var usual = Post.GetHoopMiddlePosition();
        _match.PlayCard(kind, byOpponent: true, value: value);
        _match.RunFor(1.2f);
        var hoop = Post.GetHoopMiddlePosition();
        Assert.NotEqual(usual, hoop);
        Drop(hoop + new Vector2(0, 0.5f));
        _match.RunUntil(() => _results.Count > 0);
        Assert.True(_results[0].didScore);
    }

    [Theory]
    [InlineData(null, true, true)]
    [InlineData(CARD_TYPE.BACKBOARD_GONE, false, false)]
    [InlineData(CARD_TYPE.KIDS_HOOP, false, false)]
    [InlineData(CARD_TYPE.SOFT_BACKBOARD, true, false)]
    public void Balls_bounce_off_the_board_as_it_is_drawn(CARD_TYPE? kind, bool meetsBoard, bool comesBack)
    {
        if (kind is { } card) _match.PlayCard(card, byOpponent: card != CARD_TYPE.SOFT_BACKBOARD, value: 0.9f);
        _match.RunFor(1);
        // Aim at the upper part of the normal board. The board of a toy hoop is too small to be hit there.
        var ball = Drop(Post.GetHoopGroupPosition() + new Vector2(1.5f, 1.9f), new(-9, 1));
        _match.RunFor(0.25f);
        Assert.Equal(meetsBoard, ball.didTouchWood);
        Assert.Equal(comesBack, ball.rigidBody.Velocity.X > 1);
    }

    [Fact]
    public void Figures_on_a_hoop_move_onto_the_toy_hoop_that_replaces_it()
    {
        var pillow = _match.PlayCard(CARD_TYPE.SOFT_BACKBOARD);
        _match.RunFor(0.5f);
        var goose = pillow.cardFx!.Object.Find("Seat")!;
        var place = goose.WorldPosition;
        var toy = _match.PlayCard(CARD_TYPE.KIDS_HOOP, byOpponent: true, value: 0.9f);
        _match.RunFor(1);
        Assert.True(goose.WorldPosition.X > place.X + 1);
        var ball = Drop(Post.GetHoopGroupPosition() + new Vector2(1.5f, 1.9f), new(-9, 1));
        _match.RunFor(0.25f);
        Assert.False(ball.didTouchWood);
        toy.ForceDispose();
        _match.RunFor(1);
        Assert.Equal((place, Vector2.One), (goose.WorldPosition, Post.OnBoard.Scale));
    }

    [Fact]
    public void The_magnet_bends_a_falling_ball_towards_the_hoop_and_lets_it_pass_the_rim()
    {
        var place = Post.GetHoopGroupEdgePointPosition() + new Vector2(0.05f, 0.8f);
        _match.PlayCard(CARD_TYPE.MAGNET, value: 1.3f);
        _match.RunFor(0.5f);
        Drop(place);
        _match.RunUntil(() => _results.Count > 0);
        Assert.True(_results[0].isCleanShot);
    }

    [Fact]
    public void A_rim_shows_the_newest_look_that_has_not_been_removed()
    {
        var (hoop, art) = (Post.hoopGroup, _match.Host.Art);
        var usual = hoop.foreSpriteRenderer.Picture;
        var (ring, gloves) = (art["effects/swim-ring-front"], art["match/rim-front"]);
        hoop.PutOn("ring", ring, ring);
        hoop.PutOn("gloves", gloves, gloves);
        hoop.TakeOff("ring");
        Assert.Equal(gloves, hoop.foreSpriteRenderer.Picture);
        hoop.TakeOff("gloves");
        Assert.Equal(usual, hoop.foreSpriteRenderer.Picture);
    }

    /// <summary>Throws the player's ball, and moves it to another position at once.</summary>
    RGBall Drop(Vector2 from, Vector2 velocity = default)
    {
        _match.RunUntil(() => _match.State.ballState == BallState.Ready);
        var ball = _match.Throw()!;
        ball.CourseCorrection(from, velocity, 0);
        return ball;
    }
}
