/*
 * Each test plays cards in a simulated match and checks what they do to balls, scores, the hoop,
 * the screen or other cards. xUnit creates a new instance for each test case, so the constructor
 * gives each one a started match with a ball ready to throw, and Dispose ends it. The tests act
 * through PlayCard, Throw or a raw throw gesture and then move simulated time on with RunFor or
 * RunUntil. A check that directly follows PlayCard, with no run between them, demands an immediate
 * effect.
 */
namespace Rimvale.Match.Tests;

/// <summary>The effects of individual kinds of cards on a match.</summary>
public sealed class KindTests : IDisposable
{
    readonly SimulatedMatch _match = new(duration: 120);

    public KindTests()
    {
        _match.Begin();
        // Several tests read or throw the waiting ball in their first lines, so the match must
        // have reached this state before they start.
        _match.RunUntil(() => _match.State.ballState == BallState.Ready);
    }

    public void Dispose() => _match.Dispose();

    [Fact]
    public void A_burning_ball_brings_its_bonus_even_if_the_card_has_ended_since()
    {
        BallThrowResult? result = null;
        // Balls of the opponent can resolve in the meantime. They leave the stored result as it
        // is, so only the player's own ball can fill it.
        _match.Driver.gameEventManager.OnBallResolved.Add((ball, it) => result = ball.enemyBall ? result : it);
        var fire = _match.PlayCard(CARD_TYPE.ON_FIRE, value: 1);
        _match.Throw();
        // The card has to leave the active cards while the ball is still in the air. The null
        // check that follows proves this order; without it, the test could pass although the ball
        // had resolved first.
        _match.RunUntil(() => !_match.State.LocalPlayerState.activeCards.Contains(fire));
        Assert.Null(result);
        _match.RunUntil(() => result is not null);
        Assert.Contains(new ScoreStep(fire.cardData.pointModifier, isMult: false), result!.scoreAnimSteps);
    }

    [Fact]
    public void A_miss_ends_the_fire_card()
    {
        var fire = _match.PlayCard(CARD_TYPE.ON_FIRE, value: 5);
        // The test relies on this weak throw missing the hoop.
        _match.Driver.BallThrowGestureCompleted(new(-2, 2));
        _match.RunUntil(() => fire.markedToDeactivate);
    }

    [Fact]
    public void The_slam_dunk_card_throws_a_ball_only_when_its_side_is_allowed_to_throw()
    {
        var ball = _match.Driver.worldSimulation.ball!;
        // Input has to be off before the card is played, or the card could throw the ball at once.
        // After two seconds without a throw, turning it on must release the ball within one
        // second.
        _match.State.playerInputEnabled = false;
        _match.PlayCard(CARD_TYPE.SLAM_DUNK, byOpponent: true);
        _match.RunFor(2);
        Assert.False(ball.isThrown);
        _match.State.playerInputEnabled = true;
        _match.RunUntil(() => ball.isThrown, atMost: 1);
        Assert.True(ball.CanSlam());
    }

    [Fact]
    public void The_slam_dunk_card_gives_no_wings_to_a_ball_that_is_already_aimed()
    {
        var ball = _match.Driver.worldSimulation.ball!;
        // Wings would be added as children of this object, so an unchanged number of children
        // shows that there are none.
        var parts = ball.Tint.Object.Children.Count;
        new SimulatedInput(_match.Host).Drag(2, new(1500, 400), new(1620, 250));
        // The card must arrive after the drag has begun, because a ball that isn't aimed yet would
        // get its wings.
        _match.RunUntil(() => ball.didStartDragging);
        _match.PlayCard(CARD_TYPE.SLAM_DUNK, byOpponent: true);
        _match.RunFor(0.1f);
        Assert.Equal((parts, false), (ball.Tint.Object.Children.Count, ball.IsSlammable()));
    }

    [Fact]
    public void A_ball_that_a_swim_ring_flings_off_the_court_is_a_miss_before_it_lands()
    {
        _match.PlayCard(CARD_TYPE.RUBBER_RING, byOpponent: true, value: 1.5f);
        _match.RunFor(0.1f);
        var ball = _match.Driver.worldSimulation.ball!;
        // The ball starts slightly beside and above the edge of the hoop and is thrown steeply
        // down, so that it hits the ring and bounces away.
        ball.Object.WorldPosition = _match.Driver.worldSimulation.basketPost.GetHoopGroupEdgePointPosition() + new Vector2(0.4f, 1);
        _match.Driver.BallThrowGestureCompleted(new(-1, -10));
        _match.RunUntil(() => ball.ballPhysicallyResolved);
        // The position is read at the moment the ball resolves. A height above 5 shows that the
        // miss was called in flight and not on the ground.
        Assert.True(ball.Object.WorldPosition.Y > 5, $"{ball.Object.WorldPosition}");
    }

    [Fact]
    public void With_the_crate_card_only_balls_that_have_hit_the_crate_count()
    {
        _match.PlayCard(CARD_TYPE.SKILL_SHOT, byOpponent: true, value: 1);
        // This ball flies high above the crate and falls through the hoop.
        var ball = _match.Throw()!;
        _match.RunUntil(() => ball.ballPhysicallyResolved);
        // The ball went in without touching the post, so the score of 0 comes from the card's
        // condition and not from a bad throw.
        Assert.Equal((false, 0), (ball.didTouchPost, _match.State.LocalPlayerState.score));
        // From here on a simulated expert throws, and sooner or later one of its balls hits the
        // crate and scores.
        _match.SimulatedPlayer = new(_match.Driver, Skill.Expert, new(1));
        _match.RunUntil(() =>
        {
            // Keep the card in play, so that only balls that have hit the crate can score.
            if (_match.State.EnemyPlayerState.activeCards.Count == 0) _match.PlayCard(CARD_TYPE.SKILL_SHOT, byOpponent: true, value: 1);
            return _match.State.LocalPlayerState.score > 0;
        }, atMost: 40);
    }

    [Fact]
    public void If_two_cards_collect_points_only_one_gets_them_and_a_miss_clears_both()
    {
        Card[] cards = [_match.PlayCard(CARD_TYPE.STREAK_MULTIPLIER), _match.PlayCard(CARD_TYPE.STREAK_ONLY, byOpponent: true)];
        _match.Throw();
        // The points of the basket go to the opponent's card. The player's card and the player's
        // score both stay at 0, which shows that the points aren't counted twice.
        _match.RunUntil(() => cards[1].cardScore > 0);
        Assert.Equal((0, 0), (cards[0].cardScore, _match.State.LocalPlayerState.score));
        // The first card got nothing from the basket, so it is given 3 points by hand. Otherwise
        // the last check would pass even if a miss didn't clear this card.
        cards[0].TargetedUserChangedCardScore(3, hasScored: true);
        _match.RunUntil(() => _match.State.ballState == BallState.Ready);
        _match.Driver.BallThrowGestureCompleted(new(-2, 2));
        _match.RunUntil(() => cards[1].cardScore == 0);
        Assert.Equal(0, cards[0].cardScore);
    }

    [Fact]
    public void A_rim_gets_its_own_colours_back_after_two_cards_have_changed_it()
    {
        var rim = _match.Driver.worldSimulation.basketPost.hoopGroup.foreSpriteRenderer;
        var own = rim.Picture;
        var gloves = _match.PlayCard(CARD_TYPE.CLEAN_SHOTS_ONLY, byOpponent: true);
        var white = rim.Picture;
        var vampire = _match.PlayCard(CARD_TYPE.VAMPIRE_BUCKETS);
        Assert.NotEqual(white, rim.Picture);
        // The older card ends first. If the newer one simply put back the picture it had found,
        // the rim would end up with the white picture of the gloves instead of its own.
        gloves.ForceDispose();
        vampire.ForceDispose();
        _match.RunFor(0.5f);
        Assert.Equal(own, rim.Picture);
    }

    [Fact]
    public void The_thief_is_visible_before_the_result_even_if_it_has_taken_the_rest_of_the_time()
    {
        // Two seconds are left and the card takes five, so the time runs out as soon as the card
        // works.
        _match.State.gs.playTime = _match.State.gs.gameDuration - 2;
        _match.PlayCard(CARD_TYPE.KILL_THE_CLOCK, value: 5);
        _match.RunUntil(_match.State.IsTimeUp, atMost: 0.1f);
        _match.State.LocalPlayerState.score = 1;
        _match.RunFor(0.5f);
        // Time is already up here, but the thief must still be on the screen. It has to be gone
        // five seconds after the match is decided.
        Assert.Contains(Screens.Find<Sprite>(_match.Driver.hudManager.Object), static it => it.Picture?.Name == "effects/thief");
        _match.RunUntilDecided();
        _match.RunFor(5);
        Assert.DoesNotContain(Screens.Find<Sprite>(_match.Driver.hudManager.Object), static it => it.Picture?.Name == "effects/thief");
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Starlight_shows_numbers_on_the_floor_only_if_the_court_does(bool hasNumbers)
    {
        // The numbers must be hidden before the card is played, because the card's pictures are
        // read right after that.
        if (!hasNumbers) _match.Driver.courtPack.HidePointAreaUI();
        var light = _match.PlayCard(CARD_TYPE.FREE_ZONE).cardFx!.Object;
        var pictures = Screens.Find<Sprite>(light).Select(static it => it.Picture!.Name).ToList();
        Assert.Contains("effects/starlight-floor", pictures);
        Assert.Equal(hasNumbers, pictures.Contains("effects/starlight-1"));
    }

    [Fact]
    public void The_counter_card_ends_current_attacks_and_repels_the_next_one()
    {
        // This has to be the live list and not a snapshot, since the check at the end looks for a
        // card that is played later.
        var attacks = _match.State.EnemyPlayerState.activeCards;
        var (old, recent) = (_match.PlayCard(CARD_TYPE.WINDY, byOpponent: true), _match.PlayCard(CARD_TYPE.GRAVITY, byOpponent: true));
        // A value of 2 is enough for both active attacks, and they must end at once, without any
        // time passing.
        _match.PlayCard(CARD_TYPE.ATTACK_COUNTER, value: 2);
        Assert.Equal((false, false), (old.activated, recent.activated));

        // No attack is active now, so this card waits. Its value of 1 covers LOADING, the next
        // attack, and is then used up, so SLOW_AIM gets through.
        var dog = _match.PlayCard(CARD_TYPE.ATTACK_COUNTER, value: 1);
        _match.PlayCard(CARD_TYPE.LOADING, byOpponent: true);
        _match.PlayCard(CARD_TYPE.SLOW_AIM, byOpponent: true);
        _match.RunFor(2);
        Assert.Equal([CARD_TYPE.SLOW_AIM], attacks.Select(static card => card.cardType));
        Assert.True(dog.markedToDeactivate);
    }

    [Theory]
    [InlineData(CARD_TYPE.SLAM_DUNK)]
    [InlineData(CARD_TYPE.BRICK_WALL)]
    [InlineData(CARD_TYPE.STREAK_ONLY)]
    public void A_repelled_attack_card_is_shown_but_has_no_effect(CARD_TYPE kind)
    {
        var ball = _match.Driver.worldSimulation.ball!;
        var spot = ball.Object.WorldPosition;
        _match.PlayCard(CARD_TYPE.ATTACK_COUNTER, value: 1);
        var attack = _match.PlayCard(kind, byOpponent: true);
        // The effect must be missing from the start, while the card itself stays visible at 0.5
        // seconds and has gone by 1.5 seconds.
        Assert.DoesNotContain(attack.cardFx, _match.State.LocalPlayerState.effects);
        _match.RunFor(0.5f);
        Assert.True(attack.IsActiveInHierarchy);
        _match.RunFor(1);
        Assert.False(attack.IsActiveInHierarchy);
        // The same ball at the same place, not thrown, rules out both a slam dunk and a
        // replacement of the ball because of a wall.
        Assert.Equal((ball, false, spot), (_match.Driver.worldSimulation.ball, ball.isThrown, ball.Object.WorldPosition));
    }

    [Fact]
    public void The_player_gets_the_points_held_by_an_attack_card_when_the_card_is_countered()
    {
        var house = _match.PlayCard(CARD_TYPE.STREAK_ONLY, byOpponent: true);
        _match.Throw();
        _match.RunUntil(() => house.cardScore > 0);
        // The amount is saved before the counter card is played, because the label is expected to
        // be empty afterwards.
        var held = house.cardScore;
        _match.PlayCard(CARD_TYPE.ATTACK_COUNTER);
        _match.RunFor(0.1f);
        Assert.Equal((held, ""), (_match.State.LocalPlayerState.score, house.cardFx!.Object.FindBelow<Label>()!.Text));
    }

    [Fact]
    public void A_zone_card_moves_the_spot_of_the_anchor_card_permanently()
    {
        _match.PlayCard(CARD_TYPE.SAME_SPOT);
        var ball = _match.Driver.worldSimulation.ball!;
        // The zone must differ from the one of the waiting ball, or the move couldn't be seen: a
        // ball worth 1 leads to zone 3, any other to zone 1.
        var zone = ball.baseScore == 1 ? 3 : 1;
        var seat = _match.PlayCard(CARD_TYPE.ZONE_LOCK_OWN, value: zone);
        var first = ThrowAndAwaitNext();
        Assert.Equal(zone, first.baseScore);
        var spot = first.Object.WorldPosition;
        Assert.Equal(spot, ThrowAndAwaitNext().Object.WorldPosition);
        // Without the zone card the anchor must keep the new spot and not return to the one it had
        // before.
        seat.ForceDispose();
        Assert.Equal(spot, ThrowAndAwaitNext().Object.WorldPosition);

        // Throws the waiting ball and returns the one that takes its place, because a new spot is
        // checked on the next ball.
        RGBall ThrowAndAwaitNext()
        {
            _match.Throw();
            _match.RunUntil(() => _match.State.ballState == BallState.Ready);
            return _match.Driver.worldSimulation.ball!;
        }
    }

    [Fact]
    public void Ice_keeps_cards_from_being_played_until_it_melts()
    {
        // This test needs a hand of cards, so it starts its own match and enables cards in the
        // parameters before the adapter receives them.
        using var match = new SimulatedMatch(duration: 120, connect: static (_, parameters) =>
        {
            parameters.cardsDisabled = false;
            return new DummyMetaGameAdapter(parameters);
        });
        match.Begin();
        var hand = match.Driver.hudManager.rightCardHolder;
        Assert.Equal(3, hand.GetNumUsableCards());
        // A value of 2 freezes two of the three cards, so one stays usable until the ice is
        // disposed of.
        var freezer = match.PlayCard(CARD_TYPE.FREEZER, byOpponent: true, value: 2);
        Assert.Equal(1, hand.GetNumUsableCards());
        freezer.ForceDispose();
        match.RunFor(0.1f);
        Assert.Equal(3, hand.GetNumUsableCards());
    }

    [Theory]
    [InlineData(CARD_TYPE.BRICK_WALL, 0, -2, -12, 4)]
    [InlineData(CARD_TYPE.CEILING, 0, 0.5f, 0, 16)]
    [InlineData(CARD_TYPE.PONG, 0, 0.7f, -14, 2)]
    [InlineData(CARD_TYPE.BLIMP, -3.3f, 0, 0, 14)]
    [InlineData(CARD_TYPE.UFO, -0.8f, 5.5f, 0, -8)]
    public void Obstacles_stop_the_victims_balls_until_the_card_ends(CARD_TYPE kind, float x, float y, float right, float up)
    {
        // The flight without an obstacle is the yardstick: with the card the ball must end up more
        // than 0.8 away from it, and after the card less than 0.2.
        var free = Fly();
        var card = _match.PlayCard(kind, byOpponent: true);
        _match.RunFor(0.7f);
        var stopped = Fly();
        Assert.True(Vector2.Distance(free, stopped) > 0.8f, $"{free} {stopped}");
        card.ForceDispose();
        _match.RunFor(0.5f);
        Assert.True(Vector2.Distance(free, Fly()) < 0.2f);

        // Each flight has the same start, the same throw and the same 0.3 seconds, so a different
        // end position can only come from the obstacle.
        Vector2 Fly()
        {
            _match.RunUntil(() => _match.State.ballState == BallState.Ready);
            var ball = _match.Driver.worldSimulation.ball!;
            ball.Object.WorldPosition = new(x, y);
            _match.Driver.BallThrowGestureCompleted(new(right, up));
            _match.RunFor(0.3f);
            return ball.Object.WorldPosition;
        }
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_ball_in_the_ufos_beam_is_a_miss_and_is_only_visible_in_the_bag(bool isOwn)
    {
        // The victim is the side that didn't play the card, which is why the card is played by the
        // opponent when the ball is the player's own.
        var side = isOwn ? _match.Driver.Own : _match.Driver.Opponent;
        BallThrowResult? result = null;
        _match.Driver.gameEventManager.OnBallResolved.Add((ball, it) => result = ball.Side == side ? it : result);
        _match.PlayCard(CARD_TYPE.UFO, byOpponent: isOwn);
        _match.RunUntil(() => side.Court.ball is { isThrown: false });
        var ball = side.Court.ball!;
        // The spot is written for the player's side and mirrored for the opponent. From there the
        // ball is thrown straight up into the beam.
        ball.Object.WorldPosition = side.Mirror(new(-0.6f, -1));
        _match.Driver.ballHelper.ThrowBall(ball, new(0, 9));
        _match.RunUntil(() => result is not null, atMost: 1);
        Assert.False(result!.didScore);
        // The ball has to leave the court's list as soon as it resolves, while its picture, wake
        // and collider get another 0.1 seconds to be switched off.
        Assert.DoesNotContain(ball, side.Court.balls);
        _match.RunFor(0.1f);
        Assert.Equal((false, false, false),
            (ball.regularSpriteRenderer.IsActiveInHierarchy, ball.Wake.IsActiveInHierarchy, ball.ActorCollider.IsActiveInHierarchy));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Scores_are_hidden_only_from_the_victim_of_the_card(bool byOpponent)
    {
        var card = _match.PlayCard(CARD_TYPE.HIDE_SCORE, byOpponent);
        // The screen belongs to the local player, so both plates are hidden if the opponent played
        // the card, and neither is if the player did.
        Assert.Equal((byOpponent, byOpponent), (_match.Driver.Opponent.Plate.IsHidden, _match.Driver.Own.Plate.IsHidden));
        card.ForceDispose();
        _match.RunFor(0.1f);
        Assert.False(_match.Driver.Opponent.Plate.IsHidden);
    }
}
