namespace Rimvale.Engine.Tests;

public sealed class SpriteTests : IDisposable
{
    readonly Host _host = new(HostOptions.Headless);
    readonly FakeScreen _screen;
    readonly Sprite _sprite;

    public SpriteTests()
    {
        _screen = new FakeScreen(_host) { ShowsParts = true };
        _sprite = _host.Scenes.Persistent.Root.Add("Sprite").Add(new Sprite { Picture = _screen.Picture(100, 100) });
    }

    public void Dispose() => _host.Dispose();

    [Theory]
    [InlineData(FillDirection.Right, "X.X.")]
    [InlineData(FillDirection.Left, ".X.X")]
    [InlineData(FillDirection.Up, "..XX")]
    [InlineData(FillDirection.Down, "XX..")]
    [InlineData(FillDirection.Clockwise, ".X.X")]
    [InlineData(FillDirection.CounterClockwise, "X.X.")]
    public void A_half_filled_sprite_shows_half_of_its_picture(FillDirection direction, string corners)
    {
        _sprite.FillDirection = direction;
        _sprite.Fill = 0.5f;
        _screen.Paint();
        Assert.Equal(corners, string.Concat(
            new[] { (-40, 40), (40, 40), (-40, -40), (40, -40) }.Select(at => _screen.At(at.Item1, at.Item2) == Color.Black ? '.' : 'X')));
    }

    [Theory]
    [InlineData(0.1f)]
    [InlineData(0.37f)]
    [InlineData(0.8f)]
    [InlineData(0.999f)]
    public void A_circular_fill_ends_at_its_angle(float fill)
    {
        _sprite.FillDirection = FillDirection.Clockwise;
        _sprite.FillStart = 30;
        _sprite.Fill = fill;
        _screen.Paint();
        for (var degrees = 1; degrees < 360; degrees += 2)
        {
            // Check points on the square's edge, not on a circle, to include the square's corners.
            var (sin, cos) = MathF.SinCos(float.DegreesToRadians(30 - degrees));
            var at = new Vector2(cos, sin) * 49 / Math.Max(Math.Abs(cos), Math.Abs(sin));
            if (Math.Abs(degrees - fill * 360) < 1) continue;
            if (degrees < fill * 360) AssertPart((at + new Vector2(50)) / 100, at.X, at.Y);
            else Assert.Equal(Color.Black, _screen.At(at.X, at.Y));
        }
    }

    [Fact]
    public void A_sprite_rotates_around_its_pivot_and_can_be_mirrored()
    {
        _sprite.Pivot = new(0, 0);
        _screen.Paint();
        AssertPart(new(0.8f, 0.1f), 80, 10);
        _sprite.Object.Rotation = 90;
        _screen.Paint();
        AssertPart(new(0.8f, 0.1f), -10, 80);
        _sprite.IsMirrored = true;
        _screen.Paint();
        AssertPart(new(0.8f, 0.1f), -10, -80);
    }

    /// <summary>Next to a picture's transparent border, there may be pixels of a removed picture.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_sprite_never_shows_neighbouring_pictures_of_its_texture_page(bool isStretched)
    {
        if (isStretched) _sprite.Size = new(250, 130);
        _screen.Paint();
        // The border is a pixel wide. From its middle on, the colour of the next pixel would be mixed in.
        var most = TexturePages.Pixel / 2 + 1e-6f;
        Assert.All(_screen.Vertices.ToArray(), vertex => Assert.True(
            vertex.U >= -most && vertex.V >= -most && vertex.U <= 1 + most && vertex.V <= 1 + most, $"{vertex.U} {vertex.V}"));
    }

    [Fact]
    public void A_tiled_picture_repeats_up_to_the_size_of_the_sprite()
    {
        _sprite.IsTiled = true;
        _sprite.Size = new(250, 130);
        _sprite.Pivot = Vector2.Zero;
        _screen.Paint();
        AssertPart(new(0.3f, 0.6f), 30, 60);
        AssertPart(new(0.3f, 0.2f), 230, 120);
        Assert.Equal(Color.Black, _screen.At(252, 10));
        Assert.Equal(Color.Black, _screen.At(10, 132));
    }

    [Fact]
    public void The_borders_of_a_stretched_picture_keep_their_size()
    {
        // A button whose borders are given in its drawing: 40 points on each side, of a width of 216.
        _sprite.Picture = _host.Art["kit/button-main"];
        var slice = _sprite.Picture.Slice;
        var natural = _sprite.Picture.Size;
        Assert.NotEqual(0, slice.Left);
        _sprite.Pivot = Vector2.Zero;
        _sprite.Size = natural + new Vector2(500, 0);
        _screen.Paint();
        AssertPart(new(slice.Left / 2 / natural.X, 0.5f), slice.Left / 2, natural.Y / 2);
        AssertPart(new(1 - slice.Right / 2 / natural.X, 0.5f), natural.X + 500 - slice.Right / 2, natural.Y / 2);

        // If the sprite is too narrow for both borders, they shrink to fit.
        _sprite.Size = new(slice.Left / 2, natural.Y);
        _screen.Paint();
        AssertPart(new(slice.Left / 2 / natural.X, 0.5f), slice.Left / 4 * slice.Left / (slice.Left + slice.Right), natural.Y / 2);
    }

    /// <summary>Otherwise, single pixels between the parts would show what is behind the sprite.</summary>
    [Fact]
    public void The_parts_of_a_stretched_picture_share_their_corners_while_it_turns()
    {
        _sprite.Picture = _host.Art["kit/button-main"];
        _sprite.Size = _sprite.Picture.Size + new Vector2(333, 77);
        _screen.Paint();
        for (var degrees = 0; degrees < 90; degrees++)
        {
            _sprite.Object.Rotation = degrees;
            _screen.PaintOnce();
            // Three by three parts.
            Assert.Equal(4 * 4, _screen.Vertices.ToArray().Select(static vertex => vertex.Position).Distinct().Count());
        }
    }

    [Fact]
    public void A_sprite_fills_the_area_of_its_object()
    {
        var area = _sprite.Object.Add(new Area());
        area.Pivot = new(1, 0);
        area.SetSize(new(300, 200));
        _screen.Paint();
        AssertPart(new(0.9f, 0.25f), -30, 50);
        Assert.Equal(new Vector2(300, 200), _sprite.Size);
    }

    /// <summary>For example, a button that is pressed for the first time needs a picture that isn't rasterized yet.</summary>
    [Fact]
    public void The_previous_picture_stays_until_the_new_one_is_rasterized()
    {
        _screen.Paint();
        _sprite.Picture = _screen.Picture(400, 400);
        _screen.PaintOnce();
        AssertPart(new(0.9f, 0.5f), 40, 0);
        _screen.Paint();
        AssertPart(new(0.6f, 0.5f), 40, 0);

        // A picture from before the sprite was switched off doesn't come back.
        _sprite.Object.IsOn = false;
        _screen.PaintOnce();
        _screen.PaintOnce();
        (_sprite.Object.IsOn, _sprite.Picture) = (true, _screen.Picture(100, 100));
        _screen.PaintOnce();
        Assert.Equal(Color.Black, _screen.At(40, 0));
    }

    void AssertPart(Vector2 part, float x, float y)
    {
        var seen = _screen.At(x, y);
        Assert.Equal(part.X, seen.R / 255f, 0.02f);
        Assert.Equal(part.Y, seen.G / 255f, 0.02f);
    }
}
