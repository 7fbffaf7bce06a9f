namespace Rimvale.Engine;

/// <summary>A tint for its object and all objects below it. It can also make them transparent.</summary>
public sealed class Tint : Component
{
    /// <summary>The colour with which the tinted objects' colours are multiplied.</summary>
    public Color Color { get; set; } = Color.White;

    public float Alpha
    {
        get => Color.A / 255f;
        set => Color = Color.WithAlpha(value);
    }
}
