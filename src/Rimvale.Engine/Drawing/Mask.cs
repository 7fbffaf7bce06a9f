namespace Rimvale.Engine;

/// <summary>
/// A mask for all objects below its own in the tree. They are only visible inside the visuals on its own object, such as a sprite or
/// several meshes. The mask's edge isn't smooth, so it is best covered by a frame. For a plain rectangle, <see cref="Area.ClipsContent"/>
/// is cheaper.
/// </summary>
public sealed class Mask : Component
{
    /// <summary>Whether the objects are only visible outside the shape instead.</summary>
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
