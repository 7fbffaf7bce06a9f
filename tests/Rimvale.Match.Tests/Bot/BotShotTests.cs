namespace Rimvale.Match.Tests;

public sealed class BotShotTests : IDisposable
{
    static readonly ShotGuidance StraightHit = new(shouldMakeShot: true, mustStraightShot: true, mustBankShot: false);

    readonly SimulatedMatch _match = new();

    BasketPost Post => _match.Driver.enemyWorldSimulation.basketPost;

    public void Dispose() => _match.Dispose();

    [Theory]
    [InlineData(CARD_TYPE.NONE, 0, 0.3f)]
    [InlineData(CARD_TYPE.GRAVITY, 0.5f, 0.3f)]
    [InlineData(CARD_TYPE.WINDY, 3, 0.3f)]
    [InlineData(CARD_TYPE.BRICK_WALL, 1, 0.3f)]
    [InlineData(CARD_TYPE.CEILING, 1, 0.1f)]
    public void The_bot_hits_the_hoop_despite_the_players_cards(CARD_TYPE card, float value, float aboveHoop)
    {
        _match.Begin();
        if (card != CARD_TYPE.NONE) _match.PlayCard(card, value: value);
        var hoop = Post.GetHoopMiddlePosition();
        for (var seed = 0; seed < 20; seed++)
        {
            var ball = new Vector2(-4 + 0.3f * seed, -1 + 0.1f * seed);
            var velocity = new BotShot(new Random(seed), Post, _match.State.EnemyPlayerState.effects).Aim(ball, StraightHit);
            // The bot only estimates how heavy the ball is, so expect the middle of its estimates.
            var gravity = card == CARD_TYPE.GRAVITY ? 15 + value * 15 * 0.985f : 15;
            var wind = card == CARD_TYPE.WINDY ? -value : 0;
            var fall = velocity.Y * velocity.Y - 2 * gravity * (hoop.Y + aboveHoop - ball.Y);
            var time = (velocity.Y + MathF.Sqrt(fall)) / gravity;
            var landing = ball.X + velocity.X * time + wind / 2 * time * time;
            Assert.Equal(hoop.X, landing, card == CARD_TYPE.GRAVITY ? 0.25f : 0.01f);
        }
    }

    [Fact]
    public void The_bot_throws_off_the_board_if_only_bank_shots_count()
    {
        _match.Begin();
        _match.PlayCard(CARD_TYPE.ONLY_BANK_SHOT);
        _match.RunUntil(() => _match.Driver.ballHelper.CanThrow(_match.Driver.Opponent));
        var ball = _match.Driver.enemyWorldSimulation.ball!;
        var didScore = false;
        _match.Driver.gameEventManager.OnBallResolved.Add((_, result) => didScore = result.didScore);
        _match.Driver.ballHelper.ThrowBall(ball,
            new BotShot(new Random(1), Post, _match.State.EnemyPlayerState.effects).Aim(ball.Object.WorldPosition, StraightHit));
        _match.RunUntil(() => ball.ballPhysicallyResolved);
        Assert.True(ball.didTouchWood);
        Assert.True(didScore);
    }
}
