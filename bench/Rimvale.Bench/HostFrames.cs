using Microsoft.Xna.Framework.Graphics;

namespace Rimvale.Bench;

/// <summary>Frames in which a scene runs and is drawn, as in the game's window.</summary>
sealed class HostFrames : IFrames
{
    readonly Host _host = new(HostOptions.Headless);
    readonly Renderer _renderer;

    public HostFrames(GraphicsDevice device, Action<Scene> build)
    {
        _host.View.Fit(device.Viewport.Width, device.Viewport.Height);
        _host.Scenes.Add("Bench", build);
        _host.Scenes.Load("Bench");
        _renderer = new Renderer(_host, device);
    }

    public bool IsReady => _host.Clock.Frame > 10 && !_host.Art.IsRasterizing;

    public void Frame()
    {
        _host.Frame(1 / 60f);
        _renderer.Draw();
    }

    public void Dispose()
    {
        _renderer.Dispose();
        _host.Dispose();
    }
}
