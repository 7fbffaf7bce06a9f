/*
 * Tests the shapes of lines and trails by painting them on a FakeScreen and checking the colours
 * of points. Random lines are compared with Distance, which computes the distance to the path
 * independently of the engine's triangles.
 */
namespace Rimvale.Engine.Tests;

public sealed class RibbonTests : IDisposable
{
    readonly Host _host = new(HostOptions.Headless);
    readonly FakeScreen _screen;
    readonly SceneObject _object;

    public RibbonTests()
    {
        _screen = new FakeScreen(_host);
        _object = _host.Scenes.Persistent.Root.Add("Ribbon");
    }

    public void Dispose() => _host.Dispose();

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_line_covers_exactly_the_points_near_its_path(bool isClosed)
    {
        const float HalfWidth = 15;
        var line = _object.Add(new Line { Width = 2 * HalfWidth, IsClosed = isClosed });
        // The fixed seed repeats the same paths and points in each run.
        var random = new Random(7);
        for (var round = 0; round < 20; round++)
        {
            line.Points.Clear();
            // The points start at the corners of a square and move by at most 150, so each stays
            // in its own quadrant.
            for (var i = 0; i < 4; i++)
                line.Points.Add(
                    new Vector2(i % 3 == 0 ? -200 : 200, i < 2 ? 200 : -200) + new Vector2(random.Next(-150, 150), random.Next(-150, 150)));
            // A repeated point adds a segment without length, which must not disturb the shape.
            line.Points.Insert(1, line.Points[0]);
            _screen.Paint();
            for (var i = 0; i < 400; i++)
            {
                var at = new Vector2(random.Next(-400, 400), random.Next(-400, 400));
                var distance = Distance(at, line.Points, isClosed);
                // Points within 1 of the edge are skipped, since rounding could decide them either
                // way.
                if (distance < HalfWidth - 1) Assert.Equal(Color.White, _screen.At(at.X, at.Y));
                if (distance > HalfWidth + 1) Assert.Equal(Color.Black, _screen.At(at.X, at.Y));
            }
        }
    }

    [Fact]
    public void Widths_and_colours_change_along_the_line()
    {
        _object.Add(new Line
        {
            Points = [new(0, 0), new(400, 0)],
            Width = 100,
            EndWidth = 20,
            Colors = new Gradient((0, new(255, 0, 0)), (0.5f, new(255, 0, 0)), (0.5f, new(0, 255, 0)), (1, new(0, 255, 0))),
        });
        _screen.Paint();
        // Half the width shrinks from 50 to 10 over 400 units. It is 31 at x = 190, 29 at 210 and
        // 11 at 390. The two stops at 0.5 make the colour change abruptly at x = 200.
        Assert.Equal(new Color(255, 0, 0), _screen.At(190, 28));
        Assert.Equal(new Color(0, 255, 0), _screen.At(210, 28));
        Assert.Equal(Color.Black, _screen.At(210, 32));
        Assert.Equal(Color.Black, _screen.At(390, 13));
    }

    [Fact]
    public void A_trail_follows_its_object_and_disappears_when_the_object_stops()
    {
        _object.Add(new Trail { Width = 10, Seconds = 0.5f });
        for (var i = 0; i < 60; i++)
        {
            _object.Position = new(i * 5, 0);
            _host.RunFor(1 / 60f);
        }
        _screen.Paint();
        // The object ends at 295 after moving 300 units per second, so half a second of trail
        // reaches back to about 145.
        Assert.Equal(Color.White, _screen.At(290, 0));
        Assert.Equal(Color.White, _screen.At(160, 0));
        Assert.Equal(Color.Black, _screen.At(130, 0));

        _host.RunFor(0.25f);
        _screen.Paint();
        // A quarter of a second later, the tail has moved up by 75 units to about 220.
        Assert.Equal(Color.White, _screen.At(235, 0));
        Assert.Equal(Color.Black, _screen.At(205, 0));
        _host.RunFor(0.3f);
        _screen.Paint();
        Assert.Equal(Color.Black, _screen.At(290, 0));
    }

    static float Distance(Vector2 at, List<Vector2> path, bool isClosed)
    {
        var nearest = float.MaxValue;
        // A closed path starts at 0, where the modulo below pairs the first point with the last.
        for (var i = isClosed ? 0 : 1; i < path.Count; i++)
        {
            var (from, to) = (path[(i + path.Count - 1) % path.Count], path[i]);
            // Clamping keeps the nearest point on the segment. Equal ends would otherwise divide
            // zero by zero.
            var part = from == to ? 0 : Math.Clamp(Vector2.Dot(at - from, to - from) / Vector2.DistanceSquared(from, to), 0, 1);
            nearest = Math.Min(nearest, Vector2.Distance(at, Vector2.Lerp(from, to, part)));
        }
        return nearest;
    }
}
