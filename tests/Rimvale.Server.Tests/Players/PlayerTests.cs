/*
 * Checks the limit on how often a player can win, which HasTimeForWin tests and UseTimeForWin
 * spends, by passing in times directly instead of running a server.
 */
namespace Rimvale.Server.Tests;

public sealed class PlayerTests
{
    const int Hour = 3600;
    const int Start = 1_800_000_000;

    /// <summary>
    /// The expected counts allow 200 wins an hour, one per 18 seconds, plus 5 for a new player or
    /// 49 after a week. A win every 22 seconds stays below that, so all 3927 in a day count, while
    /// 720 reports in an hour yield 205.
    /// </summary>
    [Theory]
    [InlineData("the best player, all day long", 22, 24, 0, 24 * Hour / 22)]
    [InlineData("false reports for an hour", 5, 1, 0, 200 + 5)]
    [InlineData("false reports all day long", 5, 24, 0, 24 * 200 + 5)]
    [InlineData("false reports after a week without matches", 5, 1, 168, 200 + 49)]
    public void Players_cannot_win_more_often_than_is_humanly_possible(string who, int every, int hours, int hoursBefore, int wins)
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
    public void A_win_while_the_servers_clock_was_ahead_does_not_prevent_the_next_win()
    {
        var player = new Player { id = "p", installed = 1000L * Start };
        player.UseTimeForWin(Start + 24 * Hour);
        Assert.True(player.HasTimeForWin(Start + Hour));
    }
}
