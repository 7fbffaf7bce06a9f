using Rimvale.Rules;

namespace Rimvale.Server.Tests;

public sealed class ChatKeeperTests : IDisposable
{
    readonly DataFile _file = new(":memory:");

    public void Dispose() => _file.Dispose();

    [Fact]
    public void Who_leaves_one_window_is_as_they_are_in_the_other()
    {
        Schema.Update(_file);
        var players = new PublicPlayers(_file);
        foreach (var id in new[] { "ann", "ben" }) players.Show(PublicPlayer.Of(new() { id = id }));
        var chat = new ChatKeeper(players);
        var (ben, home, laptop) = (new Line("ben"), new Line("ann"), new Line("ann"));
        foreach (var line in new[] { ben, home, laptop }) chat.Enter(line);
        chat.Follow(ben, ["ann"]);
        chat.SetStatus(home, PlayerStatus.Online);
        chat.SetStatus(laptop, PlayerStatus.Playing);
        chat.Leave(laptop);
        chat.Leave(home);
        Assert.Equal([PlayerStatus.Offline, PlayerStatus.Online, PlayerStatus.Playing, PlayerStatus.Online, PlayerStatus.Offline], ben.Heard);
    }

    sealed class Line(string account) : IVisitor
    {
        public List<PlayerStatus> Heard { get; } = [];

        public string Account => account;

        public void Tell(RoomCall call, params ReadOnlySpan<byte> content)
        {
            if (call == RoomCall.Status) Heard.Add((PlayerStatus)content[0]);
        }

        public void End() => Heard.Clear();
    }
}
