namespace Rimvale.Engine;

/// <summary>
/// Shows the part of the world around its object, which it turns and zooms with. What hangs on a <see cref="Canvas"/> is no part
/// of the world and needs no camera. Without any camera, the world is seen around its origin at its natural size.
/// Its measures are those of the view; what the window shows beside that comes on top.
/// </summary>
public sealed class Camera : Component
{
    Picture? _picture;

    /// <summary>How many units of the world it shows from left to right.</summary>
    public float Width { get; set; } = View.Size.X;

    /// <summary>How many units of the world it shows from bottom to top.</summary>
    public float Height
    {
        get => Width * Screen.Y / Screen.X;
        set => Width = value * Screen.X / Screen.Y;
    }

    /// <summary>What it shows of the world, by the layers that objects are on.</summary>
    public Layers Layers { get; set; } = Layers.All;

    /// <summary>Its place among the cameras. What has the higher one paints over the others.</summary>
    public int Order
    {
        get;
        set
        {
            if (value == field) return;
            field = value;
            OrderChanged();
        }
    }

    /// <summary>What it paints first.</summary>
    public Color Background { get; set; } = Color.Transparent;

    /// <summary>The size in points of the <see cref="Picture"/> that it paints. Without one, it paints on the screen.</summary>
    public Vector2? PictureSize
    {
        get;
        set
        {
            if (value == field) return;
            field = value;
            _picture = null;
            OrderChanged();
        }
    }

    /// <summary>What it sees, painted anew each frame, for sprites to show.</summary>
    public Picture Picture => _picture ??= PictureSize is { } size
        ? new Picture(Host.Art, "camera", size, Artwork)
        : throw new InvalidOperationException($"The camera on \"{Object}\" paints on the screen, for it has no {nameof(PictureSize)}.");

    /// <summary>The size of all that is seen of the world, in its units.</summary>
    public Vector2 Reach => (PictureSize ?? Host.View.Window) * (Width / Screen.X);

    /// <summary>What it paints, if somebody asked for its picture.</summary>
    internal PaintedArtwork? Painted => _picture is null ? null : Artwork;

    /// <summary>The same for pictures of all sizes, so that a new size takes the place of the old one.</summary>
    internal PaintedArtwork Artwork { get; } = new();

    internal bool IsOnScreen => PictureSize is null;

    /// <summary>Turns points of the world into points of the camera's picture, which count from its lower left corner.</summary>
    internal Matrix3x2 ToPoints
    {
        get
        {
            // A camera squeezed to nothing sees what it would see unsqueezed.
            if (!Matrix3x2.Invert(Object.WorldMatrix, out var toCamera)) toCamera = Matrix3x2.CreateTranslation(-Object.WorldPosition);
            return toCamera * Matrix3x2.CreateScale(Screen.X / Width) * Matrix3x2.CreateTranslation(Screen / 2);
        }
    }

    Vector2 Screen => PictureSize ?? View.Size;

    /// <summary>The place in the world that is seen at a point of the screen, such as a finger's.</summary>
    public Vector2 ToWorld(Vector2 point) => Object.ToWorld((point - Screen / 2) * (Width / Screen.X));

    /// <summary>The point of the screen where a place in the world is seen.</summary>
    public Vector2 ToScreen(Vector2 world) => Vector2.Transform(world, ToPoints);
}
