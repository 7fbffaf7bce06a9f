namespace Rimvale.Engine;

/// <summary>A colour for everything on its object and below it, which can also make it transparent.</summary>
public sealed class Tint : Component
{
    /// <summary>The colour that everything is multiplied with.</summary>
    public Color Color { get; set; } = Color.White;

    public float Alpha
    {
        get => Color.A / 255f;
        set => Color = Color.WithAlpha(value);
    }
}
