namespace Rimvale.Shared.Tests;

public sealed class HelperUtilsTests
{
    [Theory]
    [InlineData(1, 3, 2)]
    [InlineData(0, 1.9f, 2)]
    public void A_short_delay_ends_even_if_game_time_is_frozen(float speed, float early, float late)
    {
        using var host = new Host(HostOptions.Headless);
        host.Clock.Scale.Base = speed;
        var isOver = false;
        SoundManager.Of(host).CallAfter(2, () => isOver = true);
        // A delay that began at full speed stays in game time, even if the game then slows down.
        host.Clock.Scale.Base = speed / 2;
        host.RunFor(early);
        Assert.False(isOver);
        host.RunFor(late);
        Assert.True(isOver);
    }
}
