namespace Rimvale.Game;

/// <summary>
/// Sees to it that the messages between two games arrive exactly once and in order, though lines get lost with what is on its way. Each has a number,
/// and is kept until it has certainly arrived.
/// </summary>
sealed class MessageLedger
{
    /// <summary>Real seconds. A line that has lost a message ends long before.</summary>
    static readonly double Keep = 2 * RoomProtocol.ConnectionTimeout.TotalSeconds;

    readonly Queue<(string Text, RGBall.BallPath? Path, double Added)> _sent = [];
    long _last;
    long _heard;
    double _resentAt;

    /// <summary>Numbers a message and keeps it.</summary>
    /// <param name="message">The message.</param>
    /// <param name="now">The real time.</param>
    /// <param name="isOtherThere">Whether it can go out now.</param>
    /// <returns>Its text.</returns>
    public string Add(MultiPlayerMessage message, double now, bool isOtherThere)
    {
        while (isOtherThere && _sent.TryPeek(out var first) && now - Math.Max(first.Added, _resentAt) > Keep) _sent.Dequeue();
        message.messageID = ++_last;
        var text = message.ConvertToTransmitString();
        _sent.Enqueue((text, message.ballPath, now));
        return text;
    }

    /// <summary>What the other side may have missed, in its order, to be sent again.</summary>
    public IEnumerable<(string Text, RGBall.BallPath? Path)> Resend(double now)
    {
        _resentAt = now;
        return _sent.Select(static it => (it.Text, it.Path));
    }

    /// <summary>Whether a message is the next one. One that came before is a copy, and what one after a gap would have overtaken comes again.</summary>
    public bool TryAccept(long number)
    {
        if (number != _heard + 1) return false;
        _heard = number;
        return true;
    }
}
