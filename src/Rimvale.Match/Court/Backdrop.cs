using System.Text.Json;

namespace Rimvale.Match;

/// <summary>
/// What lies behind a court, put together as its scene.json says: layers from far to near, some of them alive. While the player
/// aims, all of it holds its breath.
/// </summary>
public sealed class Backdrop : Component
{
    /// <summary>What lies behind courts that have no pictures of their own.</summary>
    const string Common = "valley";

    const float RideSeconds = 70;
    const float TwinkleLight = 0.3f;

    static readonly JsonSerializerOptions Form = new() { PropertyNamingPolicy = JsonNamingPolicy.CamelCase };

    readonly List<(SceneObject Object, Vector2 From, Vector2 Over, Vector2 To)> _riders = [];
    readonly List<Sprite> _lights = [];
    float _time;
    GameManager? _gameManager;

    /// <summary>The folder with the court's pictures.</summary>
    public required string Court { get; init; }

    /// <summary>How lively it is: 1 normally, 0 while the player aims.</summary>
    public float Breath { get; private set; } = 1;

    /// <summary>The folder for the court that a match is ordered on.</summary>
    public static string Find(Host host, GameStartParameters order)
    {
        var court = order.courtSettings ?? order.gamePlayTutorial?.GetCourtSettings();
        var own = court?.assetBundleName ?? order.courtModel?.assetBundleName;
        return own is { Length: > 0 } && host.Files.Content.Has(SceneOf(own)) ? own : Common;
    }

    /// <summary>All pictures of a court, also those that it borrows from others.</summary>
    public static IEnumerable<Picture> PicturesOf(Host host, string court)
    {
        foreach (var layer in Read(host, court).Layers)
        {
            yield return host.Art[layer.Picture];
            if (layer.Fan && Crowd.FindCheering(host, layer.Picture) is { } cheering) yield return cheering;
        }
    }

    protected override void OnCreated()
    {
        Object.Add(new SortingGroup { SortingOrder = RimvaleGameConstants.backgroundSortingOrder });
        var crowd = Object.Add(new Crowd { Backdrop = this });
        foreach (var layer in Read(Host, Court).Layers) Add(layer, crowd);
    }

    protected override void OnStarted() => _gameManager = Host.Find<GameManager>();

    protected override void OnFrame()
    {
        var seconds = Clock.Delta / RimvaleConstants.timeScaleCorrection;
        var isAiming = _gameManager.IfAlive()?.inputHelper.GetIsDragging() == true;
        Breath = Math.Clamp(Breath + (isAiming ? -3 : 1.5f) * seconds, 0, 1);
        _time += seconds * Breath;

        foreach (var (rider, from, over, to) in _riders)
        {
            // There and back, with a rest at both ends.
            var way = Easing.InOutQuad(Math.Clamp(1.2f * MathF.Abs(1 - (_time / RideSeconds + 0.6f) % 2) - 0.1f, 0, 1));
            rider.Position = Vector2.Lerp(Vector2.Lerp(from, over, way), Vector2.Lerp(over, to, way), way);
        }
        var shine = 0.5f + 0.3f * MathF.Sin(_time * 1.7f) + 0.2f * MathF.Sin(_time * 4.1f);
        foreach (var light in _lights) light.Alpha = TwinkleLight * shine;
    }

    static string SceneOf(string court) => $"art/courts/{court}/scene.json";

    static Scenery Read(Host host, string court) =>
        host.Files.Content.Read(SceneOf(court), static file => JsonSerializer.Deserialize<Scenery>(file, Form)!)
        ?? throw new FileNotFoundException($"The court \"{court}\" has no scene.json.");

    void Add(Layer layer, Crowd crowd)
    {
        var sprite = DesignSheet.Add(Object, layer.Picture, layer.X, layer.Y);
        sprite.Alpha = layer.Opacity;
        sprite.Object.Scale = new(layer.Flip ? -layer.Scale : layer.Scale, layer.Scale);
        if (layer.Fan) crowd.Add(sprite);
        if (layer.Path is [var x, var y, var overX, var overY, var toX, var toY])
            _riders.Add((sprite.Object, DesignSheet.At(x, y), DesignSheet.At(overX, overY), DesignSheet.At(toX, toY)));
        if (!layer.Twinkles) return;
        var light = DesignSheet.Add(Object, layer.Picture, layer.X, layer.Y);
        light.IsLight = true;
        _lights.Add(light);
    }

    sealed record Scenery(Layer[] Layers);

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

        /// <summary>Begin, middle and end of the bow that it rides on.</summary>
        public float[]? Path { get; init; }
    }
}
