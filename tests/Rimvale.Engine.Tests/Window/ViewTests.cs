namespace Rimvale.Engine.Tests;

public sealed class ViewTests
{
    [Theory]
    [InlineData(1920, 1080, 0, 0, 1920, 1080)]
    [InlineData(1600, 1200, 0, 150, 1600, 900)]
    [InlineData(2560, 1080, 320, 0, 1920, 1080)]
    public void The_view_is_16_to_9_and_its_corners_have_the_same_coordinates_in_every_window(int width, int height, int left, int top,
        int viewWidth, int viewHeight)
    {
        var view = new View();
        view.Fit(width, height);
        Assert.Equal((left, top, viewWidth, viewHeight), (view.PixelLeft, view.PixelTop, view.PixelWidth, view.PixelHeight));
        Assert.Equal(new(0, 1080), view.ToPoint(new(left, top)));
        Assert.Equal(new(1920, 0), view.ToPoint(new(left + viewWidth, top + viewHeight)));
    }
}
