/*
 * Builds two gallery scenes from the host's pictures: Build lays out samples of scaling, looks,
 * unusual picture sources and a whole folder, and BuildCards lays out a grid of cards. Both work
 * in points from the upper left corner, which Place turns into scene positions. In Build, the
 * local function Show returns the sprite it creates, so that a caller can attach more to its
 * object, as the large ball does with Breath.
 */
namespace Rimvale;

/// <summary>A page that shows images in many sizes, and with effects such as outlines.</summary>
static class ArtPage
{
    static readonly TextStyle Small = TextStyle.Plain with { Size = 22, Fill = Color.FromHex("#C9BDF0") };

    public static void Build(Scene scene)
    {
        var art = scene.Root.Host.Art;
        scene.Root.Add("Camera").Add(new Camera { Background = Color.FromHex("#24215E") });

        Write(48, 61, "Sharp at every size");
        float[] sizes = [0.25f, 0.5f, 0.75f, 1, 1.5f, 2, 3, 4];
        var x = 60f;
        foreach (var size in sizes)
        {
            // The variable x is the left edge of a cell that is 100 * size wide, so half of that
            // leads to its middle. Size 0.25 is centred on 72.5, and the next cell starts at 105.
            Show(x + 50 * size, 290, art["icons/trophy"], size);
            x += 100 * size + 20;
        }
        Show(1700, 290, art["balls/classic"], 2).Object.Add(new Breath());

        Write(48, 541, "Grey, silhouette, outline, glow");
        (string Picture, Look? Look)[] looks =
        [
            ("portraits/otto", null),
            ("portraits/otto", Look.Grey),
            ("icons/trophy", Look.Silhouette(Color.FromHex("#A9B7D0"))),
            ("icons/gem", Look.Outline(Color.FromHex("#FFF8EC"), 8)),
            ("icons/gem", Look.Glow(Color.FromHex("#3DCB6C"), 24)),
            ("kit/button-main", Look.Glow(Color.FromHex("#FFC93C"), 32)),
        ];
        for (var i = 0; i < looks.Length; i++)
        {
            var picture = art[looks[i].Picture];
            Show(130 + 190 * i, 650, looks[i].Look is { } look ? picture.With(look) : picture, 1);
        }

        Write(1300, 541, "From pixels, from a damaged file, without a file");
        Show(1380, 650, art.FromPixels(Stripes()), 4);
        // This call and the next must return a picture although neither has an image to read: an
        // exception would end Build before the folder below is drawn.
        Show(1560, 650, art.FromBytes([1, 2, 3], "a broken photo"), 1);
        Show(1740, 650, art["no/such-picture"], 1);

        Write(48, 781, "A whole folder in one draw call");
        var folder = art.Load("icons").Pictures;
        for (var i = 0; i < folder.Count; i++) Show(84 + 60 * (i % 30), 840 + 70 * (i / 30), folder[i], 0.55f);

        void Write(float x, float y, string text)
        {
            var it = scene.Root.Add("Text");
            it.Position = Place(x, y);
            it.Add(new Label { Text = text, Style = Small, Align = Align.Start });
        }

        Sprite Show(float x, float y, Picture picture, float scale)
        {
            var it = scene.Root.Add(picture.Name);
            it.Position = Place(x, y);
            it.Scale = new(scale);
            return it.Add(new Sprite { Picture = picture });
        }
    }

    /// <summary>Shows the pictures of all cards. Frames and other parts in the same folder have other sizes, and are left out.</summary>
    public static void BuildCards(Scene scene)
    {
        const int Columns = 10;
        const float Size = 240;
        scene.Root.Add("Camera").Add(new Camera { Background = Palette.Night });
        var cards = scene.Root.Host.Art.Load("cards").Pictures.Where(static picture => picture.Size == new Vector2(Size)).ToList();
        for (var i = 0; i < cards.Count; i++)
        {
            var it = scene.Root.Add(cards[i].Name);
            it.Position = Place(150 + 180 * (i % Columns), 108 + 208 * (i / Columns));
            it.Add(new Sprite { Picture = cards[i], Size = new(160) });
            var name = it.Add("Name");
            name.Position = new(0, -100);
            // Cuts off the folder prefix. A name shorter than those six characters would make the
            // range throw.
            name.Add(new Label { Text = cards[i].Name["cards/".Length..], Style = Small with { Size = 18 } });
        }
    }

    /// <summary>Converts a position in points from the upper left corner to one in the scene.</summary>
    static Vector2 Place(float x, float y) => new(x - View.Size.X / 2, View.Size.Y / 2 - y);

    static PixelBuffer Stripes()
    {
        const int size = 32;
        var pixels = new byte[size * size * 4];
        for (var i = 0; i < size * size; i++)
        {
            // Column plus row, divided by 4, gives diagonal bands four pixels wide. In row 0,
            // column 3 gives 0 (light) and column 4 gives 1 (dark); in row 1, column 3 is already
            // dark.
            var isLight = (i % size + i / size) / 4 % 2 == 0;
            (pixels[i * 4], pixels[i * 4 + 1], pixels[i * 4 + 2], pixels[i * 4 + 3]) = isLight
                ? ((byte)255, (byte)201, (byte)60, (byte)255)
                : ((byte)20, (byte)33, (byte)61, (byte)255);
        }
        return new PixelBuffer(size, size, pixels);
    }

    sealed class Breath : Component
    {
        protected override void OnFrame()
        {
            // The sine keeps the scale between 1 and 3, replacing the 2 set by Show. It reads the
            // clock directly, while the rotation adds up frame by frame and needs Delta to turn
            // equally fast at any frame rate.
            Object.Scale = new(2 + MathF.Sin((float)Clock.Now * 2));
            Object.Rotation -= 60 * Clock.Delta;
        }
    }
}
