namespace Rimvale.Game.Tests;

public sealed class ChatTimeTests
{
    [Theory]
    [InlineData(1, "chat_day_ago 1")]
    [InlineData(3, "chat_days_ago 3")]
    [InlineData(7, "chat_week_ago 1")]
    [InlineData(20, "chat_weeks_ago 2")]
    [InlineData(365, "chat_year_ago 1")]
    [InlineData(800, "chat_years_ago 2")]
    public void Chat_lines_older_than_a_day_show_how_long_ago_they_were_written(int days, string expected)
    {
        var time = ChatTime.Write(0, days * 86400L);
        Assert.Equal(expected, $"{time.Text} {time.Parameter}");
    }

    [Fact]
    public void New_chat_lines_show_the_time_of_day()
    {
        var here = DateTimeOffset.FromUnixTimeSeconds(1_700_000_000).ToLocalTime();
        Assert.Equal(here.ToString("HH:mm"), ChatTime.Write(1_700_000_000, 1_700_000_100).Text);
    }
}
