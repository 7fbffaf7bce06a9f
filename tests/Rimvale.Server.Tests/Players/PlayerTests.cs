namespace Rimvale.Server.Tests;

public sealed class PlayerTests
{
    const int Hour = 3600;
    const int Start = 1_800_000_000;

    [Theory]
    [InlineData("the best hand, all day long", 22, 24, 0, 24 * Hour / 22)]
    [InlineData("who says so again and again", 5, 1, 0, 200 + 5)]
    [InlineData("who does so all day long", 5, 24, 0, 24 * 200 + 5)]
    [InlineData("who saves a week for it", 5, 1, 168, 200 + 49)]
    public void Nobody_wins_more_often_than_the_best_hand_could(string who, int every, int hours, int hoursBefore, int wins)
    {
        var player = new Player { id = "p", installed = 1000L * (Start - hoursBefore * Hour) };
        var count = 0;
        for (var now = Start + every; now <= Start + hours * Hour; now += every)
        {
            if (!player.HasTimeForWin(now)) continue;
            player.UseTimeForWin(now);
            count++;
        }
        Assert.True(count == wins, $"{who}: {count}");
    }

    [Fact]
    public void Who_has_won_while_the_clock_was_ahead_may_win_again()
    {
        var player = new Player { id = "p", installed = 1000L * Start };
        player.UseTimeForWin(Start + 24 * Hour);
        Assert.True(player.HasTimeForWin(Start + Hour));
    }
}
