namespace Rimvale.Engine;

/// <summary>A component that can be seen.</summary>
public abstract class Visual : Component
{
    /// <summary>The colour that everything in it is multiplied with; its alpha fades.</summary>
    public Color Color { get; set; } = Color.White;

    public float Alpha
    {
        get => Color.A / 255f;
        set => Color = Color.WithAlpha(value);
    }

    /// <summary>Writes what is to be seen. Called in drawing order, only while the visual is live and in a camera's view.</summary>
    protected internal abstract void Paint(Painter painter);
}
