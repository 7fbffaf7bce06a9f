using System.Diagnostics;
using System.Net;
using Rimvale.Server.Tests;

namespace Rimvale.Game.Tests;

/// <summary>A player who is connected to the rooms, but has no game.</summary>
sealed class RoomPlayer
{
    /// <summary>The timeout for everything, in seconds. A busy machine may need that long.</summary>
    const double Patience = 60;

    /// <param name="server">The server's addresses. By default, this is the machine's IPv4 address.</param>
    public RoomPlayer(string account, string secret, int port, params IPAddress[] server)
    {
        Connection = new(account, salt => new(secret, salt, isServer: false))
        {
            ShutdownTimeout = TimeSpan.FromSeconds(Patience),
            FindAddresses = _ => Task.FromResult(server is [] ? [IPAddress.Loopback] : server),
        };
        Connection.OnRoomStateChange.Add(States.Add);
        Connection.OnRoomMessageReceived.Add((text, _) => Messages.Add(text));
        Connection.OnDecided.Add(Verdicts.Add);
        Connection.Connect("server", port);
    }

    public RoomConnection Connection { get; }

    public List<RoomConnectState> States { get; } = [];

    public List<string> Messages { get; } = [];

    public List<RoomVerdict?> Verdicts { get; } = [];

    /// <summary>Signs a new player in and connects them.</summary>
    public static async Task<RoomPlayer> Add(TestClient client, int port)
    {
        var account = await client.AddPlayer();
        return new(account, client.Secrets[account], port);
    }

    /// <param name="otherPort">The port through which the second player reaches the rooms, if it isn't the same.</param>
    public static async Task<(RoomPlayer, RoomPlayer)> Meet(TestClient client, int port, int? otherPort = null)
    {
        var (first, second) = (await Add(client, port), await Add(client, otherPort ?? port));
        var room = Guid.NewGuid().ToString();
        Run(() => first.Has(RoomConnectState.kNetworkInitialized) && second.Has(RoomConnectState.kNetworkInitialized), first, second);
        first.Connection.CreateRoom(room);
        Run(() => first.Has(RoomConnectState.kConnectedAsServer), first, second);
        second.Connection.JoinRoom(room);
        Run(() => first.Connection.IsOtherThere && second.Connection.IsOtherThere, first, second);
        return (first, second);
    }

    /// <summary>Lets the players handle their messages until a condition is met.</summary>
    public static void Run(Func<bool> until, params RoomPlayer[] players)
    {
        for (var start = Stopwatch.GetTimestamp(); !until(); Thread.Sleep(1))
        {
            if (Stopwatch.GetElapsedTime(start).TotalSeconds > Patience)
                throw new TimeoutException(string.Join("; ", players.Select(static it => string.Join(' ', it.States))));
            foreach (var player in players) player.Connection.Poll();
        }
    }

    public bool Has(RoomConnectState state) => States.Contains(state);
}
