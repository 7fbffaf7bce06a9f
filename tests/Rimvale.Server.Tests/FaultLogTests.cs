namespace Rimvale.Server.Tests;

public sealed class FaultLogTests
{
    [Fact]
    public void Logging_does_not_wait_for_a_slow_reader()
    {
        using var isRead = new ManualResetEventSlim();
        var read = new List<string>();
        using (var log = new FaultLog(text =>
        {
            isRead.Wait();
            read.Add(text);
        }, TimeProvider.System))
        {
            for (var i = 0; i < 1000; i++)
            {
                log.Tell("a bad packet", $"bad packet {i}");
                log.Tell($"fault {i}", $"fault {i}");
            }
            isRead.Set();
            // The log holds 100 texts. When it is disposed, it waits only a second for them to be written, so wait for them here.
            Assert.True(SpinWait.SpinUntil(() => read.Count >= 100, TimeSpan.FromMinutes(1)));
        }
        Assert.Equal(["bad packet 0", "fault 0", "fault 1"], read.Take(3));
        Assert.InRange(read.Count, 3, 200);
    }
}
