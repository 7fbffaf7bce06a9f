/*
 * Tests how the host finds pictures, rasterizes them and removes them again. xUnit creates the
 * class anew for each test, so a test starts with its own temporary folder and host. Tests drive
 * the frames by hand: BeginFrame starts a frame, and RegionFor asks for a picture in a size, which
 * can start rasterizing that goes on after the call. The helpers therefore repeat frames until
 * IsRasterizing is false. ShowOn connects the host to Pages, which keeps a copy of each bitmap and
 * the numbers of the pages still in use, so that tests can check sizes, colours and removals.
 */
using System.Diagnostics;
using SkiaSharp;

namespace Rimvale.Engine.Tests;

public sealed class ArtTests : IDisposable
{
    readonly string _content = Directory.CreateTempSubdirectory("art").FullName;
    readonly Host _host;
    readonly Pages _pages = new();

    public ArtTests()
    {
        // Write doesn't create folders, so this one must exist before the first picture is
        // written.
        Directory.CreateDirectory(Path.Combine(_content, "art", "kit"));
        Write("dot",
            """<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 30 20" data-pivot="10 5" data-slice="8 6 4 2"><rect width="30" height="20" fill="#ff0000"/></svg>""");
        // With these options a missing picture is logged and replaced, whereas
        // HostOptions.Headless makes it throw.
        _host = new Host(new HostOptions { ContentFolder = _content });
    }

    public void Dispose()
    {
        // The host goes first, so that it no longer exists when the folder it reads from is
        // deleted.
        _host.Dispose();
        Directory.Delete(_content, recursive: true);
    }

    [Fact]
    public void The_size_of_a_picture_is_known_without_a_screen()
    {
        var dot = _host.Art["kit/dot"];

        // ShowOn hasn't been called, so these values come without any rasterizing. The file
        // measures the pivot from the top and Pivot from the bottom: 20 - 5 = 15.
        Assert.Equal((new Vector2(30, 20), new Vector2(10, 15), new Slice(8, 6, 4, 2)), (dot.Size, dot.Pivot, dot.Slice));
        Assert.Same(dot, _host.Art["kit/dot"]);
        Assert.True(_host.Art.Load("kit").IsDone);

        // A glow of 5 adds 5 on every side, so 30 by 20 becomes 40 by 30. The pivot moves by 5 in
        // both directions to stay at the same point of the drawing.
        var glowing = dot.With(Look.Glow(Color.White, 5));
        Assert.Equal((new Vector2(40, 30), new Vector2(15, 20)), (glowing.Size, glowing.Pivot));
    }

    [Theory]
    [InlineData("kit/nothing", null)]
    [InlineData("../../secret", null)]
    [InlineData("kit/broken", "<svg viewBox='0 0 10 10'")]
    [InlineData("kit/sizeless", "<svg xmlns='http://www.w3.org/2000/svg'/>")]
    [InlineData("kit/lying", "<svg xmlns='http://www.w3.org/2000/svg' viewBox='0 0 10 10'><g></svg>")]
    public void A_missing_or_broken_picture_is_logged_and_replaced_by_a_placeholder(string name, string? svg)
    {
        // The name includes the folder, which Write adds itself, so only its last part is passed
        // on.
        if (svg is not null) Write(Path.GetFileName(name), svg);
        var errors = new List<string>();
        void Hear(LogLevel level, string text)
        {
            lock (errors) errors.Add(text);
        }
        // The handler stays subscribed during both the lookup and the drawing, as either may
        // report the error. It is removed afterwards so that it doesn't collect errors of later
        // tests.
        Log.Written += Hear;
        var print = Draw(_host.Art[name], 1);
        Log.Written -= Hear;

        Assert.Contains(errors, error => error.Contains($"\"{name}\"", StringComparison.Ordinal));
        Assert.Equal(new SKColor(0xFF, 0x00, 0xC8), print.At(print.Width / 2, 1));
    }

    [Fact]
    public void A_missing_picture_throws_in_tests()
    {
        // This needs a host of its own, because the one of the class replaces missing pictures
        // instead of throwing.
        using var host = new Host(HostOptions.Headless with { ContentFolder = _content });
        Assert.Contains("kit/bar-fill-pink", Assert.Throws<InvalidOperationException>(() => host.Art["kit/bar-fill-pink"]).Message,
            StringComparison.Ordinal);
        Assert.Throws<InvalidOperationException>(() => host.Art.Load("kitt"));
    }

    [Fact]
    public void A_picture_is_rasterized_again_when_it_is_shown_larger()
    {
        var dot = _host.Art["kit/dot"];
        Assert.Equal((30, 20), Draw(dot, 1).Size);
        // The bitmap for density 1 also serves 0.8, so none of 24 by 16 is made.
        Assert.Equal((30, 20), Draw(dot, 0.8f).Size);
        // The existing size is used while the new one is being rasterized.
        Assert.True(dot.RegionFor(2).IsDrawable);
        Assert.Equal((60, 40), Draw(dot, 2).Size);
        Assert.Equal((30, 20), Draw(dot, 1).Size);
        // Four draws have added two bitmaps, since the one for density 1 was kept and used again.
        Assert.Equal(2, _pages.Added.Count);

        // A picture that shrinks and grows again isn't rasterized in each size on the way, but one that stays small is.
        foreach (var density in new[] { 0.5f, 0.25f, 0, 0.25f, 0.5f, 1 })
        {
            _host.Art.BeginFrame();
            Assert.True(dot.RegionFor(density).IsDrawable);
            Assert.False(_host.Art.IsRasterizing);
        }
        // Staying at 0.5 for ten frames gets the small size requested. Draw alone wouldn't wait
        // for it, because the larger bitmap is already drawable and nothing is being rasterized
        // yet.
        for (var frame = 0; frame < 10; frame++)
        {
            _host.Art.BeginFrame();
            dot.RegionFor(0.5f);
        }
        Assert.Equal((15, 10), Draw(dot, 0.5f).Size);
    }

    [Fact]
    public void Pictures_are_removed_with_the_scene_that_needed_them()
    {
        // Each picture has a different width, which identifies it on the pages.
        string[] names = ["court", "banner", "home", "everywhere", "panel"];
        // The view box is i + 1 wide, so at density 1 the court is 1 pixel wide and the panel 5.
        // Live turns the width back into a name.
        for (var i = 0; i < names.Length; i++)
            Write(names[i], $"""<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 {i + 1} 10"><rect width="10" height="10"/></svg>""");
        _host.Art.ShowOn(_pages, 1);
        _host.Scenes.Add("Match", static _ => { }, () => Prepare("court", "banner", "everywhere"));
        _host.Scenes.Add("Home", static _ => { }, () => Prepare("home", "everywhere"));

        Open("Match");
        Show(2000, "court", "everywhere");
        // The banner is only shown at the end of the match, but must stay loaded until then.
        Assert.Equal(["banner", "court", "everywhere"], Live());
        Open("Home");
        Show(100, "home", "everywhere");
        // Home doesn't load the court or the banner, so both are gone, while the picture that both
        // scenes load stays.
        Assert.Equal(["everywhere", "home"], Live());

        // No scene has loaded the panel. It survives 100 frames without use, but not 2000 more.
        // The picture named everywhere isn't shown any more either, but stays because Home loaded
        // it.
        Show(1, "panel");
        Show(100, "home");
        Assert.Contains("panel", Live());
        Show(2000, "home");
        Assert.Equal(["everywhere", "home"], Live());

        void Open(string scene)
        {
            // Loading only gets on while frames run, so they are run without showing any pictures.
            var load = _host.Scenes.Load(scene);
            while (!load.IsDone) Show(1);
        }

        IEnumerator<Wait> Prepare(params string[] pictures)
        {
            yield return Wait.For(_host.Art.Load(pictures.Select(name => _host.Art[$"kit/{name}"])));
        }

        // Runs at least this many frames of 1/60 second, and more while something is being
        // rasterized. Calling RegionFor in a frame is what counts as using a picture.
        void Show(int frames, params string[] pictures)
        {
            for (var frame = 0; frame < frames || _host.Art.IsRasterizing; frame++)
            {
                _host.Frame(1 / 60f);
                _host.Art.BeginFrame();
                foreach (var name in pictures) _host.Art[$"kit/{name}"].RegionFor(1);
            }
        }

        IEnumerable<string> Live() => _pages.Live.Select(page => names[_pages.Added[page].Width - 1]).Order();
    }

    [Fact]
    public void Loaded_pictures_stay_for_some_seconds_even_above_the_memory_limit()
    {
        foreach (var name in (string[])["sky", "sea"])
            Write(name, """<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 4000 4000"><rect width="10" height="10"/></svg>""");
        Write("passing", """<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 1 10"><rect width="10" height="10"/></svg>""");
        _host.Art.ShowOn(_pages, 1);
        Show(1, "sky", "sea");
        // The dot is loaded but never shown, and the passing picture is shown but never loaded.
        // After 300 frames only the passing one is gone. After 700 more, the dot is removed too.
        var results = _host.Art.Load([_host.Art["kit/dot"]]);
        Show(1, "sky", "sea", "passing");
        Show(300, "sky", "sea");
        Assert.Equal([30, 4000, 4000], Live());
        Assert.True(results.IsDone);
        Show(700, "sky", "sea");
        Assert.Equal([4000, 4000], Live());

        void Show(int frames, params string[] pictures)
        {
            for (var frame = 0; frame < frames || _host.Art.IsRasterizing; frame++)
            {
                // While pictures are being rasterized, make each frame last as long as in the game. In faster frames, pictures would count
                // as unused too early.
                if (_host.Art.IsRasterizing) Thread.Sleep(16);
                _host.Art.BeginFrame();
                foreach (var name in pictures) _host.Art[$"kit/{name}"].RegionFor(1);
            }
        }

        IEnumerable<int> Live() => _pages.Live.Select(page => _pages.Added[page].Width).Order();
    }

    [Fact]
    public void Unused_sizes_of_a_picture_are_removed()
    {
        var dot = _host.Art["kit/dot"];
        for (var density = 1; density < 10; density++)
        {
            _host.Art.ShowOn(_pages, density);
            // Wait until the window's size is stable and the picture is rasterized, and then until its old size has been removed.
            Show(frames: 20, density);
            Show(frames: 200, density);
            // At density 3, for example, the bitmap 90 pixels wide must be there and the one of 60
            // pixels gone. Single fails if an old size is left or the page is empty.
            Assert.Equal(30 * density, Assert.Single(_pages.Live.Select(page => _pages.Added[page].Width)));
        }

        void Show(int frames, float density)
        {
            for (var frame = 0; frame < frames || _host.Art.IsRasterizing; frame++)
            {
                _host.Art.BeginFrame();
                dot.RegionFor(density);
            }
        }
    }

    [Theory]
    [InlineData("grey")]
    [InlineData("silhouette")]
    [InlineData("outline")]
    public void A_look_such_as_grey_is_applied_when_a_picture_is_rasterized(string name)
    {
        // Grey weighs red with 0.299, so pure red becomes 0.299 * 255 = 76. Grey and silhouette
        // recolour the rectangle up to its corner.
        var (look, middle, corner) = name switch
        {
            "grey" => (Look.Grey, new SKColor(76, 76, 76), new SKColor(76, 76, 76)),
            "silhouette" => (Look.Silhouette(new Color(0, 255, 0)), new SKColor(0, 255, 0), new SKColor(0, 255, 0)),
            _ => (Look.Outline(new Color(0, 0, 255), 4), new SKColor(255, 0, 0), SKColors.Empty),
        };
        var print = Draw(_host.Art["kit/dot"].With(look), 1);

        Assert.Equal(middle, print.At(print.Width / 2, print.Height / 2));
        // The outline is round at the shape's corners, so the corners of the picture stay transparent.
        Assert.Equal(corner, print.At(0, 0));
        // The outline adds 4 pixels above the rectangle, so row 2 lies inside the blue band.
        if (name == "outline") Assert.Equal(new SKColor(0, 0, 255), print.At(print.Width / 2, 2));
    }

    [Fact]
    public void Photos_are_scaled_down_to_the_size_in_which_they_are_shown()
    {
        using var large = new SKBitmap(3000, 1500);
        large.Erase(SKColors.Lime);
        var photo = _host.Art.FromBytes(large.Encode(SKEncodedImageFormat.Jpeg, 90).ToArray());

        // The longer side is limited to 1024 and the proportions are kept. At density 0.125 this
        // gives 1024 / 8 = 128 pixels.
        Assert.Equal(new Vector2(1024, 512), photo.Size);
        Assert.Equal((128, 64), Draw(photo, 0.125f).Size);
        // Unreadable bytes and a missing file both give a picture marked as missing, not an
        // exception.
        Assert.True(_host.Art.FromBytes([1, 2, 3]).IsMissing);
        Assert.True(_host.Art.FromFile(Path.Combine(_content, "no.png")).IsMissing);
    }

    [Fact]
    public void A_photo_is_rotated_according_to_its_metadata()
    {
        using var lying = new SKBitmap(64, 32);
        lying.Erase(SKColors.Blue);
        // The left half is lime and the right half blue. Turned clockwise, the left half comes out
        // on top.
        lying.Erase(SKColors.Lime, new SKRectI(0, 0, 32, 32));
        var jpeg = lying.Encode(SKEncodedImageFormat.Jpeg, 100).ToArray();
        // Exif metadata which says that the picture must be rotated clockwise by 90 degrees.
        byte[] note = [0xFF, 0xE1, 0, 34, .. "Exif\0\0II*\0"u8, 8, 0, 0, 0, 1, 0, 0x12, 1, 3, 0, 1, 0, 0, 0, 6, 0, 0, 0, 0, 0, 0, 0];
        // A JPEG file must begin with its two-byte start marker, so the metadata is inserted right
        // after it.
        var photo = _host.Art.FromBytes([.. jpeg[..2], .. note, .. jpeg[2..]]);
        var print = Draw(photo, 1);

        Assert.Equal((32, 64), print.Size);
        // JPEG changes colours slightly, so the test compares with a threshold instead of an exact
        // value.
        Assert.True(print.At(16, 8).Green > 200);
        Assert.True(print.At(16, 56).Blue > 200);
    }

    void Write(string name, string svg) => File.WriteAllText(Path.Combine(_content, "art", "kit", name + ".svg"), svg);

    /// <summary>Runs frames until the picture has been rasterized in this size.</summary>
    Print Draw(Picture picture, float density)
    {
        _host.Art.ShowOn(_pages, 1);
        var start = Stopwatch.GetTimestamp();
        // IsRasterizing is checked again after RegionFor, because that call may itself have
        // started the work while an older size is still drawable. Without the second check, the
        // loop could end with the old bitmap.
        while (_host.Art.IsRasterizing || !picture.RegionFor(density).IsDrawable || _host.Art.IsRasterizing)
        {
            Assert.True(Stopwatch.GetElapsedTime(start).TotalSeconds < 20, "The picture was not rasterized in time.");
            _host.Art.BeginFrame();
            Thread.Sleep(1);
        }
        return new Print(_pages.Added[picture.RegionFor(density).Page]);
    }

    sealed class Print(SKBitmap picture)
    {
        public int Width => picture.Width;

        public int Height => picture.Height;

        public (int, int) Size => (Width, Height);

        public SKColor At(int x, int y) => picture.GetPixel(x, y);
    }

    sealed class Pages : ITexturePages
    {
        /// <summary>
        /// Entries stay here after their page is removed, so a page number remains a valid index.
        /// </summary>
        public List<SKBitmap> Added { get; } = [];

        public HashSet<int> Live { get; } = [];

        public Region Add(SKBitmap picture)
        {
            // Copy the bitmap, because it is disposed after this call.
            Live.Add(Added.Count);
            Added.Add(picture.Copy());
            return new(Added.Count - 1, 0, 0, 1, 1);
        }

        /// <summary>
        /// Fails the test if a page is removed twice or was never added.
        /// </summary>
        public void Remove(Region region) => Assert.True(Live.Remove(region.Page));
    }
}
