/*
 * Plays through the daily reward calendar as a client while moving the test server's clock. Time
 * passes and due work runs first, then the stored state is read; within a month, a day must be
 * reported as seen before the calendar moves on. A second test sets the day directly and claims it
 * at double value. xUnit creates the class anew for each test, so no test meets another's server.
 */
using System.Text.Json;
using System.Text.Json.Nodes;
using Rimvale.Rules;

namespace Rimvale.Server.Tests;

public sealed class CalendarTests : IDisposable
{
    readonly TestServer _server = new();

    public void Dispose() => _server.Dispose();

    [Fact]
    public async Task The_calendar_stays_at_each_day_until_the_player_has_seen_it()
    {
        using var client = _server.Connect();
        var player = await client.AddPlayer();
        Assert.Equal((1, 1), await Come());
        // January's first day brings a crate, the second 2 gems.
        Assert.Equal("o277", await Claim(1, 1));
        Assert.Equal("", await Claim(1, 1));
        Assert.Equal("", await Claim(1, 2));

        Assert.Equal((1, 2), await Pass(1));
        await Come();
        // The player didn't claim the second day, and hasn't seen the third.
        Assert.Equal((1, 3), await Pass(6));
        // Moving past day 2 turned its unclaimed 2 gems into an owed prize. Day 1 was claimed and
        // leaves none, hence the single entry.
        Assert.Equal(new(OwedFor.Day, "oc2-o2-2", 2, "o1"), Assert.Single(await _server.Look(player, static state => state.owed.prizes)));
        Assert.Equal((1, 3), await Come());
        Assert.Equal((1, 4), await Pass(1));

        // The next month begins even if the player is away. A year later, the same month starts again from its first day.
        Assert.Equal((2, 1), await Pass(25));
        Assert.Equal((2, 1), await Come());
        Assert.Equal((2, 1), await Pass(365));

        async Task<(int Month, int Day)> Pass(int days)
        {
            // The extra minute carries the clock just past the day boundary, and ApplyDue has to
            // run before the state is read.
            _server.Pass(TimeSpan.FromDays(days) + TimeSpan.FromMinutes(1));
            await _server.ApplyDue();
            return await _server.Look(player, static state => (state.calendar.month, state.calendar.day));
        }

        async Task<(int, int)> Come()
        {
            // Copies the record, so the day returned is the one from before the request.
            var today = await _server.Look(player, static state => state.calendar with { });
            await client.Ask(player, $"{{seeCalendarDay(day:{today.day}){{status}}}}");
            return (today.month, today.day);
        }

        async Task<string> Claim(int month, int day)
        {
            var details = (string)(await client.Ask(player,
                $"{{onCliamDailyCalendarReward(month:{month},day:{day},multipleCount:1){{status,rewardDetails}}}}"))["rewardDetails"]!;
            return details is "" ? "" : $"{JsonNode.Parse(details)!["boxType"]}";
        }
    }

    [Fact]
    public async Task Only_a_video_doubles_the_reward_of_a_calendar_day_and_the_contents_of_its_box()
    {
        using var client = _server.Connect();
        var player = await client.AddPlayer();
        await _server.Look(player, static state => { state.calendar.day = 5; return true; });
        // Without a video the double claim is refused and must leave the day unclaimed, or the
        // next claim would bring nothing.
        Assert.False((bool?)(await Claim())["validationResult"]);
        await _server.Look(player, static state => state.specialStats.has_unused_video = true);

        var reward = JsonSerializer.Deserialize<MatchRewards>((string)(await Claim())["rewardDetails"]!)!;
        // Even counts show the doubling, while the box itself stays a single o277.
        Assert.All(Codes.SplitItems(reward.cards), static card => Assert.Equal(0, card.Count % 2));
        Assert.Equal((0, "o277"), (reward.coins % 2, reward.boxType));
        Assert.False(await _server.Look(player, static state => state.specialStats.has_unused_video));

        Task<JsonNode> Claim() => client.Ask(player, "{onCliamDailyCalendarReward(month:1,day:5,multipleCount:2){status,rewardDetails}}");
    }
}
