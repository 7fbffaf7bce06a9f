/*
 * Checks how a separate server claims a data file and how games on the same machine find its
 * address. Creating a SeparateServer makes the claim, Announce adds the address, and disposing it
 * withdraws both.
 */
namespace Rimvale.Server.Tests;

public sealed class SeparateServerTests : IDisposable
{
    readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("rimvale-separate-");

    /// <summary>
    /// Nothing here creates the Server folder, so the claim has to work when it's missing.
    /// </summary>
    string Data => Path.Combine(_folder.FullName, "Server", "players.db");

    public void Dispose() => _folder.Delete(recursive: true);

    [Theory]
    [InlineData("http://0.0.0.0:5080", "http://127.0.0.1:5080")]
    [InlineData("http://[::]:5080", "http://127.0.0.1:5080")]
    [InlineData("http://localhost:5080", "http://localhost:5080")]
    [InlineData("http://192.168.1.5:5080", "http://192.168.1.5:5080")]
    public void Games_on_the_same_machine_find_a_separate_server_while_it_runs(string address, string local)
    {
        Assert.False(SeparateServer.HasClaimed(Data));
        using (var claim = new SeparateServer(Data))
        {
            // Between the claim and Announce, the data is taken but there's no address yet, so
            // callers must expect null.
            Assert.Equal((true, null), (SeparateServer.HasClaimed(Data), SeparateServer.FindAddress(Data)));
            claim.Announce(address);
            Assert.Equal(local, SeparateServer.FindAddress(Data));
        }
        Assert.Equal((false, null), (SeparateServer.HasClaimed(Data), SeparateServer.FindAddress(Data)));
    }

    [Fact]
    public void A_second_separate_server_is_told_where_the_first_one_is()
    {
        using var claim = new SeparateServer(Data);
        claim.Announce("http://127.0.0.1:5080");
        Assert.Contains("http://127.0.0.1:5080", Assert.Throws<DataInUseException>(() => new SeparateServer(Data)).Message);
        // The refused second claim must leave the first one and its address in place.
        Assert.Equal("http://127.0.0.1:5080", SeparateServer.FindAddress(Data));
    }
}
