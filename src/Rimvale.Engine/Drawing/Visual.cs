namespace Rimvale.Engine;

/// <summary>
/// A component that can be seen. In the world, what lies above what is decided by sorting layer, then order, then depth, and
/// last by the tree; on a <see cref="Canvas"/> by the tree alone.
/// </summary>
public abstract class Visual : Sorted
{
    /// <summary>The colour that everything in it is multiplied with; its alpha fades.</summary>
    public Color Color { get; set; } = Color.White;

    public float Alpha
    {
        get => Color.A / 255f;
        set => Color = Color.WithAlpha(value);
    }

    /// <summary>Whether it adds its light to what lies below instead of covering it.</summary>
    public bool IsAdditive { get; set; }

    /// <summary>The area on its object, found when the tree changed. Valid while it paints.</summary>
    internal Area? Area { get; set; }

    /// <summary>Where its object was when it was painted last, as <see cref="SceneObject.SpaceVersion"/> counts.</summary>
    internal int SeenSpace { get; set; }

    /// <summary>The last frame in which the object had moved.</summary>
    internal int LastMove { get; set; }

    /// <summary>Writes what is to be seen. Called in drawing order, only while the visual is live and on a layer that the camera shows.</summary>
    protected internal abstract void Paint(Painter painter);
}
