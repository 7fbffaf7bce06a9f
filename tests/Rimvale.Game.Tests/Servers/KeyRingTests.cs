namespace Rimvale.Game.Tests;

public sealed class KeyRingTests
{
    const string Home = "home server";
    const string Club = "club server";

    readonly MemoryStore _store = new();

    /// <summary>There are games of four players on this machine. The server knows those in <paramref name="known"/>.</summary>
    [Theory]
    [InlineData("Ann", Home, "Ann Ben", "Ann")]
    [InlineData("Ann", Club, "Cleo", "Cleo")]
    // The server knows two of the games, and Ben's was played later.
    [InlineData("Cleo", Home, "Ann Ben", "Ben")]
    [InlineData("Cleo", Home, "Ann", "Ann")]
    // A server of an earlier version doesn't send its identity.
    [InlineData("Cleo", "", "Ann", "Ann")]
    [InlineData("Ann", "", "Ann Ben", "Ann")]
    // An earlier version of the game didn't save which server this player belongs to.
    [InlineData("Ann", Club, "Old", "Old")]
    // The server knows none of the players: a new game begins, and the existing games are kept.
    [InlineData("Ann", "third server", "", "")]
    [InlineData("Ann", "", "", "")]
    public void The_game_opens_the_saved_game_of_a_player_whom_the_server_knows(string open, string server, string known, string expected)
    {
        Add("Ann", Home, 1);
        Add("Ben", Home, 2);
        Add("Cleo", Club, 3);
        Add("Old", "", 0);
        _store.Write(KeyRing.FileName, _store.Read($"Identity of {open}.json")!);
        Assert.Equal(expected, Start(server, known.Split(' ')).Current.Account);
        Assert.Superset(new HashSet<string>(["Ann", "Ben", "Cleo", "Old"]), FindAccounts());
    }

    /// <summary>Kills the game after each possible number of writes. The games of Ann and Ben must still open.</summary>
    [Theory]
    [InlineData("learn")]
    [InlineData("new")]
    [InlineData("switch")]
    [InlineData("visit")]
    [InlineData("end visit")]
    [InlineData("replace")]
    public void Saved_games_can_still_be_opened_if_the_game_is_killed_between_two_writes(string deed)
    {
        for (var writes = 0; ; writes++)
        {
            _store.Files.Clear();
            (_store.IsDead, _store.WritesLeft) = (false, int.MaxValue);
            Add("Ann", Home, 1);
            Add("Ben", Home, 2);
            _store.Write(KeyRing.FileName, _store.Read("Identity of Ben.json")!);
            var keys = Start(Home, ["Ann", "Ben", "Guest"]);
            if (deed is "end visit")
            {
                Assert.True(keys.OpenAccountGame("Guest", "secret"));
                keys = Start(Home, ["Ann", "Ben", "Guest"], isSignedIn: true);
                Assert.Equal("Guest", keys.Current.Account);
            }
            if (deed is "learn")
            {
                Assert.True(keys.OpenNew());
                keys = Start(Home, []);
            }

            _store.WritesLeft = writes;
            _ = deed switch
            {
                "learn" => keys.Learn("Dan", "secret"),
                "new" => keys.OpenNew(),
                "switch" => keys.SwitchTo(keys.Others[0]),
                "visit" => keys.OpenAccountGame("Guest", "secret"),
                "end visit" => keys.EndVisit(),
                _ => keys.Remember("Guest", "secret", "Guest"),
            };
            var wasKilled = _store.IsDead;
            (_store.IsDead, _store.WritesLeft) = (false, int.MaxValue);
            if (deed is "end visit")
            {
                // The next start finishes this, even without a connection.
                keys = new(_store, _store.Read(KeyRing.FileName));
                if (keys.Current.IsVisit) Assert.True(keys.EndVisit());
                Assert.DoesNotContain("Guest", FindAccounts());
            }

            // The player isn't signed in now, so the guest's game is no longer open.
            keys = Start(Home, ["Ann", "Ben", "Dan", "Guest"]);
            Assert.Superset(new HashSet<string>(["Ann", "Ben"]), FindAccounts());
            Assert.Contains("Ann", keys.Others.Append(keys.Current).Select(static key => key.Account));
            Assert.Contains("Ben", keys.Others.Append(keys.Current).Select(static key => key.Account));
            if (deed is "end visit" or "visit") Assert.DoesNotContain("Guest", FindAccounts());
            if (!wasKilled) break;
        }
    }

    /// <param name="own">The player whose game began on this machine, if there is one.</param>
    [Theory]
    [InlineData("Ann")]
    [InlineData("")]
    public void The_guests_game_stays_open_if_the_disk_is_full_when_the_guest_signs_out(string own)
    {
        if (own is not "") Add(own, Home, 1);
        Assert.True(Start(Home, [own]).OpenAccountGame("Guest", "secret"));
        Assert.True(Start(Home, [own, "Guest"], isSignedIn: true).Current.IsVisit);

        _store.IsFull = true;
        var keys = new KeyRing(_store, _store.Read(KeyRing.FileName));
        Assert.False(keys.EndVisit());
        // The server is asked about the player's own game first, if there is one.
        if (own is not "") Assert.Equal(StartStep.AskAgain, Judge());
        Assert.Equal(StartStep.Unsaved, Judge());
        _store.IsFull = false;
        Assert.Equal(StartStep.Restart, Judge());
        Assert.Equal(own, Start(Home, [own, "Guest"]).Current.Account);
        Assert.DoesNotContain("Guest", FindAccounts());

        StartStep Judge() => keys.Judge(Home, isKnown: true, isSignedIn: false, []);
    }

    [Fact]
    public void If_the_key_of_the_open_game_is_lost_the_last_played_game_is_opened()
    {
        Add("Ann", Home, 2);
        Add("Ben", Home, 1);
        Assert.Equal("Ann", Start(Home, ["Ann", "Ben"]).Current.Account);
    }

    /// <summary>The server has a new identity if its data come from a backup that is older than the identity.</summary>
    [Fact]
    public void All_saved_games_can_still_be_opened_if_their_server_gets_a_new_identity()
    {
        Add("Ann", Home, 2);
        Add("Ben", Home, 1);
        var keys = Start("restored server", ["Ann", "Ben"]);
        Assert.Equal(("Ann", "Ben"), (keys.Current.Account, Assert.Single(keys.Others).Account));
    }

    [Fact]
    public void Games_that_began_at_another_address_of_the_server_are_listed_last()
    {
        Add("Ann", Home, 2);
        Add("Ben", Home, 1);
        var keys = Start(Home, ["Ann"], elsewhere: [MakeKey("Cleo", Home, 9), MakeKey("Dan", Club, 9)]);
        Assert.Equal(["Ben", "Cleo"], keys.Others.Select(static key => key.Account));
    }

    [Fact]
    public void All_saved_games_can_still_be_opened_after_another_server_has_claimed_to_know_them()
    {
        Add("Ann", Home, 2);
        Add("Ben", Home, 1);
        Assert.True(Start("liar", ["Ann", "Ben"]).OpenNew());
        Assert.True(Start("liar", []).Learn("Cleo", "secret"));
        var keys = Start(Home, ["Ann", "Ben"]);
        Assert.Superset(new HashSet<string>(["Ann", "Ben"]),
            keys.Others.Append(keys.Current).Select(static key => key.Account).ToHashSet());
    }

    static GameKey MakeKey(string name, string server, int number) =>
        new("", name, "secret", $"Games/{name}/", server, LastOpened: number);

    void Add(string name, string server, int number) => _store.Write($"Identity of {name}.json", MakeKey(name, server, number));

    HashSet<string> FindAccounts() => [.. _store.Files.Values.Select(static key => key.Account)];

    /// <summary>Starts the game at a server that knows some players, and restarts it whenever it asks for that.</summary>
    KeyRing Start(string server, string[] known, bool isSignedIn = false, GameKey[]? elsewhere = null)
    {
        var keys = new KeyRing(_store, _store.Read(KeyRing.FileName));
        for (var attempt = 0; attempt < 10; attempt++)
        {
            switch (keys.Judge(server, known.Contains(keys.Current.Account), isSignedIn, elsewhere ?? []))
            {
                case StartStep.Continue:
                    return keys;
                case StartStep.Restart:
                    keys = new(_store, _store.Read(KeyRing.FileName));
                    break;
            }
        }
        throw new InvalidOperationException("The start never ends.");
    }

    /// <summary>Files in memory that accept a limited number of writes, as if the game was killed after them.</summary>
    sealed class MemoryStore : IKeyStore
    {
        public Dictionary<string, GameKey> Files { get; } = [];

        public int WritesLeft { get; set; } = int.MaxValue;

        public bool IsDead { get; set; }

        /// <summary>Whether the disk is full. Files can still be deleted.</summary>
        public bool IsFull { get; set; }

        public IEnumerable<string> List() => [.. Files.Keys];

        public GameKey? Read(string name) => Files.GetValueOrDefault(name);

        public bool Write(string name, GameKey key)
        {
            if (IsFull || !Change()) return false;
            Files[name] = key;
            return true;
        }

        public void Delete(string name)
        {
            if (Change()) Files.Remove(name);
        }

        bool Change()
        {
            IsDead |= WritesLeft-- <= 0;
            return !IsDead;
        }
    }
}
