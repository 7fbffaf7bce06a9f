namespace Rimvale.Game;

/// <summary>
/// The record of the messages between two games. It numbers them, so that they arrive exactly once and in order. A lost connection loses
/// the messages in transit, so each sent message is kept until it has certainly arrived.
/// </summary>
sealed class MessageLedger
{
    /// <summary>How long a sent message is kept at least, in real seconds. A connection that lost it has timed out long before.</summary>
    static readonly double Keep = 2 * RoomProtocol.ConnectionTimeout.TotalSeconds;

    readonly Queue<(string Text, RGBall.BallPath? Path, double Added)> _sent = [];
    long _last;
    long _heard;
    double _resentAt;

    /// <summary>Numbers a message and keeps it for <see cref="Resend"/>.</summary>
    /// <param name="now">The current time in real seconds.</param>
    /// <param name="isOtherThere">Whether the other player can be reached now.</param>
    /// <returns>The text to send.</returns>
    public string Add(MultiPlayerMessage message, double now, bool isOtherThere)
    {
        while (isOtherThere && _sent.TryPeek(out var first) && now - Math.Max(first.Added, _resentAt) > Keep) _sent.Dequeue();
        message.messageID = ++_last;
        var text = message.ConvertToTransmitString();
        _sent.Enqueue((text, message.ballPath, now));
        return text;
    }

    /// <summary>Returns the messages that the other game may have missed, in their order, to be sent again.</summary>
    public IEnumerable<(string Text, RGBall.BallPath? Path)> Resend(double now)
    {
        _resentAt = now;
        return _sent.Select(static it => (it.Text, it.Path));
    }

    /// <summary>
    /// Accepts a received message if it is the next one. A lower number is a duplicate; a higher one follows a gap, and is sent again after
    /// the missing messages.
    /// </summary>
    public bool TryAccept(long number)
    {
        if (number != _heard + 1) return false;
        _heard = number;
        return true;
    }
}
