namespace Rimvale.Game;

/// <summary>
/// The image of a ball. Its highlights, shade and outline are a second image on top, which stays in place while the ball turns.
/// </summary>
static class BallPicture
{
    /// <summary>The size in points from which the thinner outline is used, because it looks better there.</summary>
    const float Large = 100;

    /// <summary>Adds the image of a ball. Returns the part that can be turned.</summary>
    public static Sprite Build(IUIParent on, string ballId, float size)
    {
        var body = on.Picture(on.Object.Host.Art[BallLook.Of(ballId).Picture]).Sized(size, size).At(0, 0);
        // The image with the highlights fills its whole area, as the ball's image does, so both get the same size.
        on.Picture(size < Large ? "balls/light" : "balls/light-large").Sized(size, size).At(0, 0);
        return body;
    }
}
