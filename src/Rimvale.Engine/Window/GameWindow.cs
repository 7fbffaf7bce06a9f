using Microsoft.Xna.Framework;
using Microsoft.Xna.Framework.Graphics;

namespace Rimvale.Engine;

/// <summary>Runs a host in a native window.</summary>
public sealed class GameWindow : Game
{
    readonly Host _host;

    public GameWindow(Host host, string title)
    {
        _host = host;
        _ = new GraphicsDeviceManager(this)
        {
            GraphicsProfile = GraphicsProfile.HiDef,
            PreferredBackBufferWidth = 1280,
            PreferredBackBufferHeight = 720,
            PreferredDepthStencilFormat = DepthFormat.Depth24Stencil8,
            SynchronizeWithVerticalRetrace = true,
        };
        IsFixedTimeStep = false;
        IsMouseVisible = true;
        Window.Title = title;
        Window.AllowUserResizing = true;
    }

    protected override void Update(GameTime gameTime)
    {
        _host.Frame((float)gameTime.ElapsedGameTime.TotalSeconds);
        base.Update(gameTime);
    }

    protected override void Draw(GameTime gameTime)
    {
        GraphicsDevice.Clear(new Microsoft.Xna.Framework.Color(0x24, 0x21, 0x5E));
        base.Draw(gameTime);
    }
}
