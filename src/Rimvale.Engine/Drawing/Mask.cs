namespace Rimvale.Engine;

/// <summary>
/// A mask for everything below its object in the tree. Its shape is that of the visuals on the object itself, such as a sprite or several
/// meshes. Outside this shape, everything below the object is hidden. The mask's edge isn't smooth, so it is best covered by a frame. For a
/// plain rectangle, <see cref="Area.ClipsContent"/> is cheaper.
/// </summary>
public sealed class Mask : Component
{
    /// <summary>Whether everything is hidden inside the shape, and not outside of it.</summary>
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
