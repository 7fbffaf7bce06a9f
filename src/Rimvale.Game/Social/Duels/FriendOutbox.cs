namespace Rimvale.Game;

/// <summary>
/// The sender of messages to friends about challenges and matches. The server stores nothing for absent players, and a broken connection is
/// noticed only after some seconds, so any message may get lost. Therefore the messages of the last minutes are sent again, in the same
/// order, whenever the player's or the friend's connection is back. Receivers recognize repeated ones by the challenge's id. The name of
/// the match room isn't sent here, but by <see cref="FriendMeeting"/>.
/// </summary>
sealed class FriendOutbox(FriendsWatch friends, ServerTimer timer)
{
    /// <summary>
    /// The maximum number of messages that are kept per friend to be sent again. A friend's game can cause any number of replies, and the
    /// server disconnects a player who sends too many messages.
    /// </summary>
    const int MaxPerFriend = 10;

    /// <summary>
    /// After the messages to a friend were sent again, they aren't repeated for this many milliseconds. A friend's game may announce the
    /// same new connection several times.
    /// </summary>
    const long BetweenRepeats = 1000;

    readonly List<(string Friend, InGameMessage Message, long Sent)> _messages = [];
    readonly Dictionary<string, long> _repeated = [];

    long Now => timer.ServerTimeStampInMilliSec;

    public void Send(string friend, InGameMessage message)
    {
        _messages.Add((friend, message, Now));
        if (_messages.Count(sent => sent.Friend == friend) > MaxPerFriend)
            _messages.RemoveAt(_messages.FindIndex(sent => sent.Friend == friend));
        friends.Send(friend, message);
    }

    /// <summary>Sends the messages of the last minutes again, because they may have been lost.</summary>
    /// <param name="friend">The friend whose connection is back; null if the player's own connection is back.</param>
    public void Repeat(string? friend = null)
    {
        if (friend is not null)
        {
            if (Math.Abs(Now - _repeated.GetValueOrDefault(friend)) < BetweenRepeats) return;
            _repeated[friend] = Now;
        }
        // After this time, the challenge has ended for both players.
        _messages.RemoveAll(sent => Now - sent.Sent > PlayVsFriendsController.ChallengeSeconds * 1000L);
        foreach (var (receiver, message, _) in _messages)
            if (friend is null || receiver == friend)
                friends.Send(receiver, message);
    }

    /// <summary>Drops the messages to a friend, because both have agreed on something newer.</summary>
    public void Forget(string friend) => _messages.RemoveAll(sent => sent.Friend == friend);
}
