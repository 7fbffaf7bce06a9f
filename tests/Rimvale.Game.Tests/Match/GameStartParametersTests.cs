using Rimvale.Rules;

namespace Rimvale.Game.Tests;

public class GameStartParametersTests
{
    [Theory]
    [InlineData(RGGameType.Regular, true, 40f)]
    [InlineData(RGGameType.SpecialEvent_FreeShooter, false, 50f)]
    [InlineData(RGGameType.SpecialEvent_PVP_Streak, true, 50f)]
    [InlineData(RGGameType.Tournament_Streak, true, 50f)]
    [InlineData(RGGameType.FriendVsFriend, true, 40f)]
    [InlineData(RGGameType.SinglePlayerEvent, false, 0f)]
    public void Every_kind_knows_its_end(RGGameType kind, bool isRegular, float duration)
    {
        var order = new GameStartParameters { gameType = kind, gameDuration = 40, streak = new() { duration = 50 } };
        Assert.Equal((isRegular, duration), (order.isRegularGame, order.GetGameDuration()));
    }

    [Fact]
    public void A_match_that_runs_by_itself_needs_nobody()
    {
        var order = new GameStartParameters().InitForTesting();
        Assert.Equal((90f, "o84", "o84"), (order.GetGameDuration(), order.GetLocalBallId(), order.GetEnemyBallId()));
        Assert.False(order.IsSinglePlayerGame());

        var court = order.DetermineCourtType(isBotGame: true);
        Assert.Equal((Court.Generic, 1.1f, -0.22f, 2.44f), (court.court, court.hoopScale, court.minSpawnY, court.maxSpawnY));
        Assert.Same(court, order.DetermineCourtType(isBotGame: true));
    }
}
