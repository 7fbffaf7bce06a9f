/*
 * Checks the factor that turns drags into a common measure against known densities and heights, to
 * within 0.0001; a density of zero must still give a finite factor.
 */
namespace Rimvale.Match.Tests;

public class RGDeviceTests
{
    [Theory]
    [InlineData(458, 2436, 0.7322f)]
    [InlineData(0, 1920, 1.1171f)]
    [InlineData(160, 320, 3.8167f)]
    [InlineData(120, 2400, 1.9083f)]
    public void Drags_are_adjusted_to_the_resolution_and_size_of_the_screen(float dotsPerInch, float screenHeight, float expected) =>
        Assert.Equal(expected, RGDevice.NormalizeDrag(dotsPerInch, screenHeight), tolerance: 1e-4f);
}
