namespace Rimvale.Match;

/// <summary>
/// Shows the opponent's side as pale ghosts. All of it is painted on a sheet of its own first, so that nothing shines through what
/// stands before it.
/// </summary>
public sealed class Ghosts : Component
{
    const float Strength = 0.5f;

    static readonly Color Dark = Color.FromHex("#6B7BA2");
    static readonly Color Light = Color.FromHex("#F2F5FA");

    Camera _camera = null!;
    Sprite _sheet = null!;

    /// <summary>The layers that only the ghosts' camera sees.</summary>
    public static Layers Layers => Layers.Only(RimvaleGameConstants.enemyPlayerLayer, RimvaleGameConstants.EnemyBallLayer);

    public static Layers AllOthers => Layers.AllBut(RimvaleGameConstants.enemyPlayerLayer, RimvaleGameConstants.EnemyBallLayer);

    // What belongs to a side asks that: MatchSide.Show.

    public static Picture Of(Picture picture) => picture.With(Look.Tones(Dark, Light));

    public static Color Of(Color color) =>
        Color.Mix(Dark, Light, (0.35f * color.R + 0.5f * color.G + 0.15f * color.B) / 255).WithAlpha(color.A / 255f);

    public static void Build(SceneObject scene)
    {
        var it = scene.Add("Ghosts");
        // Behind the local side, and before the floor.
        it.Depth = 5;
        it.Add<Ghosts>();
    }

    protected override void OnCreated()
    {
        _camera = Object.Add(new Camera { Layers = Layers, Order = -1 });
        _sheet = Object.Add(new Sprite { Alpha = Strength });
        Fit();
    }

    protected override void OnFrame() => Fit();

    /// <summary>Balls fly on beside the view, as far as the window shows it.</summary>
    void Fit()
    {
        var size = Host.View.Window;
        if (size == _camera.PictureSize) return;
        _camera.PictureSize = size;
        _camera.Width = size.X * DesignSheet.UnitsPerPoint;
        _sheet.Picture = _camera.Picture;
    }
}
