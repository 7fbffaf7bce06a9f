namespace Rimvale.Match.Tests;

public sealed class PointAreaVisualTests : IDisposable
{
    readonly Host _host = new(GameHost.Adapt(HostOptions.Headless));

    public void Dispose() => _host.Dispose();

    [Fact]
    public void A_zone_is_marked_where_its_balls_appear()
    {
        var court = new CourtModel { useSpecificPointRanges = true, x1_min = -4, x1_max = -2.5f, x2_min = -2.5f, x2_max = 0.5f, x3_min = 1, x3_max = 5 };
        var visual = _host.Scenes.Kept.Root.Add("Zones").Add<PointAreaVisual>();
        visual.Setup(new(_host.Random, court, leftLimit: -5.5f, rightLimit: 5.5f, fallback: default), useTugOfWar: false);
        visual.Mark(2);

        var marker = Assert.Single(visual.Object.Children, static it => it is { Name: "Marker", IsOn: true }).Get<Line>();
        Assert.Equal((-2.5f, 0.5f), (AtShadows(marker.Points[0], marker.Points[1]), AtShadows(marker.Points[3], marker.Points[2])));

        static float AtShadows(Vector2 near, Vector2 far) =>
            MathF.Round(float.Lerp(near.X, far.X, (CourtPack.GroundY - near.Y) / (far.Y - near.Y)), 3);
    }
}
