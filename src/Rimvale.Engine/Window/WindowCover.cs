namespace Rimvale.Engine;

/// <summary>A component that enlarges its object, so that what covers the view covers the whole window.</summary>
public sealed class WindowCover : Component
{
    protected override void OnCreated() => Fit();

    protected override void OnFrame() => Fit();

    void Fit()
    {
        var stretch = Host.View.Window / View.Size;
        Object.Scale = new(MathF.Max(stretch.X, stretch.Y));
    }
}
