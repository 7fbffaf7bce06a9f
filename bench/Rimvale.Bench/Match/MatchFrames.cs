using Microsoft.Xna.Framework.Graphics;
using Rimvale.Rules.Cards;

namespace Rimvale.Bench;

/// <summary>The frames of a match against the bot, drawn as in the game's window. The player's balls are thrown automatically.</summary>
sealed class MatchFrames : IFrames
{
    readonly SimulatedMatch _match = new(duration: 600) { Clumsiness = 0.1f };
    readonly Renderer _renderer;

    // Make all sounds before measuring. Otherwise they would be made when they are first played, during the measurement.
    readonly Task _sounds = Sounds.Prepare();

    readonly CARD_TYPE[] _kinds;
    readonly Card?[] _cards;

    /// <param name="device">The graphics card.</param>
    /// <param name="cards">Cards that are always in play. The first is the player's, the second the opponent's, and so on.</param>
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
