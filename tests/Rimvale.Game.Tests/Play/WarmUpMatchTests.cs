namespace Rimvale.Game.Tests;

public sealed class WarmUpMatchTests
{
    /// <summary>
    /// The game only logs errors of this match, so without this test nobody would notice that the first real match is slow again.
    /// </summary>
    [Fact]
    public void The_warm_up_match_ends_without_errors() => WarmUpMatch.Play(HostOptions.Headless.ContentFolder);
}
