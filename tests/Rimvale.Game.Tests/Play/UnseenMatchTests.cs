namespace Rimvale.Game.Tests;

public sealed class UnseenMatchTests
{
    /// <summary>
    /// The game only logs errors of this match, so without this test nobody would notice that the first real match is slow again.
    /// </summary>
    [Fact]
    public void It_comes_to_its_end() => UnseenMatch.Play(HostOptions.Headless.ContentFolder);
}
