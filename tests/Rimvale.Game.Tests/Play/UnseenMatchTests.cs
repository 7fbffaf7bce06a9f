namespace Rimvale.Game.Tests;

public sealed class UnseenMatchTests
{
    /// <summary>The game only notes what goes wrong there, and its first match is slow again.</summary>
    [Fact]
    public void It_comes_to_its_end() => UnseenMatch.Play(HostOptions.Headless.ContentFolder);
}
