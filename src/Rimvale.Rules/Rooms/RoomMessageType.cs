namespace Rimvale.Rules;

/// <summary>What games, the rooms for two and the chat tell each other, as the first byte of what a <see cref="PacketCipher"/> closes.</summary>
public enum RoomMessageType : byte
{
    /// <summary>The player comes to the rooms. The answer is <see cref="Welcome"/>.</summary>
    Enter,

    /// <summary>Opens a room. It is followed by the <see cref="RoomSeat"/>, as are the next two.</summary>
    Create,
    Join,

    /// <summary>Takes the seat again that a lost line left empty.</summary>
    Return,

    /// <summary>Gives the seat up for good.</summary>
    Leave,

    /// <summary>For the other player, who gets it exactly once and in order, if they are there. <see cref="Relayed"/> tells.</summary>
    Message,

    /// <summary>For the other player, if it arrives. The next one replaces it.</summary>
    BallState,

    /// <summary>The player has turned away from the game, whose line is still there. Who doesn't come <see cref="Back"/> is gone like any other.</summary>
    Away,
    Back,

    /// <summary>The match was played to its end. Its <see cref="MatchScores"/> follow.</summary>
    Finish,

    /// <summary>The match isn't over, whatever the other player <see cref="Claimed"/>.</summary>
    DisputeEnd,

    Welcome,
    Created,

    /// <summary>The seat is taken. The next byte tells whether the other player is there.</summary>
    Joined,
    CreateFailed,
    JoinFailed,
    OtherCame,
    OtherLost,

    /// <summary>Whether the next of the messages went on to the other player.</summary>
    Relayed,

    /// <summary>The other player says that they have won, with these <see cref="MatchScores"/>. Who saw it too says so with <see cref="Finish"/>.</summary>
    Claimed,

    /// <summary>The <see cref="MatchScores"/> that count, for both: those of who was first to <see cref="Finish"/>. The room stays for another match.</summary>
    Finished,

    /// <summary>The room has ended, and a <see cref="RoomVerdict"/> follows.</summary>
    Decided,

    /// <summary>The player comes to the chat. The answer is <see cref="Welcome"/>.</summary>
    EnterChat,

    /// <summary>How the player is, a <see cref="PlayerStatus"/>. To those who follow them it comes with their id.</summary>
    Status,

    /// <summary>The ids, joined by ",", of those whose <see cref="Status"/> the player wants to hear from now on.</summary>
    Follow,

    /// <summary>A <see cref="ChatMessage"/>.</summary>
    Say,

    /// <summary>A new line in the player's team, as a <see cref="ChatMessage"/> that comes from the team.</summary>
    TeamLine,

    /// <summary>The player has another team or role than before, a letter, or a gift. The game asks the server what it is.</summary>
    TeamNews,

    /// <summary>The address under which push messages reach the player.</summary>
    PushToken,

    /// <summary>A <see cref="PushMessage"/>.</summary>
    Push,

    /// <summary>The beginning of what doesn't fit into one packet. The call itself comes with the end.</summary>
    Fragment,
}

/// <summary>How a match ended.</summary>
/// <param name="Match">Which of the room's matches it was, from 0.</param>
/// <param name="Own">The points of who tells it, or is told.</param>
/// <param name="Other">The other player's points.</param>
public readonly record struct MatchScores(int Match, int Own, int Other)
{
    const int Size = 3 * sizeof(int);

    /// <summary>The same as the other player sees it. A property of a record would be in its text, and this one again in its own.</summary>
    public MatchScores GetReversed() => new(Match, Other, Own);

    public byte[] Write() => [.. BitConverter.GetBytes(Match), .. BitConverter.GetBytes(Own), .. BitConverter.GetBytes(Other)];

    public static MatchScores? Read(ReadOnlySpan<byte> content) => content.Length == Size
        ? new(BitConverter.ToInt32(content), BitConverter.ToInt32(content[sizeof(int)..]),
            BitConverter.ToInt32(content[(2 * sizeof(int))..]))
        : null;
}

/// <summary>Who is gone for good. The room alone decides it, and only once, so that both players hear the same.</summary>
public enum RoomVerdict : byte
{
    /// <summary>The room itself was away, or both players were. It counts for neither.</summary>
    Nobody,
    OtherIsGone,
    YouAreGone,
}

/// <summary>A player's place in a room.</summary>
/// <param name="Session">What only the game knows that took the seat, and by which it gets it back.</param>
public readonly record struct RoomSeat(string Room, Guid Session)
{
    const int SessionSize = 16;
    const int LongestName = 100;

    public byte[] Write() => [.. Session.ToByteArray(), .. System.Text.Encoding.UTF8.GetBytes(Room)];

    public static RoomSeat? Read(ReadOnlySpan<byte> content) => content.Length is > SessionSize and <= SessionSize + LongestName
        ? new(System.Text.Encoding.UTF8.GetString(content[SessionSize..]), new(content[..SessionSize]))
        : null;

    /// <summary>Leaves the session out, so that no log has it.</summary>
    public override string ToString() => Room;
}

/// <summary>The times and sizes that both ends of a line keep to.</summary>
public static class RoomProtocol
{
    /// <summary>What a line begins with. Another one stands for another language.</summary>
    public const string Version = "Rimvale rooms 3";

    /// <summary>So long a line may be silent before it is lost. The library says something each second, whatever the game does.</summary>
    public static readonly TimeSpan ConnectionTimeout = TimeSpan.FromSeconds(5);

    /// <summary>So long a player waits for one whose line was lost.</summary>
    public static readonly TimeSpan OpponentTimeout = TimeSpan.FromSeconds(20);

    /// <summary>So long seats are held that nobody waits beside.</summary>
    public static readonly TimeSpan SeatTimeout = TimeSpan.FromSeconds(27);

    /// <summary>What a match is called that two players play in a room. The first one has the room's own name.</summary>
    /// <param name="room">The room.</param>
    /// <param name="number">Which of its matches it is, from 0.</param>
    public static string GetMatchId(string room, int number) => number == 0 ? room : $"{room}-{number}";
}
