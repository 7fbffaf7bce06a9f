namespace Rimvale.Match.Tests;

public class GameManagerBallHelperTests
{
    [Fact]
    public void Balls_appear_in_the_available_zones_according_to_their_chances()
    {
        using var match = new SimulatedMatch();
        match.Begin();
        var areas = match.Driver.courtPack.spawnAreas;
        var ball = new BallPropertyData { onePointerChance = 0.5f, twoPointerChance = 0.25f };
        AssertDraws(0.5f, 0.25f, 0.25f);

        // Without the far zone, the chances of the near and the middle zone keep their proportion. If a card requires the far zone, balls
        // appear in the middle zone instead.
        CloseFarZone();
        AssertDraws(0.667f, 0.333f, 0);
        match.PlayCard(CARD_TYPE.ZONE_LOCK, byOpponent: true, value: 3);
        AssertDraws(0, 0, 1);
        CloseFarZone();
        AssertDraws(0, 1, 0);

        void CloseFarZone() => areas.UpdateExclusionZones([new(new(areas.x3_min, -9), new(9, 9))], match.Driver.Own);

        void AssertDraws(params float[] expected)
        {
            const int Draws = 20_000;
            var counts = new int[3];
            var random = new Random(1);
            for (var i = 0; i < Draws; i++) counts[GameManagerBallHelper.GetRandomArea(random, ball, areas, match.Driver.Own) - 1]++;
            for (var i = 0; i < 3; i++) Assert.Equal(expected[i], counts[i] / (float)Draws, tolerance: 0.015f);
        }
    }

    [Theory]
    [InlineData(null, 0f, 1f, false)]
    [InlineData(CARD_TYPE.LOADING, 2f, 3f, true)]
    [InlineData(CARD_TYPE.PISTONS, 5f, 0.1f, false)]
    public void Cards_change_the_wait_for_the_next_ball(CARD_TYPE? card, float value, float wait, bool isSlow)
    {
        using var match = new SimulatedMatch();
        match.Begin();
        match.RunUntil(() => match.State.ballState == BallState.Ready);
        if (card is { } type) match.PlayCard(type, byOpponent: type == CARD_TYPE.LOADING, value: value);
        match.Throw();
        var next = match.Driver.Own.Balls.Scheduled!;
        Assert.Equal((wait, isSlow), (next.secondsToMake, next.requiresLoadingAnimation));
    }

    [Fact]
    public void A_waiting_ball_is_moved_if_a_card_needs_its_spot_but_the_opponents_ball_stays()
    {
        using var match = new SimulatedMatch();
        match.Begin();
        match.RunUntil(() => match.Driver.worldSimulation.ball is not null && match.Driver.enemyWorldSimulation.ball is not null);
        var (ball, other) = (match.Driver.worldSimulation.ball!, match.Driver.enemyWorldSimulation.ball!);
        var spot = ball.Object.WorldPosition;
        match.Driver.courtPack.spawnAreas.UpdateExclusionZones([new(spot - new Vector2(0.5f, 9), spot + new Vector2(0.5f, 9))],
            match.Driver.Own);
        match.Driver.worldSimulation.ExclusionZonesUpdated();
        match.Driver.enemyWorldSimulation.ExclusionZonesUpdated();

        match.RunUntil(() => match.Driver.worldSimulation.ball is { } next && next != ball);
        Assert.True(ball.IsDestroyed);
        Assert.False(other.IsDestroyed);
        Assert.True(MathF.Abs(match.Driver.worldSimulation.ball!.Object.WorldPosition.X - spot.X) > 0.2f);
    }
}
