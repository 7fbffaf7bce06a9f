namespace Rimvale.Engine;

/// <summary>A component that enlarges its object. If the object covers the game's view, it then covers the whole window.</summary>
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
