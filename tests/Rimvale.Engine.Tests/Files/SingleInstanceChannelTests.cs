namespace Rimvale.Engine.Tests;

public sealed class SingleInstanceChannelTests : IDisposable
{
    readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("rimvale-door-");
    readonly List<string> _heard = [];

    public void Dispose() => _folder.Delete(recursive: true);

    [Theory]
    [InlineData("")]
    [InlineData("a folder whose name is so long that a socket in it would have a longer path than any operating system allows")]
    public void A_second_start_of_the_game_sends_its_message_to_the_running_game(string name)
    {
        var folder = _folder.CreateSubdirectory($"player/{name}").FullName;
        var options = HostOptions.Headless with { PlayerFolder = folder };
        using (var first = new Host(options))
        {
            using (new SingleInstanceChannel(folder, Hear))
            {
                Tell(folder, "rimvale:ü");
                Tell(folder, "");
            }
            Assert.Equal(["rimvale:ü", ""], _heard.Distinct());
            Assert.False(SingleInstanceChannel.TrySend(folder, "too late"));
        }
        // A file that a killed game has left behind doesn't block the next game.
        if (!File.Exists(Path.Combine(folder, "door"))) File.WriteAllText(Path.Combine(folder, "door"), "");
        using var next = new Host(options);
        using var channel = new SingleInstanceChannel(folder, Hear);
        Tell(folder, "again");
        Assert.False(SingleInstanceChannel.TrySend(folder, "busy"));
    }

    [Fact]
    public void The_game_runs_without_the_single_instance_channel_if_its_socket_cannot_be_created()
    {
        _folder.CreateSubdirectory("door/taken");
        new SingleInstanceChannel(_folder.FullName, Hear).Dispose();
    }

    [Fact]
    public void The_beginning_of_an_oversized_message_is_received()
    {
        using var channel = new SingleInstanceChannel(_folder.FullName, Hear);
        Tell(_folder.FullName, new('a', 100_000));
        Assert.StartsWith("aaa", _heard[0]);
    }

    /// <summary>
    /// Sends a message as the program does when it is started a second time: it retries until the running game accepts the message. On a
    /// busy machine, it can take a while until the channel is open.
    /// </summary>
    static void Tell(string folder, string word) =>
        Assert.True(SpinWait.SpinUntil(() => SingleInstanceChannel.TrySend(folder, word), TimeSpan.FromMinutes(1)));

    bool Hear(string word)
    {
        _heard.Add(word);
        return word is not "busy";
    }
}
