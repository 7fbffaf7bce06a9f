/*
 * Builds one scene with a grid of five by three tiles, each drawn by its own method. Build creates
 * a tile with Tile and passes it on; the method then adds its samples with Add or Show, at
 * positions relative to the tile's middle. Motion comes from tweens, particles and the Circler
 * component, so nothing here needs to be called again after Build. The last tile depends on where
 * others lie, because its camera films a part of the same scene.
 */
namespace Rimvale;

/// <summary>A page with a tile for each kind of drawing that the engine supports.</summary>
static class DrawingPage
{
    static readonly Vector2 TileSize = new(352, 312);
    static readonly Color Ink = Color.FromHex("#14213D");
    static readonly Color Paper = Color.FromHex("#FFF8EC");
    static readonly Color Orange = Color.FromHex("#FF7A1A");
    static readonly Color Gold = Color.FromHex("#FFC93C");
    static readonly Color Sky = Color.FromHex("#3AB4F2");
    static readonly Color Berry = Color.FromHex("#EF476F");
    static readonly Color Grape = Color.FromHex("#9B5DE5");

    public static void Build(Scene scene)
    {
        var root = scene.Root;
        root.Add("Camera").Add(new Camera());
        // The background has order -2 and the tile panels -1, which leaves 0 and above for the
        // samples.
        root.Add("Background").Add(new Box
        {
            Size = View.Size,
            Color = Color.FromHex("#33288A"),
            LowerColor = Color.FromHex("#4B2E83"),
            SortingOrder = -2,
        });

        Sprites(Tile(root, 0, 0, "Sprites: turned, mirrored, tinted"));
        Slices(Tile(root, 1, 0, "Borders that don't stretch"));
        Tiles(Tile(root, 2, 0, "Tiles"));
        Fills(Tile(root, 3, 0, "Fills"));
        Tints(Tile(root, 4, 0, "One tint for several sprites"));

        Masks(Tile(root, 0, 1, "Mask, and inverse mask"));
        Window(Tile(root, 1, 1, "Clipped list"));
        Sorting(Tile(root, 2, 1, "Order, depth, groups"));
        Meshes(Tile(root, 3, 1, "Meshes"));
        Lights(Tile(root, 4, 1, "Normal and additive blending"));

        Lines(Tile(root, 0, 2, "Lines"));
        PictureLines(Tile(root, 1, 2, "Textured lines"));
        Trails(Tile(root, 2, 2, "Trail"));
        ManyParticles(Tile(root, 3, 2, "Particles"));
        Cameras(Tile(root, 4, 2, "Image from a second camera"));
    }

    static SceneObject Tile(SceneObject root, int column, int row, string title)
    {
        var tile = root.Add(title);
        // Column 2 of row 1 is the middle of the page. Tiles are 376 apart across and 336 down,
        // gaps included, so column 4 of row 0 lies at (752, 336).
        tile.Position = new Vector2(column - 2, 1 - row) * (TileSize + new Vector2(24));
        tile.Add(new Sprite
        {
            Picture = root.Host.Art["kit/panel"].With(Look.Silhouette(Ink)),
            Size = TileSize,
            Alpha = 0.45f,
            SortingOrder = -1,
        });
        var caption = Add(tile, "Caption", 0, TileSize.Y / 2 - 28);
        caption.Add(new Label { Text = title, Size = 20, Color = Color.FromHex("#CFC4F5") });
        return tile;
    }

    static SceneObject Add(SceneObject parent, string name, float x, float y, float scale = 1)
    {
        var it = parent.Add(name);
        it.Position = new(x, y);
        // The scale also applies to children added to this object later, whose positions and sizes
        // are then multiplied by it.
        it.Scale = new(scale);
        return it;
    }

    static Sprite Show(SceneObject parent, string picture, float x, float y, float scale = 1) =>
        Add(parent, picture, x, y, scale).Add(new Sprite { Picture = parent.Host.Art[picture] });

    static void Sprites(SceneObject tile)
    {
        Show(tile, "portraits/gruff", -100, 44, 0.75f);
        Show(tile, "portraits/gruff", 0, 44, 0.75f).Object.Rotation = 30;
        Show(tile, "portraits/gruff", 100, 44, 0.75f).IsMirrored = true;
        Show(tile, "balls/ice", -100, -76);
        Show(tile, "balls/ice", 0, -76).Color = Gold;
        Show(tile, "balls/ice", 100, -76).Alpha = 0.4f;
    }

    static void Slices(SceneObject tile)
    {
        // These samples change Size and leave the scale at 1, because a scale would enlarge the
        // borders along with the rest.
        Show(tile, "kit/button-main", 0, 56).Size = new(300, 96);
        Show(tile, "kit/button-secondary", -94, -64).Size = new(112, 112);
        Show(tile, "kit/button-confirm", 62, -64).Size = new(176, 88);
    }

    static void Tiles(SceneObject tile)
    {
        // Size is multiplied by the object's scale: the gems cover 400 * 0.4 by 540 * 0.4, or 160
        // by 216, which is as high as the brick wall.
        foreach (var (picture, x, scale, size) in (ReadOnlySpan<(string, float, float, Vector2)>)
            [("effects/brick-wall", -84, 1, new(128, 216)), ("icons/gem", 76, 0.4f, new(400, 540))])
        {
            var tiles = Show(tile, picture, x, -20, scale);
            tiles.Size = size;
            tiles.Pivot = new(0.5f);
            tiles.IsTiled = true;
        }
    }

    static void Fills(SceneObject tile)
    {
        Show(tile, "kit/bar-track", 0, 72);
        var bar = Show(tile, "kit/bar-fill-gold", 0, 72);
        bar.Size = new(296, 24);
        Show(tile, "match/loading-ring", -90, -50);
        var ring = Show(tile, "match/loading-ring-full", -90, -50);
        ring.FillDirection = FillDirection.Clockwise;
        // A dark copy stays behind the star that fills, so that the part still empty remains
        // visible.
        Show(tile, "icons/star", 20, -50).Color = Ink;
        var star = Show(tile, "icons/star", 20, -50);
        star.FillDirection = FillDirection.Up;
        var card = Show(tile, "cards/gravity", 120, -50, 0.35f);
        card.FillDirection = FillDirection.CounterClockwise;
        card.FillStart = 0;
        // All four get the same tween, so they fill and empty in step.
        foreach (var sprite in (ReadOnlySpan<Sprite>)[bar, ring, star, card]) sprite.TweenFill(0, 1, 3).BackAndForth();
    }

    static void Tints(SceneObject tile)
    {
        foreach (var (x, color) in ((float, Color)[])[(-100, Color.White), (0, Gold), (100, Color.White.WithAlpha(0.35f))])
        {
            var hoop = Add(tile, "Hoop", x, -10, 0.62f);
            // The tint sits on the parent, and the four sprites below set no colour of their own.
            // They also set no sorting order, so keep the sequence from the back rim to the front
            // rim.
            hoop.Add(new Tint { Color = color });
            Show(hoop, "match/rim-back", 0, 60);
            Show(hoop, "match/net", 0, 60);
            Show(hoop, "match/rim-front", 0, 60);
            Show(hoop, "balls/classic", 0, -90);
        }
    }

    static void Masks(SceneObject tile)
    {
        var star = Show(tile, "icons/star", -84, -14, 1.6f).Object;
        // The mask applies to what is below the star in the tree, so the card must be its child.
        // The scales multiply: 1.6 * 0.75 shows this card at 1.2.
        star.Add(new Mask());
        Show(star, "cards/on-fire", 0, 0, 0.75f);
        var hole = Show(tile, "icons/star", 84, -14, 0.9f).Object;
        hole.Add(new Mask { IsInverse = true });
        Show(hole, "cards/magnet", 0, 0, 0.75f);
    }

    static void Window(SceneObject tile)
    {
        var list = Add(tile, "List", 0, -20);
        list.Add(new Area { ClipsContent = true }).SetSize(new(300, 216));
        var rows = list.Add("Rows");
        string[] faces = ["bruno", "ida", "kofi", "mila", "otto", "wren"];
        for (var i = 0; i < faces.Length; i++)
        {
            Show(rows, "kit/list-row", 0, -i * 80).Size = new(300, 72);
            Show(rows, $"portraits/{faces[i]}", -104, -i * 80, 0.5f);
        }
        rows.Position = new(0, 60);
        // The ends leave equal margins in the window, which reaches from -108 to 108. At 60, the
        // first row covers 24 to 96; at 340, the last one, at -400, covers -96 to -24. With
        // another number of rows, the end must become (count - 1) * 80 - 60.
        rows.TweenPosition(new(0, 340), 5).Ease(Easing.InOutQuad).BackAndForth();
    }

    static void Sorting(SceneObject tile)
    {
        // The SortingGroup keeps each card together: no other card gets between its picture and its frame.
        string[] pictures = ["cards/magnet", "cards/gravity", "cards/rainbows"];
        for (var i = 0; i < pictures.Length; i++)
        {
            var card = Add(tile, "Card", i * 70 - 100, 10 - i * 12, 0.36f);
            card.Rotation = 10 - i * 10;
            card.Add(new SortingGroup { SortingOrder = i });
            Show(card, "cards/frame-epic", 0, 0).SortingOrder = 2;
            // Enlarges a picture of 240 to 250. The f matters: with integers, the division would
            // give 1.
            Show(card, pictures[i], 0, 53, 250 / 240f).SortingOrder = 1;
        }
        for (var i = 0; i < 4; i++)
        {
            var ball = Show(tile, "balls/street", 130, 50 - i * 36);
            // Order 4 is above the groups of the cards, which use 0 to 2. The balls share it, so
            // only Depth tells them apart.
            ball.SortingOrder = 4;
            ball.Object.Depth = i;
        }
    }

    static void Meshes(SceneObject tile)
    {
        // Quad sets the shape in plain white, then Corners replaces it with the same four points
        // in the same order, each with its own colour.
        Add(tile, "Zone", 0, 60).Add(Mesh.Quad(new(-150, -40), new(-90, 40), new(150, 40), new(120, -40), Color.White)).Corners =
        [
            new(new(-150, -40), new(0, 0), Sky), new(new(-90, 40), new(0, 1), Grape),
            new(new(150, 40), new(1, 1), Berry), new(new(120, -40), new(1, 0), Gold),
        ];
        var card = Add(tile, "Card", -70, -70).Add(Mesh.Quad(new(-70, -50), new(-50, 60), new(50, 40), new(60, -60), Color.White));
        card.Picture = tile.Host.Art["cards/on-fire"];
        Add(tile, "Box", 76, -70).Add(new Box { Size = new(120, 100), Color = Gold, LowerColor = Orange });
    }

    static void Lights(SceneObject tile)
    {
        foreach (var x in (ReadOnlySpan<float>)[-80, 80])
        {
            Show(tile, "home/court-valley", x, -20, 0.22f);
            Show(tile, "balls/classic", x, -24, 0.8f);
            // Both halves have the same three layers; only the glow on the right, where x is
            // positive, is additive.
            Show(tile, "match/ball-glow", x, -24, 0.32f).IsAdditive = x > 0;
        }
    }

    static void Lines(SceneObject tile)
    {
        Add(tile, "Corners", -90, 20)
            .Add(new Line { Points = [new(-50, -40), new(-20, 50), new(10, -40), new(50, 50)], Width = 18, Color = Orange });
        // The gradient begins and ends with the same colour, so no seam shows where the closed
        // line meets its start. The first point isn't repeated, since IsClosed joins the ends.
        Add(tile, "Closed", 90, 26).Add(new Line
        {
            Points = [new(-50, -36), new(0, 50), new(50, -36)],
            Width = 10,
            IsClosed = true,
            Colors = new Gradient((0, Sky), (0.5f, Grape), (1, Sky)),
        });
        // Two colours at position 0.5 make a sharp change from one to the other instead of a
        // blend.
        Add(tile, "Widths", 0, -64).Add(new Line
        {
            Points = [new(-140, 0), new(140, 0)],
            Width = 26,
            Widths = new Curve((0, 0.1f), (0.3f, 1), (0.6f, 0.3f), (1, 0.8f)),
            Colors = new Gradient((0, Paper), (0.5f, Paper), (0.5f, Gold), (1, Berry)),
        });
        // The widths go from 3 down to 0.6. A sixth line would have a width of 0.
        for (var i = 0; i < 5; i++)
            Add(tile, "Fine", 0, -100 - i * 7).Add(new Line { Points = [new(-140, 0), new(140, 6)], Width = 3 - i * 0.6f, Color = Paper });
    }

    static void PictureLines(SceneObject tile)
    {
        var wave = new Line { Width = 34, Picture = tile.Host.Art["effects/rainbow"] };
        // The 41 points run from -140 to 140 in steps of 7. The sine reaches 12 radians, which
        // makes almost two waves.
        for (var i = 0; i <= 40; i++) wave.Points.Add(new(-140 + i * 7, 40 + 34 * MathF.Sin(i * 0.3f)));
        Add(tile, "Rainbow", 0, 0).Add(wave);
        var arrows = Add(tile, "Arrows", 0, -80).Add(new Line
        {
            Points = [new(-140, -20), new(140, 20)],
            Width = 30,
            Picture = tile.Host.Art["icons/chevron-right"],
            PictureLength = 34,
        });
        // Linear easing keeps the speed constant over each restart; another easing would make the
        // arrows surge or stall in every round.
        arrows.Object.TweenNumber(0, -1, 0.6f, offset => arrows.PictureOffset = offset).Ease(Easing.Linear).Loop();
    }

    static void Trails(SceneObject tile)
    {
        var ball = Add(tile, "Ball", 0, -16);
        ball.Add(new Trail { Width = 44, EndWidth = 0, Seconds = 0.7f, Colors = new Gradient(Gold.WithAlpha(0.8f), Berry.WithAlpha(0)) });
        ball.Add(new Sprite { Picture = tile.Host.Art["balls/classic"] });
        // The circler moves the object that also holds the trail and the sprite, so the trail
        // follows the ball.
        ball.Add(new Circler());
    }

    static void ManyParticles(SceneObject tile)
    {
        var art = tile.Host.Art;
        // The colours fade in during the first tenth of a particle's life and out during the last
        // fifth, so that confetti doesn't pop in or out.
        Add(tile, "Confetti", -84, 90).Add(new Particles
        {
            Pictures = [.. Confetti.Names.Select(name => art[name])],
            Rate = 18,
            Loops = true,
            IsWarm = true,
            EmitterSize = new(130, 0),
            Speed = (20, 60),
            Direction = (240, 300),
            Gravity = new(0, -70),
            Life = (1.5f, 1.9f),
            Size = (0.5f, 0.9f),
            Rotation = (0, 360),
            Spin = (-200, 200),
            Colors = new Gradient((0, Color.White.WithAlpha(0)), (0.1f, Color.White), (0.8f, Color.White), (1, Color.White.WithAlpha(0))),
        });
        // A burst lives for up to 1.1 but the next comes after 0.5, so bursts overlap and the
        // sparks never pause.
        Add(tile, "Sparks", 76, -24).Add(new Particles
        {
            Pictures = [art["match/spark"]],
            Bursts = [(0, 14)],
            Duration = 0.5f,
            Loops = true,
            IsWarm = true,
            Speed = (60, 260),
            Drag = 2.5f,
            Life = (0.6f, 1.1f),
            Size = (0.6f, 1.4f),
            Sizes = new Curve((0, 0.2f), (0.15f, 1), (1, 0)),
            Spin = (-90, 90),
        });
    }

    static void Cameras(SceneObject tile)
    {
        // The camera belongs to the tile's parent, so its position is in page coordinates: midway
        // between the tiles for textured lines and the trail. A view 720 wide reaches from -548 to
        // 172, while this tile starts at 576, so the camera doesn't film its own picture.
        var camera = Add(tile.Parent!, "Picture camera", -188, -336).Add(new Camera { PictureSize = new(300, 180), Width = 720 });
        camera.Background = Color.FromHex("#24215E");
        var screen = Add(tile, "Screen", 0, -20);
        screen.Rotation = -4;
        // The box is 16 larger than the picture in both directions, which leaves a frame of 8 on
        // each side.
        screen.Add(new Box { Size = new(316, 196), Color = Ink });
        screen.Add("Picture").Add(new Sprite { Picture = camera.Picture });
    }

    /// <summary>
    /// Moves its object along a figure of eight around the place where it started, so the position
    /// must be set before the component starts. Since sin * cos is half the sine of the double
    /// angle, y swings by 75 twice while x swings by 120 once. A round takes 2π / 3, or about 2.1
    /// seconds. Each position is computed from the clock and the stored middle, so no error builds
    /// up.
    /// </summary>
    sealed class Circler : Component
    {
        Vector2 _middle;

        protected override void OnStarted() => _middle = Object.Position;

        protected override void OnFrame()
        {
            var (sin, cos) = Math.SinCos(Clock.Now * 3);
            Object.Position = _middle + new Vector2((float)cos * 120, (float)(sin * cos) * 150);
        }
    }
}
