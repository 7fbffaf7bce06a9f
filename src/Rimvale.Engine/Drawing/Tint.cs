namespace Rimvale.Engine;

/// <summary>Colours and fades everything that is seen on its object and below.</summary>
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
