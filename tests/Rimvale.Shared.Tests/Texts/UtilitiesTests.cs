/*
 * Pins how amounts are shortened: the negative one stays in full, and 999999 gets its K before
 * rounding, hence 1000K.
 */
namespace Rimvale.Shared.Tests;

public sealed class UtilitiesTests
{
    [Theory]
    [InlineData(-12345, "-12,345")]
    [InlineData(9999, "9,999")]
    [InlineData(12340, "12.34K")]
    [InlineData(999999, "1000K")]
    [InlineData(1500000, "1.5M")]
    [InlineData(1234567890, "1.23B")]
    public void Large_amounts_are_shortened(long amount, string text) => Assert.Equal(text, Utilities.GetCoinsAndCashWithUSFormat(amount));
}
