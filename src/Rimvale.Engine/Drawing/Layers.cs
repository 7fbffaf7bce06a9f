namespace Rimvale.Engine;

/// <summary>A set of layers. Each object is on one of 32 layers.</summary>
public readonly record struct Layers
{
    readonly uint _bits;

    Layers(uint bits) => _bits = bits;

    public static Layers All => new(uint.MaxValue);

    public static Layers Only(params ReadOnlySpan<int> layers)
    {
        uint bits = 0;
        foreach (var layer in layers) bits |= 1u << layer;
        return new(bits);
    }

    public static Layers AllBut(params ReadOnlySpan<int> layers) => new(~Only(layers)._bits);

    public bool Has(int layer) => (_bits >> layer & 1) != 0;
}
