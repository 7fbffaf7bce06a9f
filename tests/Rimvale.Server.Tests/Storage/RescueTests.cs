/*
 * Damages or deletes data files on disk and checks what is there after they are opened again. The
 * database tests first fill a Database and dispose of it, so that its file and the spare copy
 * beside it can be overwritten, replaced or deleted. In most of them a second Database on the same
 * path then does the recovery while it opens, and its Rescued property tells whether there was
 * one. The key file test follows the same pattern without a database.
 */
namespace Rimvale.Server.Tests;

public sealed class RescueTests : IDisposable
{
    const int Players = 300;

    /// <summary>
    /// xUnit makes a new instance for each test case, so each case has its own folder and the same
    /// file names never clash.
    /// </summary>
    readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("rimvale-damaged-");

    public void Dispose() => _folder.Delete(recursive: true);

    /// <summary>
    /// The two fractions bound the part of the file that is overwritten, and the last two numbers
    /// bound how many players may come back. The upper limit of Players - 1 makes a case fail if
    /// its damage missed all the players.
    /// </summary>
    [Theory]
    [InlineData("its end", 0.7, 1.0, 50, Players - 1)]
    [InlineData("its middle", 0.45, 0.55, 50, Players - 1)]
    [InlineData("its beginning", 0, 0.001, 0, 0)]
    [InlineData("everything", 0, 1.0, 0, 0)]
    public async Task Damaged_data_are_kept_and_readable_players_are_recovered(string _, double from, double to, int fewest, int most)
    {
        var path = Path.Combine(_folder.FullName, "players.db");
        var secrets = new Dictionary<string, string?>();
        using (var database = new Database(path))
        {
            await database.Change(players =>
            {
                for (var i = 0; i < Players; i++)
                {
                    // The long token makes the 300 players fill at least 600,000 bytes. Their
                    // table then covers many pages, and damage to a part of the file hits only
                    // some of them.
                    players.Add(new() { id = $"{i:D3}", device_token = new('t', 2000) });
                    secrets.Add($"{i:D3}", database.Secrets.Add($"{i:D3}", $"login {i}"));
                }
                SocialAccounts.Add(players.File, "Ann", "", new([1], 1, [1]));
                players.File.Execute("INSERT INTO friends (player, friend) VALUES ('000', '299')");
                return true;
            });
        }
        using (var file = new FileStream(path, FileMode.Open))
        {
            // In a file of 1,000,000 bytes, 0.45 and 0.55 overwrite the bytes from 450,000 up to
            // 550,000. The end is never past the file's length, so the file keeps its size.
            var (start, end) = ((long)(file.Length * from), (long)(file.Length * to));
            file.Position = start;
            file.Write(new byte[end - start]);
        }
        // With a spare copy, lost players could come back from it. Without one, the recovery has
        // only the remains of the damaged file, which is what the limits count.
        File.Delete(SpareCopy.PathOf(path));
        // This must be read before the next Database opens the path, because that puts the damaged
        // file aside.
        var damaged = File.ReadAllBytes(path);

        var log = new List<string>();
        using (var database = new Database(path, log.Add))
        {
            Assert.Equal($"{path}.1.aside", database.Rescued!.Aside);
            Assert.Contains("damaged", log[0]);
            Assert.InRange(database.Public.GetBest(0, Players).Count, fewest, most);
            // The players keep their secrets. If they lost them, somebody else could take over their accounts.
            Assert.All(database.Public.GetBest(0, Players), player => Assert.Equal(secrets[player.id], database.Secrets.Find(player.id)));
            // These tables are near the beginning of the file.
            Assert.Equal((fewest > 0, fewest > 0), await database.Change(static players =>
                (SocialAccounts.FindByName(players.File, "Ann") is not null,
                    players.File.Read("SELECT friend FROM friends", static row => row.GetString(0)) is ["299"])));
            // The recovered database must also accept changes, even if no player was recovered.
            await database.Change(static players =>
            {
                players.Add(new() { id = "new" });
                return true;
            });
        }
        Assert.Equal(damaged.Length, new FileInfo($"{path}.1.aside").Length);
        // The recovery must leave a sound file behind, so opening it once more reports no rescue.
        using var again = new Database(path, log.Add);
        Assert.Null(again.Rescued);
    }

    /// <summary>An older server made the copy. Since then, Ann has changed, Ben is new, and Eve was deleted.</summary>
    [Theory]
    [InlineData("players", "Ann, then")]
    [InlineData("accounts", "Ann, now; Ben, now")]
    [InlineData("server", "Ann, now; Ben, now")]
    [InlineData("sqlite_schema", "Ann, then; Eve, then")]
    [InlineData("", "Ann, then; Eve, then")]
    public async Task Only_damaged_or_missing_data_are_restored_from_the_spare_copy(string table, string left)
    {
        var path = Path.Combine(_folder.FullName, "players.db");
        var secrets = new Dictionary<string, string?>();
        long page;
        string server;
        using (var database = new Database(path))
        {
            server = await database.Change(static players => ServerIdentity.Read(players.File));
            await Add(database, "Ann");
            await Add(database, "Eve");
        }
        // At this moment the copy holds Ann and Eve as they were "then". It is put back below, so
        // whatever the second session does to the spare copy has no effect on the test.
        var copy = File.ReadAllBytes(SpareCopy.PathOf(path));
        using (var database = new Database(path))
        {
            await Add(database, "Ben");
            await database.Change(players =>
            {
                players.Get("Ann").device_token = "now";
                // Eve is removed from the players and from the secrets. If only the players table
                // is damaged, the accounts still show that she was deleted, and she must not
                // return from the copy. If the schema is damaged, the whole copy is used, and she
                // does return.
                players.Remove(players.Get("Eve"), DateTimeOffset.UtcNow);
                database.Secrets.Remove("Eve", DateTimeOffset.UtcNow);
                return true;
            });
            // This finds the first page of the table that the case names. SQLite does not list
            // sqlite_schema in itself, so coalesce gives 1, which is the page where it begins. The
            // empty name gives 1 too, but that case deletes the file and does not use the number.
            page = await database.ForPlayers.Run(players =>
                players.File.Read("SELECT coalesce((SELECT rootpage FROM sqlite_schema WHERE name = $0), 1)",
                    static row => row.GetInt64(0), table)[0]);
        }
        File.WriteAllBytes(SpareCopy.PathOf(path), copy);
        // The copy loses these columns together with its version number, so the recovery has to
        // cope with tables of an older layout.
        using (var older = new DataFile(SpareCopy.PathOf(path)))
            older.Execute("ALTER TABLE server DROP COLUMN changed; ALTER TABLE mail DROP COLUMN declined; PRAGMA user_version = 15");
        // A time one day back cannot be confused with the time of the test. It is set after the
        // last write to the copy, because a write would change it.
        var copyTime = DateTime.UtcNow.AddDays(-1);
        File.SetLastWriteTimeUtc(SpareCopy.PathOf(path), copyTime);
        if (table is "") File.Delete(path);
        else
            using (var file = new FileStream(path, FileMode.Open))
            {
                // SQLite counts pages from 1, so page 3 begins at byte 8192. The test relies on
                // pages of 4096 bytes.
                file.Position = (page - 1) * 4096;
                file.Write(new byte[4096]);
            }

        using var again = new Database(path);
        var players = await again.ForPlayers.Run(static players =>
            players.File.Read("SELECT state FROM players ORDER BY id", static row => Server.Players.Parse(row.GetString(0))));
        Assert.Equal(left, string.Join("; ", players.Select(static player => $"{player.id}, {player.device_token}")));
        // Ben's secret must survive damage to the accounts too, although the copy is older than
        // Ben.
        Assert.All(players, player => Assert.Equal(secrets[player.id], again.Secrets.Find(player.id)));
        // If the server's id changed, games would take it for another server.
        Assert.Equal(server, await again.ForPlayers.Run(static players => ServerIdentity.Read(players.File)));
        // The time of the copy is reported only if something was taken from it, which the word
        // "then" in the expected players shows.
        Assert.Equal(left.Contains("then") ? copyTime : null, again.Rescued!.CopyTime?.UtcDateTime);

        // Ben is added only in the second session, so he begins with "now". The secret is
        // remembered here to compare it after the recovery.
        Task Add(Database database, string id) => database.Change(players =>
        {
            players.Add(new() { id = id, device_token = id is "Ben" ? "now" : "then" });
            secrets[id] = database.Secrets.Add(id, $"login of {id}");
            return true;
        });
    }

    [Fact]
    public async Task Players_with_many_old_responses_are_recovered()
    {
        var path = Path.Combine(_folder.FullName, "players.db");
        using (var database = new Database(path))
            await database.Change(players =>
            {
                players.Add(new() { id = "Ann" });
                database.Secrets.Add("Ann", "login");
                // The nonces end with times one hour apart, so the 200 responses span more than
                // eight days, yet they are all stored in one change.
                for (var hour = 0; hour < 200; hour++)
                {
                    var now = DateTimeOffset.UnixEpoch.AddYears(50).AddHours(hour);
                    var caller = new Caller("Ann", $"{Guid.NewGuid()}{now.ToUnixTimeSeconds()}", "proof");
                    ResponseCache.Add(players.File, caller, Answer.Json("{}"u8.ToArray()), now);
                }
                return true;
            });
        // Only the spare copy is left, so Ann and her responses have to come through it.
        File.Delete(path);

        using var again = new Database(path);

        Assert.NotNull(again.Rescued);
        Assert.NotNull(again.Public.Find("Ann"));
    }

    [Fact]
    public async Task Damaged_data_never_replace_the_spare_copy()
    {
        var path = Path.Combine(_folder.FullName, "players.db");
        using (var database = new Database(path))
            await database.Change(static players =>
            {
                // The token is longer than a page of 4096 bytes, so SQLite has to spread this
                // player over several pages.
                players.Add(new() { id = "Ann", device_token = new('t', 10_000) });
                return true;
            });
        var copy = File.ReadAllBytes(SpareCopy.PathOf(path));
        using (var file = new FileStream(path, FileMode.Open))
        {
            // Only the last page is wiped. The beginning of the file stays intact, so the damage
            // does not show when the file is opened.
            file.Position = file.Length - 4096;
            file.Write(new byte[4096]);
        }

        // The file is opened outside the assertion, so opening it must succeed and Renew itself
        // must notice the damage.
        using (var file = new DataFile(path))
            Assert.Throws<InvalidDataException>(() => new SpareCopy(path).Renew(file));
        Assert.Equal(copy, File.ReadAllBytes(SpareCopy.PathOf(path)));
    }

    [Theory]
    [InlineData("")]
    [InlineData("\0\0\0\0")]
    public void A_signing_key_that_was_damaged_by_a_crash_is_replaced(string left)
    {
        var path = Path.Combine(_folder.FullName, "players.key");
        File.WriteAllText(path, left);
        var log = new List<string>();
        // The first call writes a new key and logs that once. The second must read the same key
        // back from the file and log nothing, or the key would change at each start.
        var key = KeyFile.ReadOrMake(path, log.Add);
        Assert.Equal((64, 1), (key.Length, log.Count));
        Assert.Equal(key, KeyFile.ReadOrMake(path, log.Add));
        Assert.Single(log);
    }
}
