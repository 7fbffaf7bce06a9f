namespace Rimvale.Engine;

/// <summary>
/// A component that is drawn. In the world, the drawing order depends on the sorting layer, then the sorting order, the depth, and the
/// tree. On a <see cref="Canvas"/>, it depends on the canvas's order and then on the tree.
/// </summary>
public abstract class Visual : Sorted
{
    /// <summary>The colour that the visual is multiplied with. Its alpha makes the visual transparent.</summary>
    public Color Color { get; set; } = Color.White;

    public float Alpha
    {
        get => Color.A / 255f;
        set => Color = Color.WithAlpha(value);
    }

    /// <summary>Whether the visual adds its light to what is below, instead of covering it.</summary>
    public bool IsAdditive { get; set; }

    /// <summary>The area on the same object, or null. Only valid while the visual is being drawn.</summary>
    internal Area? Area { get; set; }

    /// <summary>The object's <see cref="SceneObject.SpaceVersion"/> when the visual was last drawn.</summary>
    internal int SeenSpace { get; set; }

    /// <summary>The last frame in which the object had moved.</summary>
    internal int LastMove { get; set; }

    /// <summary>Draws the visual. Only called while the visual is active.</summary>
    protected internal abstract void Paint(Painter painter);
}
