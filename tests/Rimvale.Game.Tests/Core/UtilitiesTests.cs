/*
 * Checks the short form of amounts and the pauses of SoundManager.CallAfter, which are measured
 * differently if the game stands still.
 */
using Rimvale.Engine;

namespace Rimvale.Game.Tests;

public sealed class UtilitiesTests
{
    /// <summary>
    /// The unit is chosen before rounding to two decimals, so 999999 gives 1000K and not 1M.
    /// </summary>
    [Theory]
    [InlineData(-12345, "-12345")]
    [InlineData(9999, "9999")]
    [InlineData(12340, "12.34K")]
    [InlineData(999999, "1000K")]
    [InlineData(1500000, "1.5M")]
    [InlineData(1234567890, "1.23B")]
    public void Large_amounts_are_short(long amount, string text) => Assert.Equal(text, Utilities.GetCoinsAndCashWithUSFormat(amount));

    /// <summary>
    /// At half speed, 3 seconds make 1.5 of game time, and 5 make 2.5. At speed 0, real time counts
    /// instead.
    /// </summary>
    [Theory]
    [InlineData(1, 3, 2)]
    [InlineData(0, 1.9f, 2)]
    public void A_short_pause_ends_also_when_the_game_stands_still(float speed, float early, float late)
    {
        using var host = new Host(HostOptions.Headless);
        host.Clock.Scale.Base = speed;
        var isOver = false;
        SoundManager.Of(host).CallAfter(2, () => isOver = true);
        // What began at full speed is counted in game time, whatever comes.
        host.Clock.Scale.Base = speed / 2;
        host.RunFor(early);
        Assert.False(isOver);
        host.RunFor(late);
        Assert.True(isOver);
    }
}
