namespace Rimvale.Engine;

/// <summary>The background of selected text, as high as its <see cref="Area"/>.</summary>
public sealed class TextSelection : Visual
{
    /// <summary>The left and right edges of the selected parts, from the left edge of the area.</summary>
    internal List<(float Left, float Right)> Parts { get; } = [];

    protected internal override void Paint(Painter painter)
    {
        var (min, max) = (Area!.Min, Area.Max);
        foreach (var (left, right) in Parts)
            painter.Quad(Region.White, new(min.X + left, min.Y), new(min.X + right, max.Y), Object.WorldMatrix, Color);
    }
}
