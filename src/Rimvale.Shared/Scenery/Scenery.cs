using System.Numerics;
using System.Text.Json;

namespace Rimvale.Shared;

/// <summary>
/// The background of a scene, built from the layers in its folder's scene.json, from far to near. Some layers move or twinkle. The
/// background fills every window: to the left and right of the view, wide layers continue as their own mirror images, and above and below
/// it, they fade into a plain colour.
/// </summary>
public class Scenery : Component
{
    const float RideSeconds = 70;
    const float TwinkleLight = 0.3f;

    // How far beyond the view's edges the pictures are shown, in points. They reach one point farther, so that their own edges stay
    // invisible.
    const float ArtEnd = 159;
    const float Left = -ArtEnd;
    const float Right = 1920 + ArtEnd;

    /// <summary>How far above and below the view the pictures begin to fade into a plain colour, in points.</summary>
    const float PatternEnd = 20;

    // Left and right of the view, the land fades into a haze between these two distances, in points. Only very wide windows show that.
    const float LandEnd = 360;
    const float HazeEnd = 640;

    /// <summary>Pictures of at least this width, in points, continue at both ends as their own mirror images.</summary>
    const float WideWidth = 1200;

    static readonly JsonSerializerOptions Form = new()
    {
        PropertyNamingPolicy = JsonNamingPolicy.CamelCase, RespectNullableAnnotations = true
    };

    readonly List<(SceneObject Object, Vector2 From, Vector2 Over, Vector2 To)> _riders = [];
    readonly List<Visual> _lights = [];
    readonly List<SceneObject> _floors = [];

    /// <summary>
    /// The time since the scenery was created, in game seconds. After some days, a float would no longer change between frames.
    /// </summary>
    double _time;

    /// <summary>The scenery's folder, relative to content/art.</summary>
    public required string Folder { get; init; }

    /// <summary>The speed of all movements, as a factor. 0 stops them.</summary>
    protected float Pace { get; set; } = 1;

    /// <summary>Returns whether a folder contains a scenery.</summary>
    public static bool Has(Host host, string folder) => host.Art.HasFile(FileOf(folder));

    /// <summary>Returns the folder of a court's scenery. Courts without one get the valley.</summary>
    /// <param name="name">The scenery's name. Null or empty if the court has none.</param>
    public static string FolderOf(Host host, string? name) =>
        name is { Length: > 0 } && Has(host, $"courts/{name}") ? $"courts/{name}" : "courts/valley";

    /// <summary>Returns all pictures of a scenery. Some of them can be in the folders of other sceneries.</summary>
    public static IEnumerable<Picture> PicturesOf(Host host, string folder) =>
        Read(host, folder).Layers.SelectMany(layer => new[] { host.Art[layer.Picture], FindHead(host, layer.Picture) }.OfType<Picture>());

    /// <summary>Starts to load a scenery's pictures in the sizes in which they are shown.</summary>
    public static IReadOnlyList<ArtLoad> Load(Host host, string folder) =>
        [.. Read(host, folder).Layers.GroupBy(static layer => layer.Scale)
            .Select(layers => host.Art.Load(layers.Select(layer => host.Art[layer.Picture]), layers.Key))];

    /// <summary>
    /// Adds a scenery to a part of the interface, without movements. It is centred there, and wide enough for every window.
    /// </summary>
    /// <param name="hasPeople">Whether to draw all layers. Otherwise, only those behind the spectators are drawn.</param>
    public static void DrawLand(IUIParent on, string folder, bool hasPeople = false)
    {
        var plan = Read(on.Object.Host, folder);
        AddEnd("Above", plan.Above, 1);
        AddEnd("Below", plan.Below, -1);
        foreach (var layer in plan.Layers.TakeWhile(layer => hasPeople || !layer.Fan)) AddPicture(layer).Alpha = layer.Opacity;

        Visual AddPicture(Layer layer)
        {
            var picture = on.Object.Host.Art[layer.Picture];
            if (IsLand(picture, layer)) return AddLand(on.Object, picture, layer.X, layer.Y, layer.Scale);
            var sprite = on.Picture(layer.Picture).OnSheet(layer.X, layer.Y);
            sprite.Object.Scale = new(layer.Flip ? -layer.Scale : layer.Scale, layer.Scale);
            return sprite;
        }

        void AddEnd(string name, string color, int side) =>
            on.Part(name, View.Cover.X, View.Cover.Y / 2)
                .At(0, side * View.Cover.Y / 4).Object.Add(new Box { Color = Color.FromHex(color) });
    }

    /// <summary>Adds a wide picture, which continues at both ends as its own mirror image.</summary>
    /// <param name="on">An object in the middle of the view.</param>
    /// <param name="x">The X position of the picture's pivot on the design sheet.</param>
    /// <param name="y">The Y position of the picture's pivot on the design sheet.</param>
    /// <param name="unit">The length of a point in the object's coordinates.</param>
    public static Mesh AddLand(SceneObject on, Picture picture, float x, float y, float scale = 1, float unit = 1)
    {
        var (size, pivot) = (picture.Size * scale, picture.Pivot * scale);
        var start = x - pivot.X;
        var (left, right) = (MathF.Max(start, Left), MathF.Min(start + size.X, Right));
        var (upper, lower) = (y - size.Y + pivot.Y, y + pivot.Y);
        var corners = new List<Corner>();
        Add(left, right);
        Add(2 * Left - left, 2 * Left - right);
        Add(2 * Right - left, 2 * Right - right);
        // Draw the picture and its mirror images as one mesh. Sprites in the interface are aligned with whole pixels, so there would be gaps
        // between them.
        return on.Add(picture.Name).Add(new Mesh
        {
            Picture = picture,
            Corners = [.. corners],
            Triangles = [0, 1, 2, 0, 2, 3, 4, 5, 6, 4, 6, 7, 8, 9, 10, 8, 10, 11],
        });

        void Add(float from, float to)
        {
            var (first, last) = ((left - start) / size.X, (right - start) / size.X);
            corners.Add(new(DesignSheet.OnScreen(from, lower) * unit, new(first, 0), Color.White));
            corners.Add(new(DesignSheet.OnScreen(from, upper) * unit, new(first, 1), Color.White));
            corners.Add(new(DesignSheet.OnScreen(to, upper) * unit, new(last, 1), Color.White));
            corners.Add(new(DesignSheet.OnScreen(to, lower) * unit, new(last, 0), Color.White));
        }
    }

    /// <summary>Checks that all sceneries in a pack can be shown.</summary>
    /// <exception cref="InvalidDataException">A scenery is damaged. The message says why.</exception>
    public static void Check(Host host, ArtPack pack)
    {
        foreach (var name in pack.Names.Where(static name => name.EndsWith("/scene.json", StringComparison.Ordinal)))
        {
            try
            {
                var plan = Read(pack.Find(name)!);
                _ = (Color.FromHex(plan.Above), Color.FromHex(plan.Below));
                if (Array.Find(plan.Layers, layer =>
                    pack.Find($"{layer.Picture}.svg") is null && !host.Art.Has(layer.Picture)) is { } missing)
                    throw new InvalidDataException($"There is no picture \"{missing.Picture}\".");
            }
            catch (Exception error)
            {
                throw new InvalidDataException($"\"{name}\" is damaged: {error.Message}", error);
            }
        }
    }

    protected override void OnCreated()
    {
        var plan = Read(Host, Folder);
        var (above, below) = (Color.FromHex(plan.Above), Color.FromHex(plan.Below));
        foreach (var layer in plan.Layers) Add(layer);
        AddForeground();
        AddVeil("Above", Vector2.UnitY, above, PatternEnd, ArtEnd);
        AddVeil("Below", -Vector2.UnitY, below, PatternEnd, ArtEnd);
        AddVeil("Left", -Vector2.UnitX, above, LandEnd, HazeEnd);
        AddVeil("Right", Vector2.UnitX, above, LandEnd, HazeEnd);
    }

    protected override void OnFrame()
    {
        var stretch = MathF.Max(1, Host.View.Window.X / (Right - Left));
        foreach (var floor in _floors) floor.Scale = new(stretch, 1);

        _time += Clock.Delta * Pace;
        foreach (var (rider, from, over, to) in _riders)
        {
            // Moving layers go back and forth, and rest at both ends.
            var part = (float)((_time / RideSeconds + 0.6) % 2);
            var way = Easing.InOutQuad(Math.Clamp(1.2f * MathF.Abs(1 - part) - 0.1f, 0, 1));
            rider.Position = Vector2.Lerp(Vector2.Lerp(from, over, way), Vector2.Lerp(over, to, way), way);
        }
        var shine = (float)(0.5 + 0.3 * Math.Sin(_time * 1.7) + 0.2 * Math.Sin(_time * 4.1));
        foreach (var light in _lights) light.Alpha = TwinkleLight * shine;
    }

    /// <summary>Called with each picture of a spectator.</summary>
    protected virtual void AddFan(Sprite fan)
    {
    }

    /// <summary>Called after all layers were added, so that subclasses can add something in front of them.</summary>
    protected virtual void AddForeground()
    {
    }

    /// <summary>Called with the head of an animal. It is a separate picture, so that it can move.</summary>
    protected virtual void AddHead(Sprite head)
    {
    }

    static Picture? FindHead(Host host, string animal) =>
        host.Art.Has($"{animal}-head") ? host.Art[$"{animal}-head"] : null;

    /// <summary>Whether a picture continues beyond both ends of the view.</summary>
    static bool IsLand(Picture picture, Layer layer) => picture.Size.X >= WideWidth && !layer.Flip;

    static string FileOf(string folder) => $"{folder}/scene.json";

    static Plan Read(Host host, string folder) =>
        Read(host.Art.ReadFile(FileOf(folder)) ?? throw new FileNotFoundException($"There is no {FileOf(folder)}."));

    static Plan Read(byte[] file) =>
        JsonSerializer.Deserialize<Plan>(file, Form) ?? throw new JsonException("The file contains no scenery.");

    void Add(Layer layer)
    {
        var visual = AddPicture(layer);
        visual.Alpha = layer.Opacity;
        if (layer.Fan) AddFan((Sprite)visual);
        if (layer.Stretches) _floors.Add(visual.Object);
        if (layer.Path is [var x, var y, var overX, var overY, var toX, var toY])
            _riders.Add((visual.Object, DesignSheet.At(x, y), DesignSheet.At(overX, overY), DesignSheet.At(toX, toY)));
        if (!layer.Twinkles) return;
        var light = AddPicture(layer);
        light.IsAdditive = true;
        _lights.Add(light);
    }

    Visual AddPicture(Layer layer)
    {
        var picture = Host.Art[layer.Picture];
        if (IsLand(picture, layer)) return AddLand(Object, picture, layer.X, layer.Y, layer.Scale, DesignSheet.UnitsPerPoint);
        var sprite = DesignSheet.Add(Object, layer.Picture, layer.X, layer.Y);
        sprite.Object.Scale = new(layer.Flip ? -layer.Scale : layer.Scale, layer.Scale);
        if (FindHead(Host, layer.Picture) is { } head)
        {
            // The pictures of body and head were drawn on canvases of the same size, so the difference of their pivots is the head's place.
            var neck = sprite.Object.Add("Head");
            neck.Position = (head.Pivot - picture.Pivot) * DesignSheet.UnitsPerPoint;
            AddHead(neck.Add(new Sprite { Picture = head }));
        }
        return sprite;
    }

    /// <summary>
    /// Fades the pictures beyond one edge of the view into a colour. The fade begins and ends at the given distances from that edge.
    /// </summary>
    void AddVeil(string edge, Vector2 outward, Color color, float begin, float end)
    {
        var along = new Vector2(outward.Y, outward.X) * View.Cover;
        Object.Add(edge).Add(new Mesh
        {
            Corners = [.. Line(begin, color.WithAlpha(0)), .. Line(end, color), .. Line(View.Cover.X, color)],
            Triangles = [0, 1, 2, 1, 2, 3, 2, 3, 4, 3, 4, 5],
        });

        Corner[] Line(float distance, Color color)
        {
            var middle = (View.Size / 2 + new Vector2(distance)) * outward * DesignSheet.UnitsPerPoint;
            return [new(middle - along, default, color), new(middle + along, default, color)];
        }
    }

    sealed record Plan
    {
        public required Layer[] Layers { get; init; }

        /// <summary>The colour into which the sky fades.</summary>
        public required string Above { get; init; }

        /// <summary>The colour into which the ground fades.</summary>
        public required string Below { get; init; }
    }

    sealed record Layer
    {
        public required string Picture { get; init; }
        public float X { get; init; }
        public float Y { get; init; }
        public float Scale { get; init; } = 1;
        public bool Flip { get; init; }
        public float Opacity { get; init; } = 1;
        public bool Fan { get; init; }
        public bool Twinkles { get; init; }

        /// <summary>
        /// Whether the layer is stretched to fill wide windows, so that its mirror images stay out of view. Lines that run towards the
        /// horizon would have a bend where the mirror images begin.
        /// </summary>
        public bool Stretches { get; init; }

        /// <summary>
        /// The curve along which the layer moves: the x and y of its start, its control point and its end. Null for a layer that doesn't
        /// move.
        /// </summary>
        public float[]? Path { get; init; }
    }
}
