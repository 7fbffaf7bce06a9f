using System.Diagnostics;
using Rimvale.Server.Tests;

namespace Rimvale.Game.Tests;

/// <summary>One who plays over the rooms, without a game around them.</summary>
sealed class RoomPlayer
{
    /// <summary>Seconds that a busy machine may take.</summary>
    const double Patience = 60;

    public RoomPlayer(string account, string secret, int port)
    {
        Connection = new(account, salt => new(secret, salt, isServer: false)) { ShutdownTimeout = TimeSpan.FromSeconds(Patience) };
        Connection.OnRoomStateChange.Add(States.Add);
        Connection.OnRoomMessageReceived.Add((text, _) => Messages.Add(text));
        Connection.OnDecided.Add(Verdicts.Add);
        Connection.Connect("127.0.0.1", port);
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

    /// <param name="otherPort">Where the second one reaches the rooms, if not where the first one does.</param>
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

    /// <summary>Lets frames pass until something is so.</summary>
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
