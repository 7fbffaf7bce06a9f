using System.Collections.Concurrent;
using System.Diagnostics;

namespace Rimvale.Server.Tests;

public sealed class DatabaseTests : IDisposable
{
    readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("rimvale-killed-");

    public void Dispose() => _folder.Delete(recursive: true);

    [Fact]
    public async Task A_killed_server_has_kept_all_that_it_answered()
    {
        var answered = new ConcurrentDictionary<string, int>();
        using (var server = StartProcess())
        {
            try
            {
                using var client = new TestClient((await server.StandardOutput.ReadLineAsync())!.Split(' ')[^1], "key");
                var players = await Task.WhenAll(Enumerable.Range(0, 8).Select(_ => client.AddPlayer()));
                var writers = players.Select(player => Task.Run(async () =>
                {
                    for (var i = 1; ; i++)
                    {
                        await client.Ask(player, $"{{updateUserProfile(name:\"{i}\"){{status}}}}");
                        answered[player] = i;
                        if (i == 30 && player == players[0]) server.Kill();
                    }
                }));
                await Assert.ThrowsAsync<HttpRequestException>(() => Task.WhenAll(writers));
            }
            finally
            {
                server.Kill();
                await server.WaitForExitAsync();
            }
        }

        using var database = new Database(Data);
        foreach (var (player, last) in answered)
        {
            // One more may have been kept whose answer was cut off.
            Assert.InRange(int.Parse(await database.Run(_ => database.Players.Get(player).profile.name)), last, last + 1);
        }
        Assert.Equal(8, answered.Count);
    }

    [Fact]
    public async Task One_failure_in_a_group_spoils_no_other_work()
    {
        using var database = new Database(Data);
        using var gate = new ManualResetEventSlim();
        var first = database.Run(_ => gate.Wait(TimeSpan.FromSeconds(10)));
        var work = Enumerable.Range(0, 9).Select(i => database.Run(file =>
        {
            Nonces.Use(file, $"{Guid.Empty}{i}");
            return i % 3 == 0 ? throw new InvalidOperationException() : true;
        })).ToArray();
        gate.Set();

        await first;
        await Task.WhenAll(work).ContinueWith(static _ => { }, TaskScheduler.Default);
        Assert.Equal([0, 3, 6], work.Index().Where(static job => job.Item.IsFaulted).Select(static job => job.Index));
        Assert.Equal(["1", "2", "4", "5", "7", "8"], await database.Run(static file => file.Read("SELECT seconds FROM nonces", static row => row.GetString(0))));
    }

    string Data => Path.Combine(_folder.FullName, "players.db");

    Process StartProcess()
    {
        var program = typeof(GameServer).Assembly.Location;
        return Process.Start(new ProcessStartInfo("dotnet", [program, "--address", "http://127.0.0.1:0", "--data", Data, "--content", Content.Root])
        {
            RedirectStandardOutput = true,
            Environment = { ["RIMVALE_SIGNING_KEY"] = "key" },
        })!;
    }
}
