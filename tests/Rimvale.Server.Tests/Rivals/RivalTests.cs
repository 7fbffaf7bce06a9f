using Rimvale.Rules;

namespace Rimvale.Server.Tests;

public sealed class RivalTests
{
    static readonly RG_VDDataHolder Game = GameConfiguration.Load(Content.Root, DateTimeOffset.UtcNow).Game;

    static readonly DateTimeOffset Monday = new(2027, 1, 4, 0, 0, 0, TimeSpan.Zero);

    [Fact]
    public void A_seed_always_gives_the_same_bots()
    {
        var people = Rival.Generate(Game, 7, 100);
        Assert.Equal(people.Take(20), Rival.Generate(Game, 7, 20));
        Assert.NotEqual(people, Rival.Generate(Game, 8, 100));
        Assert.Equal(100, people.DistinctBy(static rival => rival.Name).Count());
        Assert.All(people, static rival => Assert.False(PlayerName.IsTooLong(rival.Name)));
        Assert.Contains(people, static rival => rival.Picture != "");
    }

    [Theory]
    [InlineData(7, 214, 8)]
    [InlineData(7, 3, 8)]
    [InlineData(1, 40, 4)]
    [InlineData(0.05, 40, 4)]
    public void The_points_of_a_bot_grow_match_by_match_up_to_its_goal(double days, int goal, int each)
    {
        var end = Monday.AddDays(days);
        Assert.All(Rival.Generate(Game, 7, 50), rival =>
        {
            var points = Enumerable.Range(0, 1001)
                .Select(part => rival.GetPoints(goal, each, Monday, end, Monday + (end - Monday) * part / 1000)).ToList();
            Assert.Equal((0, goal), (points[0], points[^1]));
            Assert.All(points.Zip(points.Skip(1)), pair => Assert.True(pair.First <= pair.Second));
            Assert.All(points, points => Assert.True(points == goal || points % each == 0));
        });
    }

    [Fact]
    public void Bots_rest_most_of_the_day_and_play_at_different_hours()
    {
        var people = Rival.Generate(Game, 7, 50);
        var hours = Enumerable.Range(0, 7 * 24).Select(hour =>
            people.Count(rival => GetPoints(rival, hour) < GetPoints(rival, hour + 1))).ToList();
        Assert.InRange(hours.Average(), 1, 15);
        Assert.True(hours.Count(static active => active > 0) > 100);

        static long GetPoints(Rival rival, int hour) => rival.GetPoints(1000, 1, Monday, Monday.AddDays(7), Monday.AddHours(hour));
    }
}
