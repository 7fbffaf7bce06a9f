using Microsoft.Xna.Framework.Graphics;
using Rimvale.Rules.Cards;

namespace Rimvale.Bench;

/// <summary>A match against the bot as it is seen in the window, with somebody who throws for the player.</summary>
sealed class MatchFrames : IFrames
{
    readonly SimulatedMatch _match = new(duration: 600) { Clumsiness = 0.1f };
    readonly Renderer _renderer;

    // Those that aren't ready when they are needed would be made in the middle of what is measured.
    readonly Task _sounds = Sounds.Prepare();

    readonly CARD_TYPE[] _kinds;
    readonly Card?[] _cards;

    /// <param name="device">The graphics card.</param>
    /// <param name="cards">Cards of both sides, in turn, that are at work all the time.</param>
    public MatchFrames(GraphicsDevice device, params CARD_TYPE[] cards)
    {
        (_kinds, _cards) = (cards, new Card?[cards.Length]);
        _match.Host.View.Fit(device.Viewport.Width, device.Viewport.Height);
        _renderer = new Renderer(_match.Host, device);
    }

    public bool IsReady => _sounds.IsCompleted && _match.State.didBeginGame && !_match.Host.Art.IsRasterizing;

    public void Frame()
    {
        for (var i = 0; i < _cards.Length; i++)
            if (_match.State.didBeginGame && _cards[i].IfAlive() is not { markedToDeactivate: false })
                _cards[i] = _match.PlayCard(_kinds[i], byOpponent: i % 2 == 1);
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
