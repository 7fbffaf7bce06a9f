/*
 * Tests how percentages of a league's 50 players become promotion, demotion and prize places.
 */
namespace Rimvale.Rules.Tests;

public sealed class LeagueZonesTests
{
    // A rank that is partly in two zones belongs to the better one.
    [Theory]
    [InlineData("in the middle", 1, 20, 20, 10, 40, 10)]
    [InlineData("with zones that end within a rank", 1, 25, 15, 13, 43, 10)]
    [InlineData("where few move up", 1, 10, 30, 5, 35, 5)]
    [InlineData("at the bottom", 0, 40, 10, 20, 50, 10)]
    [InlineData("at the top", 2, 10, 40, 0, 30, 10)]
    public void League_ranks_decide_who_moves_up_or_down_and_who_gets_a_box(string _, int league, int up, int down,
        int lastUp, int lastToStay, int lastBox)
    {
        // With 25 and 15 percent, 12.5 places move up, so 13 do, and 42.5 are above the demotion
        // zone, so 43 stay. The ten prizes go only to places that move up, except in the top
        // league, where nobody can.
        LeagueCategoryModel leagues = new()
        {
            leaguesInfo = [.. Enumerable.Range(1, 3).Select(id => new LeaguesInfo
            {
                League_Id = $"{id}", Total_Players = "50", Promotion_Zone = $"{up}", Demotion_Zone = $"{down}",
                Rank_Prize = [.. Enumerable.Repeat("oc18-o277", 10)],
            })],
        };
        var zones = leagues.GetZones(leagues.leaguesInfo[league]);
        // Counting matches gives the last place because each zone is an unbroken run.
        Assert.Equal(
            (lastUp, lastToStay, lastBox),
            (Enumerable.Range(1, 50).Count(place => zones.MovesUp(place, 1)),
                Enumerable.Range(1, 50).Count(place => !zones.MovesDown(place)),
                Enumerable.Range(1, 50).Count(place => zones.BringsPrize(place, 1))));
        // With 0 as second argument, even first place gets nothing.
        Assert.False(zones.MovesUp(1, 0) || zones.BringsPrize(1, 0));
    }
}
