/*
 * Changes a player and shared records inside one Database.Change, once with success and once with
 * an exception at its end. The file is then opened again to see that the first change was stored
 * whole and the second left no trace.
 */
namespace Rimvale.Server.Tests;

public sealed class SharedRecordsTests : IDisposable
{
    readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("rimvale-gatherings-");

    public void Dispose() => _folder.Delete(recursive: true);

    [Fact]
    public async Task A_shared_record_is_saved_together_with_its_players_or_not_at_all()
    {
        var path = Path.Combine(_folder.FullName, "players.db");
        using (var database = new Database(path))
        {
            await database.Change(players =>
            {
                players.Add(new() { id = "ann" });
                // All three groups are due at 100. The successful change moves both "a" groups to
                // 1000, so only b-1 may be found as due at the end.
                foreach (var key in (string[])["a-1", "a-2", "b-1"])
                    players.SharedRecords.Add(new LeagueGroup { key = key, league = "1", expiry = 0, seed = 1, due = 100 });
                return true;
            });
            await Change(database, "a-1", fails: false);
            await Assert.ThrowsAsync<InvalidOperationException>(() => Change(database, "b-1", fails: true));
        }
        // A new Database reads the values from the file, not from objects still in memory. The
        // points were raised twice but must be 1.
        using var again = new Database(path);
        Assert.Equal((1, 1, 0), await again.Change(static players =>
            (players.Get("ann").league_points, players.SharedRecords.Find<LeagueGroup>("a-1")!.members.Count,
                players.SharedRecords.Find<LeagueGroup>("b-1")!.members.Count)));
        // Of a-1 and a-2, the last key with the prefix is a-2. A prefix that no key has gives
        // null.
        Assert.Equal(("a-2", null), await again.ForPlayers.Run(static players =>
            (players.SharedRecords.FindLast<LeagueGroup>("a-")?.key, players.SharedRecords.FindLast<LeagueGroup>("c-")?.key)));
        Assert.Equal([("leagueGroup", "b-1")],
            await again.ForPlayers.Run(static players => players.SharedRecords.FindDue(DateTimeOffset.FromUnixTimeSeconds(100))));
    }

    static Task<bool> Change(Database database, string key, bool fails) => database.Change(players =>
    {
        players.Get("ann").league_points++;
        var group = players.SharedRecords.Find<LeagueGroup>(key)!;
        group.members.Add("ann");
        group.due = 1000;
        if (key == "a-1") players.SharedRecords.Find<LeagueGroup>("a-2")!.due = 1000;
        // The exception comes after all the edits, so the player and the group have already
        // changed in memory when the change fails.
        return fails ? throw new InvalidOperationException() : true;
    });
}
