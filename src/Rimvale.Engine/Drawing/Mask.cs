namespace Rimvale.Engine;

/// <summary>
/// Lets what hangs below its object be seen only where the visuals on the object itself are: a sprite, a mesh, or several. The
/// edge is a sharp one, so it is best covered by a frame. A plain rectangle is had cheaper with <see cref="Area.ClipsContent"/>.
/// </summary>
public sealed class Mask : Component
{
    /// <summary>Whether it cuts its shape out instead.</summary>
    public bool IsInverse { get; set; }

    /// <summary>Whether the shape is seen too, below what it masks.</summary>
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
