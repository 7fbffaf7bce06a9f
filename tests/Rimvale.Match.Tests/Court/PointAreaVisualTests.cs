/*
 * The zones painted on the floor are checked in two ways. The first test sets up the visual alone
 * and measures the marker's edges against the court's ranges; the second plays zone cards in a
 * match and reads which picture is shown for the far zone.
 */
namespace Rimvale.Match.Tests;

public sealed class PointAreaVisualTests : IDisposable
{
    readonly Host _host = new(GameHost.Adapt(HostOptions.Headless));

    public void Dispose() => _host.Dispose();

    [Fact]
    public void A_zone_is_marked_where_its_balls_appear()
    {
        var court = new CourtModel
        {
            useSpecificPointRanges = true, x1_min = -4, x1_max = -2.5f, x2_min = -2.5f, x2_max = 0.5f, x3_min = 1, x3_max = 5
        };
        var visual = _host.Scenes.Persistent.Root.Add("Zones").Add<PointAreaVisual>();
        visual.Setup(new(_host.Random, court, leftLimit: -5.5f, rightLimit: 5.5f, fallback: default), useTugOfWar: false);
        visual.Mark(2);

        var marker = Assert.Single(visual.Object.Children, static it => it is { Name: "Marker", IsOn: true }).Get<Line>();
        // Points 0 and 1 form the left edge and points 3 and 2 the right one. They must meet the
        // limits of zone 2, -2.5 and 0.5.
        Assert.Equal((-2.5f, 0.5f), (AtShadows(marker.Points[0], marker.Points[1]), AtShadows(marker.Points[3], marker.Points[2])));

        // Finds where a slanted edge crosses the ground line. An edge from (0, -4) to (1, -2)
        // would cross a ground at -3 halfway, at 0.5.
        static float AtShadows(Vector2 near, Vector2 far) =>
            MathF.Round(float.Lerp(near.X, far.X, (CourtPack.GroundY - near.Y) / (far.Y - near.Y)), 3);
    }

    [Fact]
    public void The_floor_shows_how_many_points_a_basket_from_the_far_zone_brings()
    {
        using var match = new SimulatedMatch();
        match.Begin();
        Assert.Equal("zone-3-number", SeenOfFarZone());
        var bench = match.PlayCard(CARD_TYPE.ZONE_LOCK, byOpponent: true, value: 3);
        Assert.Equal("zone-3-pays-2", SeenOfFarZone());
        // The player's own card has priority over the opponent's, whichever was played first.
        match.PlayCard(CARD_TYPE.FREE_ZONE);
        Assert.Equal("zone-3-number", SeenOfFarZone());
        // With the player's own card in force, even a basket from zone 1 counts as one from zone
        // 3.
        Assert.Equal(3, match.State.LocalPlayerState.FindBasketZone(1));
        bench.ForceDispose();
        match.PlayCard(CARD_TYPE.ZONE_LOCK, byOpponent: false, value: 3);
        Assert.Equal("zone-3-number", SeenOfFarZone());

        string SeenOfFarZone()
        {
            // Pictures need time to fade, and only one far-zone picture may be fully opaque
            // afterwards. The folder is cut off its name.
            match.RunFor(0.5f);
            return Assert.Single(match.Driver.courtPack.PointAreas.Numbers.Children.Select(static it => it.Get<Sprite>()),
                static it => it.Alpha == 1 && it.Picture!.Name.Contains("zone-3")).Picture!.Name.Split('/')[1];
        }
    }
}
