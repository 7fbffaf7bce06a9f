namespace Rimvale.Match.Tests;

/// <summary>What single kinds of cards do to a match.</summary>
public sealed class KindTests : IDisposable
{
    readonly PlayedMatch _match = new(duration: 120);

    public KindTests()
    {
        _match.Begin();
        _match.RunUntil(() => _match.State.ballState == BallState.Ready);
    }

    public void Dispose() => _match.Dispose();

    [Fact]
    public void A_ball_that_was_thrown_burning_counts_as_such_though_the_fire_is_out()
    {
        BallThrowResult? result = null;
        _match.Driver.gameEventManager.OnBallResolved.Add((ball, it) => result = ball.enemyBall ? result : it);
        var fire = _match.PlayCard(CARD_TYPE.ON_FIRE, value: 1);
        _match.Throw();
        _match.RunUntil(() => !_match.State.LocalPlayerState.activeCards.Contains(fire));
        Assert.Null(result);
        _match.RunUntil(() => result is not null);
        Assert.Contains(new ScoreStep(fire.cardData.pointModifier, isMult: false), result!.scoreAnimSteps);
    }

    [Fact]
    public void A_miss_puts_the_fire_out()
    {
        var fire = _match.PlayCard(CARD_TYPE.ON_FIRE, value: 5);
        _match.Driver.BallThrowGestureCompleted(new(-2, 2));
        _match.RunUntil(() => fire.markedToDeactivate);
    }

    [Fact]
    public void A_ball_that_throws_itself_waits_until_it_may()
    {
        var ball = _match.Driver.worldSimulation.ball!;
        _match.State.playerInputEnabled = false;
        _match.PlayCard(CARD_TYPE.SLAM_DUNK, byOpponent: true);
        _match.RunFor(2);
        Assert.False(ball.isThrown);
        _match.State.playerInputEnabled = true;
        _match.RunUntil(() => ball.isThrown, atMost: 1);
        Assert.True(ball.CanSlam());
    }

    [Fact]
    public void With_a_crate_in_the_way_only_balls_that_met_it_count()
    {
        _match.PlayCard(CARD_TYPE.SKILL_SHOT, byOpponent: true, value: 1);
        // High above it, and in.
        var ball = _match.Throw()!;
        _match.RunUntil(() => ball.ballPhysicallyResolved);
        Assert.Equal((false, 0), (ball.didTouchPost, _match.State.LocalPlayerState.score));
        _match.Hand = new(_match.Driver, Skill.Expert, new(1));
        _match.RunUntil(() => _match.State.LocalPlayerState.score > 0);
        Assert.NotEmpty(_match.State.EnemyPlayerState.activeCards);
    }

    [Fact]
    public void A_rim_that_two_cards_have_painted_ends_in_its_own_colours()
    {
        var rim = _match.Driver.worldSimulation.basketPost.hoopGroup.foreSpriteRenderer;
        var own = rim.Picture;
        var gloves = _match.PlayCard(CARD_TYPE.CLEAN_SHOTS_ONLY, byOpponent: true);
        var white = rim.Picture;
        var vampire = _match.PlayCard(CARD_TYPE.VAMPIRE_BUCKETS);
        Assert.NotEqual(white, rim.Picture);
        gloves.ForceDispose();
        vampire.ForceDispose();
        _match.RunFor(0.5f);
        Assert.Equal(own, rim.Picture);
    }

    [Fact]
    public void The_dog_chases_off_the_newest_attack_and_the_next_one()
    {
        var attacks = _match.State.EnemyPlayerState.activeCards;
        var (old, recent) = (_match.PlayCard(CARD_TYPE.WINDY, byOpponent: true), _match.PlayCard(CARD_TYPE.GRAVITY, byOpponent: true));
        _match.PlayCard(CARD_TYPE.ATTACK_COUNTER, value: 2);
        Assert.Equal((false, false), (old.activated, recent.activated));

        var dog = _match.PlayCard(CARD_TYPE.ATTACK_COUNTER, value: 1);
        _match.PlayCard(CARD_TYPE.LOADING, byOpponent: true);
        _match.PlayCard(CARD_TYPE.SLOW_AIM, byOpponent: true);
        _match.RunFor(2);
        Assert.Equal([CARD_TYPE.SLOW_AIM], attacks.Select(static card => card.cardType));
        Assert.True(dog.markedToDeactivate);
    }

    [Fact]
    public void Ice_keeps_cards_from_being_played_until_it_melts()
    {
        using var match = new PlayedMatch(duration: 120, connect: static (_, order) =>
        {
            order.cardsDisabled = false;
            return new DummyMetaGameAdapter(order);
        });
        match.Begin();
        var hand = match.Driver.hudManager.rightCardHolder;
        Assert.Equal(3, hand.GetNumUsableCards());
        var freezer = match.PlayCard(CARD_TYPE.FREEZER, byOpponent: true, value: 2);
        Assert.Equal(1, hand.GetNumUsableCards());
        freezer.ForceDispose();
        match.RunFor(0.1f);
        Assert.Equal(3, hand.GetNumUsableCards());
    }
}
