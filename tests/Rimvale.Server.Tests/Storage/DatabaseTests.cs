using System.Collections.Concurrent;
using System.Diagnostics;
using System.Text.Json.Nodes;

namespace Rimvale.Server.Tests;

public sealed class DatabaseTests : IDisposable
{
    readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("rimvale-killed-");

    public void Dispose() => _folder.Delete(recursive: true);

    [Fact]
    public async Task A_killed_server_loses_no_confirmed_update_and_runs_no_update_twice()
    {
        const int Steps = 60;
        var (server, client) = await StartProcess();
        try
        {
            var players = await Task.WhenAll(Enumerable.Range(0, 8).Select(_ => client.AddPlayer()));
            var isRunning = new SemaphoreSlim(1);
            var versions = await Task.WhenAll(players.Select(player => Task.Run(async () =>
            {
                var versions = new List<int>();
                while (versions.Count < Steps)
                {
                    var step = client.Sign(player, $"{{updateUserProfile(name:\"{versions.Count}\"){{version}}}}");
                    if (player == players[0] && versions.Count % 20 == 10) _ = Restart();
                    versions.Add(await SendUntilAnswered(step));
                }
                return versions;
            })));
            Assert.All(versions, static versions => Assert.Equal(Enumerable.Range(1, Steps), versions));

            async Task Restart()
            {
                await isRunning.WaitAsync();
                var killed = server;
                killed.Kill();
                await killed.WaitForExitAsync();
                killed.Dispose();
                (server, client) = await StartProcess(client.Secrets);
                isRunning.Release();
            }

            async Task<int> SendUntilAnswered(SignedQuery step)
            {
                while (true)
                {
                    try
                    {
                        using var reply = await client.Send(step);
                        return (int)JsonNode.Parse(await reply.Content.ReadAsStringAsync())!["data"]!["updateUserProfile"]!["version"]!;
                    }
                    catch (Exception error) when (error is HttpRequestException or IOException)
                    {
                        await isRunning.WaitAsync();
                        isRunning.Release();
                    }
                }
            }
        }
        finally
        {
            server.Kill();
            await server.WaitForExitAsync();
            server.Dispose();
            client.Dispose();
        }
    }

    [Fact]
    public async Task A_failed_change_does_not_affect_the_other_changes_of_its_transaction()
    {
        using var database = new Database(Data);
        using var gate = new ManualResetEventSlim();
        var first = database.Change(_ => gate.Wait(TimeSpan.FromSeconds(10)));
        var work = Enumerable.Range(0, 9).Select(i => database.Change(players =>
        {
            players.Add(new() { id = $"{i}" });
            return i % 3 == 0 ? throw new InvalidOperationException() : true;
        })).ToArray();
        gate.Set();

        await first;
        await Task.WhenAll(work).ContinueWith(static _ => { }, TaskScheduler.Default);
        Assert.Equal([0, 3, 6], work.Index().Where(static job => job.Item.IsFaulted).Select(static job => job.Index));
        string[] kept = ["1", "2", "4", "5", "7", "8"];
        Assert.Equal(kept, database.Public.GetBest(0, 9).Select(static player => player.id));
        Assert.Equal(kept,
            await database.ForPlayers.Run(static players =>
                players.File.Read("SELECT id FROM players ORDER BY id", static row => row.GetString(0))));
    }

    [Fact]
    public async Task A_request_reads_all_data_as_of_one_moment()
    {
        using var database = new Database(Data);
        await Add("ann");
        var (before, after) = await database.ForPlayers.Run(players =>
        {
            var before = Count(players);
            Add("bob").Wait();
            return (before, Count(players));
        });
        Assert.Equal((1, 1), (before, after));
        Assert.Equal(2, await database.ForPlayers.Run(Count));

        Task Add(string id) => database.Change(players =>
        {
            players.Add(new() { id = id });
            return true;
        });

        static int Count(Players players) => players.File.Read("SELECT id FROM players", static row => row.GetString(0)).Count;
    }

    [Fact]
    public void Two_servers_cannot_use_the_same_data()
    {
        using (var database = new Database(Data))
            Assert.Throws<DataInUseException>(() => new Database(Data));
        new Database(Data).Dispose();
    }

    [Fact]
    public void Other_users_of_the_machine_cannot_read_the_data_files()
    {
        if (OperatingSystem.IsWindows()) return;
        const UnixFileMode Open = UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.GroupRead | UnixFileMode.OtherRead;
        for (var start = 0; start < 2; start++)
        {
            using (new Database(Data))
            {
                string[] files = Directory.GetFiles(_folder.FullName);
                Assert.Contains($"{Data}-wal", files);
                foreach (var file in files)
                    Assert.Equal((file, UnixFileMode.UserRead | UnixFileMode.UserWrite), (file, File.GetUnixFileMode(file)));
            }
            // Older servers created files that other users could read.
            Assert.Contains($"{Data}.copy", Directory.GetFiles(_folder.FullName));
            foreach (var file in Directory.GetFiles(_folder.FullName)) File.SetUnixFileMode(file, Open);
        }
    }

    [Theory]
    [InlineData("players.db", "Ann")]
    [InlineData("players.db.copy", "Ann")]
    [InlineData("killed.db", "Ann Ben")]
    public async Task A_restored_backup_is_not_mixed_with_changes_that_a_killed_server_left(string restored, string expected)
    {
        var backup = Directory.CreateDirectory(Path.Combine(_folder.FullName, "backup")).FullName;
        using (var database = new Database(Data)) await Add(database, "Ann");
        File.Copy(Data, Path.Combine(backup, "players.db"));
        File.Copy($"{Data}.copy", Path.Combine(backup, "players.db.copy"));
        using (var database = new Database(Data))
        {
            await Add(database, "Ben");
            // Copy the files as they remain when the server is killed.
            File.Copy(Data, Path.Combine(backup, "killed.db"));
            File.Copy($"{Data}-wal", Path.Combine(backup, "killed.db-wal"));
        }
        File.Copy(Path.Combine(backup, restored), Data, overwrite: true);
        File.Copy(Path.Combine(backup, "killed.db-wal"), $"{Data}-wal");

        using var again = new Database(Data);
        Assert.Null(again.Rescued);
        Assert.Equal(expected, string.Join(' ', again.Public.GetBest(0, 10).Select(static player => player.id).Order()));

        static Task<bool> Add(Database database, string id) => database.Change(players =>
        {
            players.Add(new() { id = id });
            return true;
        });
    }

    string Data => Path.Combine(_folder.FullName, "players.db");

    async Task<(Process, TestClient)> StartProcess(ConcurrentDictionary<string, string>? secrets = null)
    {
        var program = typeof(GameServer).Assembly.Location;
        var server = Process.Start(
            new ProcessStartInfo("dotnet", [program, "--address", "http://127.0.0.1:0", "--data", Data, "--content", Content.Root])
            {
                RedirectStandardOutput = true,
                Environment = { ["RIMVALE_SIGNING_KEY"] = "key" },
            })!;
        var address = (await server.StandardOutput.ReadLineAsync())!.Split(' ')[^1];
        return (server, new(address, "key") { Secrets = secrets ?? [] });
    }
}
