namespace Rimvale.Match;

/// <summary>
/// The pale look of the opponent's side. The whole side is first rendered to a texture, which is then drawn half transparent. So its
/// objects don't shine through each other.
/// </summary>
public sealed class Ghosts : Component
{
    const float Strength = 0.5f;

    static readonly Color Dark = Color.FromHex("#6B7BA2");
    static readonly Color Light = Color.FromHex("#F2F5FA");

    Camera _camera = null!;
    Sprite _sheet = null!;

    /// <summary>The layers of the opponent's side. Only the camera of this component renders them.</summary>
    public static Layers Layers => Layers.Only(RimvaleGameConstants.enemyPlayerLayer, RimvaleGameConstants.EnemyBallLayer);

    public static Layers AllOthers => Layers.AllBut(RimvaleGameConstants.enemyPlayerLayer, RimvaleGameConstants.EnemyBallLayer);

    // Don't call these methods for objects that belong to a side. Call MatchSide.ApplyLook, which changes only the opponent's.

    public static Picture Of(Picture picture) => picture.With(Look.Tones(Dark, Light));

    public static Color Of(Color color) =>
        Color.Mix(Dark, Light, (0.35f * color.R + 0.5f * color.G + 0.15f * color.B) / 255).WithAlpha(color.A / 255f);

    public static void Build(SceneObject scene)
    {
        var it = scene.Add("Ghosts");
        // Behind the local side, and in front of the floor.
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

    /// <summary>Makes the texture cover the whole window, because balls can be seen even beside the view.</summary>
    void Fit()
    {
        var size = Host.View.Window;
        if (size == _camera.PictureSize) return;
        _camera.PictureSize = size;
        _camera.Width = size.X * DesignSheet.UnitsPerPoint;
        _sheet.Picture = _camera.Picture;
    }
}
