namespace Rimvale.Engine;

/// <summary>
/// A camera that shows the world around its object, and rotates and zooms with the object. Objects on a <see cref="Canvas"/> don't belong
/// to the world and need no camera. If no camera draws on the screen, the world is shown around its origin in its natural size. The sizes
/// refer to the game's view; a window of another shape shows more.
/// </summary>
public sealed class Camera : Component
{
    Picture? _picture;

    /// <summary>The width of the visible part of the world, in world units.</summary>
    public float Width { get; set; } = View.Size.X;

    /// <summary>The height of the visible part of the world, in world units.</summary>
    public float Height
    {
        get => Width * Screen.Y / Screen.X;
        set => Width = value * Screen.X / Screen.Y;
    }

    /// <summary>The layers of the objects that the camera shows.</summary>
    public Layers Layers { get; set; } = Layers.All;

    /// <summary>The order among the cameras. Cameras with a higher order draw over those with a lower one.</summary>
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

    /// <summary>The colour behind everything that the camera shows.</summary>
    public Color Background { get; set; } = Color.Transparent;

    /// <summary>The size of <see cref="Picture"/>, in points. Null for a camera that draws on the screen.</summary>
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

    /// <summary>The camera's image, updated in each frame, for sprites to show. Needs a <see cref="PictureSize"/>.</summary>
    public Picture Picture => _picture ??= PictureSize is { } size
        ? new Picture(Host.Art, "camera", size, Artwork)
        : throw new InvalidOperationException($"The camera on \"{Object}\" draws on the screen, because it has no {nameof(PictureSize)}.");

    /// <summary>
    /// The size of everything that the camera shows of the world, in world units. It includes what the window shows around the view.
    /// </summary>
    public Vector2 Reach => (PictureSize ?? Host.View.Window) * (Width / Screen.X);

    /// <summary>The camera's image, or null if <see cref="Picture"/> hasn't been used since the size was set.</summary>
    internal PaintedArtwork? Painted => _picture is null ? null : Artwork;

    /// <summary>
    /// The content of <see cref="Picture"/>. The same object is used for all sizes, so that the image in the new size replaces the old one.
    /// </summary>
    internal PaintedArtwork Artwork { get; } = new();

    internal bool IsOnScreen => PictureSize is null;

    /// <summary>Transforms world positions to points of the camera's image, measured from its lower left corner.</summary>
    internal Matrix3x2 ToPoints
    {
        get
        {
            // If the camera is scaled to 0, ignore its scale and rotation.
            if (!Matrix3x2.Invert(Object.WorldMatrix, out var toCamera)) toCamera = Matrix3x2.CreateTranslation(-Object.WorldPosition);
            return toCamera * Matrix3x2.CreateScale(Screen.X / Width) * Matrix3x2.CreateTranslation(Screen / 2);
        }
    }

    Vector2 Screen => PictureSize ?? View.Size;

    /// <summary>Returns the world position at a point of the screen, for example under a finger.</summary>
    public Vector2 ToWorld(Vector2 point) => Object.ToWorld((point - Screen / 2) * (Width / Screen.X));

    /// <summary>Returns the point of the screen at which a world position is shown.</summary>
    public Vector2 ToScreen(Vector2 world) => Vector2.Transform(world, ToPoints);
}
