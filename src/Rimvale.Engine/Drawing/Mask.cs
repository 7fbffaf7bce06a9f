namespace Rimvale.Engine;

/// <summary>
/// A mask. It hides everything below its object that is outside the visuals on the object itself, such as a sprite or several meshes. The
/// mask's edge isn't smooth, so it is best covered by a frame. For a plain rectangle, <see cref="Area.ClipsContent"/> is cheaper.
/// </summary>
public sealed class Mask : Component
{
    /// <summary>Whether the mask hides what is inside its shape instead.</summary>
    public bool IsInverse { get; set; }

    /// <summary>Whether the shape itself is drawn too, below what it masks.</summary>
    public bool ShowsShape
    {
        get;
        set
        {
            field = value;
            OrderChanged();
        }
    }
}
