namespace Rimvale.Server.Tests;

public sealed class RescueTests : IDisposable
{
    const int Players = 300;

    readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("rimvale-damaged-");

    public void Dispose() => _folder.Delete(recursive: true);

    [Theory]
    [InlineData("its end", 0.7, 1.0, 50, Players - 1)]
    [InlineData("its middle", 0.45, 0.55, 50, Players - 1)]
    [InlineData("its beginning", 0, 0.001, 0, 0)]
    [InlineData("everything", 0, 1.0, 0, 0)]
    public async Task Damaged_data_are_kept_and_what_can_be_read_goes_on(string _, double from, double to, int fewest, int most)
    {
        var path = Path.Combine(_folder.FullName, "players.db");
        using (var database = new Database(path))
        {
            await database.Change(players =>
            {
                for (var i = 0; i < Players; i++)
                {
                    players.Add(new() { id = $"{i:D3}", device_token = new('t', 2000) });
                    database.Secrets.Add($"{i:D3}", $"login {i}");
                }
                SocialAccounts.Add(players.File, "Ann", "", new([1], 1, [1]));
                players.File.Execute("INSERT INTO friends (player, friend) VALUES ('000', '299')");
                return true;
            });
        }
        using (var file = new FileStream(path, FileMode.Open))
        {
            var (start, end) = ((long)(file.Length * from), (long)(file.Length * to));
            file.Position = start;
            file.Write(new byte[end - start]);
        }
        var damaged = File.ReadAllBytes(path);

        var log = new List<string>();
        using (var database = new Database(path, log.Add))
        {
            Assert.Equal($"{path}.1.aside", database.Damaged);
            Assert.Contains("damaged", Assert.Single(log));
            Assert.InRange(database.Public.GetBest(0, Players).Count, fewest, most);
            // They stand near the beginning.
            Assert.Equal((fewest > 0, fewest > 0), await database.Change(static players =>
                (SocialAccounts.FindByName(players.File, "Ann") is not null, players.File.Read("SELECT friend FROM friends", static row => row.GetString(0)) is ["299"])));
            await database.Change(static players =>
            {
                players.Add(new() { id = "new" });
                return true;
            });
        }
        Assert.Equal(damaged.Length, new FileInfo($"{path}.1.aside").Length);
        using var again = new Database(path, log.Add);
        Assert.Null(again.Damaged);
    }

    [Theory]
    [InlineData("")]
    [InlineData("\0\0\0\0")]
    public void A_key_that_a_crash_has_emptied_is_made_anew(string left)
    {
        var path = Path.Combine(_folder.FullName, "players.key");
        File.WriteAllText(path, left);
        var log = new List<string>();
        var key = KeyFile.ReadOrMake(path, log.Add);
        Assert.Equal((64, 1), (key.Length, log.Count));
        Assert.Equal(key, KeyFile.ReadOrMake(path, log.Add));
        Assert.Single(log);
    }
}
