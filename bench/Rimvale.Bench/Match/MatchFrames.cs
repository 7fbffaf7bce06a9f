using Microsoft.Xna.Framework.Graphics;

namespace Rimvale.Bench;

/// <summary>A match against the bot as it is seen in the window, with somebody who throws for the player.</summary>
sealed class MatchFrames : IFrames
{
    readonly PlayedMatch _match = new(duration: 600) { Clumsiness = 0.1f };
    readonly Renderer _renderer;

    // Those that aren't ready when they are needed would be made in the middle of what is measured.
    readonly Task _sounds = Sounds.Prepare();

    public MatchFrames(GraphicsDevice device)
    {
        _match.Host.View.Fit(device.Viewport.Width, device.Viewport.Height);
        _renderer = new Renderer(_match.Host, device);
    }

    public bool IsReady => _sounds.IsCompleted && _match.State.didBeginGame && !_match.Host.Art.IsDrawing;

    public void Frame()
    {
        _match.ConsiderThrowing();
        _match.Host.Frame(1 / 60f);
        _renderer.Draw();
    }

    public void Dispose()
    {
        _renderer.Dispose();
        _match.Dispose();
    }
}
