/*
 * Checks which statuses and news ChatKeeper sends to connected players. The constructor fills a
 * PublicPlayers list backed by an in-memory database, and each test enters TestConnection objects
 * into a new ChatKeeper. These record what they're sent, so the tests compare the whole sequence,
 * and a superfluous message fails them just as a missing one does.
 */
using Rimvale.Rules;

namespace Rimvale.Server.Tests;

public sealed class ChatKeeperTests : IDisposable
{
    readonly DataFile _file = new(":memory:");
    readonly PublicPlayers _players;

    public ChatKeeperTests()
    {
        // The tables must exist before PublicPlayers uses the file.
        Schema.Update(_file);
        _players = new(_file);
        foreach (var id in new[] { "ann", "ben" }) Show(id);
    }

    public void Dispose() => _file.Dispose();

    [Fact]
    public void Followers_of_a_social_account_follow_it_to_another_game()
    {
        Show("ann", "Ann's account");
        var chat = new ChatKeeper(_players);
        var (ben, desktop, laptop) = (new TestConnection("ben"), new TestConnection("ann"), new TestConnection("ann's other game"));
        foreach (var connection in new[] { ben, desktop, laptop }) chat.Enter(connection);
        // Following answers at once with the current status, which is Offline because neither game
        // has set one yet.
        chat.Follow(ben, ["Ann's account"]);
        chat.SetStatus(desktop, PlayerStatus.Playing);

        // The account moves from one player to the other. The desktop game then no longer speaks
        // for it, so the two games that leave below add just one Offline.
        Show("ann");
        Show("ann's other game", "Ann's account");
        chat.SetStatus(laptop, PlayerStatus.Online);
        chat.Relay(laptop, new("ben", "Hello"));
        chat.Leave(desktop);
        chat.Leave(laptop);
        Assert.Equal([PlayerStatus.Offline, PlayerStatus.Playing, PlayerStatus.Online, PlayerStatus.Offline], ben.Heard);
    }

    [Fact]
    public void A_player_who_closes_one_of_two_games_has_the_status_of_the_open_one()
    {
        var chat = new ChatKeeper(_players);
        var (ben, home, laptop) = (new TestConnection("ben"), new TestConnection("ann"), new TestConnection("ann"));
        foreach (var connection in new[] { ben, home, laptop }) chat.Enter(connection);
        chat.Follow(ben, ["ann"]);
        chat.SetStatus(home, PlayerStatus.Online);
        chat.SetStatus(laptop, PlayerStatus.Playing);
        // Ben hears Online again rather than Offline, since the game at home is still open. Only
        // when that one leaves too does Offline follow.
        chat.Leave(laptop);
        chat.Leave(home);
        Assert.Equal([PlayerStatus.Offline, PlayerStatus.Online, PlayerStatus.Playing, PlayerStatus.Online, PlayerStatus.Offline],
            ben.Heard);
    }

    [Fact]
    public void The_status_of_a_player_is_not_sent_again_for_repeated_requests()
    {
        var chat = new ChatKeeper(_players);
        var ben = new TestConnection("ben");
        chat.Enter(ben);
        // Neither the repeated names, the unknown player nor the second request adds a status.
        for (var i = 0; i < 2; i++) chat.Follow(ben, ["ann", "ann", "nobody", "ann"]);
        Assert.Equal([PlayerStatus.Offline], ben.Heard);
    }

    [Fact]
    public void A_player_with_much_news_is_notified_at_once_and_then_every_two_seconds()
    {
        var chat = new ChatKeeper(_players);
        var ben = new TestConnection("ben");
        chat.Enter(ben);
        var notified = new List<double>();
        for (var at = 0.0; at < 9; at += 0.25)
        {
            var before = ben.News;
            // News at 0 goes out at once, and news from 0.25 to 1.75 is held until 2. The last
            // news of the first run, at 4.75, arrives at 6. By 8 two seconds have passed, so that
            // news isn't delayed. Steps of 0.25 are exact in a double, so the times can be
            // compared for equality.
            if (at is < 5 or 8) chat.TellNews("ben", TimeSpan.FromSeconds(at));
            chat.SendDelayedNews(TimeSpan.FromSeconds(at));
            if (ben.News > before) notified.Add(at);
        }
        Assert.Equal([0, 2, 4, 6, 8], notified);
    }

    /// <summary>
    /// Showing a known id again replaces its entry, so leaving out the account takes it away from
    /// that player.
    /// </summary>
    void Show(string id, string account = "") =>
        _players.AddOrUpdate(PublicPlayer.Of(new() { id = id, profile = new() { facebook_id = account } }));

    sealed class TestConnection(string account) : IClientConnection
    {
        public List<PlayerStatus> Heard { get; } = [];

        public int News { get; private set; }

        public string Account => account;

        public void SendMessage(RoomMessageType call, params ReadOnlySpan<byte> content)
        {
            if (call == RoomMessageType.TeamNews) News++;
            if (call == RoomMessageType.Status) Heard.Add((PlayerStatus)content[0]);
        }

        /// <summary>
        /// Clearing the list makes a test fail if ChatKeeper ends a connection that should stay
        /// open.
        /// </summary>
        public void End() => Heard.Clear();
    }
}
