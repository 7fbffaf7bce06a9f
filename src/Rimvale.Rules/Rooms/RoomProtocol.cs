namespace Rimvale.Rules;

/// <summary>The version and the timeouts of the connections between games and the match rooms or the chat.</summary>
public static class RoomProtocol
{
    /// <summary>The protocol version. A client sends it first; the server rejects any other.</summary>
    public const string Version = "Rimvale rooms 3";

    /// <summary>
    /// A connection counts as lost after this time without a packet. The network library sends a packet each second, even if the game
    /// itself sends nothing.
    /// </summary>
    public static readonly TimeSpan ConnectionTimeout = TimeSpan.FromSeconds(5);

    /// <summary>How long a player has to wait for an opponent who is gone or doesn't respond.</summary>
    public static readonly TimeSpan OpponentTimeout = TimeSpan.FromSeconds(20);

    /// <summary>
    /// How long the seats of a room are kept while both players are gone. After a restart of the server, the player who returns first waits
    /// this long for the other player.
    /// </summary>
    public static readonly TimeSpan SeatTimeout = TimeSpan.FromSeconds(27);

    /// <summary>Returns the id of a match that is played in a room. The first match has the same id as the room.</summary>
    /// <param name="number">The match's number in the room, from 0.</param>
    public static string GetMatchId(string room, int number) => number == 0 ? room : $"{room}-{number}";
}
