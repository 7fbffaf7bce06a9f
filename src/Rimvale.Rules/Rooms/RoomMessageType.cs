namespace Rimvale.Rules;

/// <summary>
/// The type of a message between a game and the match rooms or the chat. It is the first byte that a <see cref="PacketCipher"/> encrypts.
/// </summary>
public enum RoomMessageType : byte
{
    /// <summary>Connects the player to the match rooms. The response is <see cref="Welcome"/>.</summary>
    Enter,

    /// <summary>Opens a room. The content is a <see cref="RoomSeat"/>.</summary>
    Create,
    /// <summary>Joins an open room. The content is a <see cref="RoomSeat"/>.</summary>
    Join,

    /// <summary>
    /// Takes the player's seat again after the connection was lost. The content is the same <see cref="RoomSeat"/> as before.
    /// </summary>
    Return,

    /// <summary>Gives up the player's seat for good.</summary>
    Leave,

    /// <summary>
    /// A message to the other player. If that player is connected, it arrives exactly once and in order. The server responds with
    /// <see cref="Relayed"/>.
    /// </summary>
    Message,

    /// <summary>The state of a ball, for the other player. This message may get lost, because the next state replaces it anyway.</summary>
    BallState,

    /// <summary>
    /// The player's game is in the background, but still connected. If <see cref="Back"/> doesn't follow in time, the player counts as gone
    /// for good.
    /// </summary>
    Away,
    Back,

    /// <summary>
    /// The player's game has played a match to its end, or the match has ended because the other player was gone. The content is its
    /// <see cref="MatchScores"/>.
    /// </summary>
    Finish,

    /// <summary>
    /// Rejects the win that the other player has <see cref="Claimed"/>, because the match hasn't ended in the player's own game.
    /// </summary>
    DisputeEnd,

    Welcome,
    Created,

    /// <summary>The player has a seat in the room. The content is 1 if the other player is connected and not away, otherwise 0.</summary>
    Joined,
    CreateFailed,
    JoinFailed,
    OtherCame,
    OtherLost,

    /// <summary>
    /// Tells the sender of a <see cref="Message"/> whether the other player was connected. The server sends one such response for each
    /// message, in the same order.
    /// </summary>
    Relayed,

    /// <summary>
    /// The other player has reported a win with these <see cref="MatchScores"/>. The player's game responds with <see cref="Finish"/> once
    /// the match has ended there too, or with <see cref="DisputeEnd"/> if it doesn't end.
    /// </summary>
    Claimed,

    /// <summary>
    /// The <see cref="MatchScores"/> that count for both players: those of the player who sent <see cref="Finish"/> first. The room stays
    /// open for another match. A player who has lost by being gone gets the scores after <see cref="Decided"/>.
    /// </summary>
    Finished,

    /// <summary>The room is closed. The content is a <see cref="RoomVerdict"/>.</summary>
    Decided,

    /// <summary>Connects the player to the chat. The response is <see cref="Welcome"/>.</summary>
    EnterChat,

    /// <summary>
    /// The player's <see cref="PlayerStatus"/>. The server forwards the status, with the player's id, to everybody who follows the player.
    /// </summary>
    Status,

    /// <summary>
    /// Asks for the <see cref="Status"/> of other players, now and whenever it changes. The content is their ids, separated by ",".
    /// </summary>
    Follow,

    /// <summary>A <see cref="ChatMessage"/>.</summary>
    Say,

    /// <summary>A new line in the chat of the player's team. It is a <see cref="ChatMessage"/> with the team's id.</summary>
    TeamLine,

    /// <summary>
    /// A team has changed in a way that concerns the player, or the player has got a letter or a gift. The game asks the server for the
    /// details.
    /// </summary>
    TeamNews,

    /// <summary>
    /// A token for the game. Friends' push messages reach the player once the game has sent this token back to the server.
    /// </summary>
    PushToken,

    /// <summary>A <see cref="PushMessage"/>.</summary>
    Push,

    /// <summary>
    /// A part of a message that is too long for one packet. Only the last part is sent with the message's own type.
    /// </summary>
    Fragment,
}

/// <summary>How a match ended.</summary>
/// <param name="Match">The match's number in the room, from 0.</param>
/// <param name="Own">The points of the player whose game sends or receives these scores.</param>
/// <param name="Other">The other player's points.</param>
public readonly record struct MatchScores(int Match, int Own, int Other)
{
    const int Size = 3 * sizeof(int);

    /// <summary>
    /// Returns the scores as the other player sees them. This must not be a property: the ToString method of a record includes all
    /// properties, and would call itself without end.
    /// </summary>
    public MatchScores GetReversed() => new(Match, Other, Own);

    public byte[] Write() => [.. BitConverter.GetBytes(Match), .. BitConverter.GetBytes(Own), .. BitConverter.GetBytes(Other)];

    public static MatchScores? Read(ReadOnlySpan<byte> content) => content.Length == Size
        ? new(BitConverter.ToInt32(content), BitConverter.ToInt32(content[sizeof(int)..]),
            BitConverter.ToInt32(content[(2 * sizeof(int))..]))
        : null;
}

/// <summary>
/// Which player has lost the match because they left it or didn't return. Only the room decides this, and only once, so that both players
/// get the same verdict.
/// </summary>
public enum RoomVerdict : byte
{
    /// <summary>
    /// The match counts for neither player, for example because both players were gone, or because the server had stopped.
    /// </summary>
    Nobody,
    OtherIsGone,
    YouAreGone,
}

/// <summary>A player's place in a room.</summary>
/// <param name="Session">The secret with which the player's game can return to this place.</param>
public readonly record struct RoomSeat(string Room, Guid Session)
{
    const int SessionSize = 16;
    const int MaxRoomLength = 100;

    public byte[] Write() => [.. Session.ToByteArray(), .. System.Text.Encoding.UTF8.GetBytes(Room)];

    public static RoomSeat? Read(ReadOnlySpan<byte> content) => content.Length is > SessionSize and <= SessionSize + MaxRoomLength
        ? new(System.Text.Encoding.UTF8.GetString(content[SessionSize..]), new(content[..SessionSize]))
        : null;

    /// <summary>Returns the text for logs, which must not contain the session.</summary>
    public override string ToString() => Room;
}
