namespace Rimvale.Game;

/// <summary>
/// The image of a ball. Its highlights, shade and outline are a second image on top, which stays in place while the ball turns.
/// </summary>
static class BallPicture
{
    /// <summary>Balls of at least this size have a thinner outline, because it looks better on large balls. In points.</summary>
    const float Large = 100;

    /// <summary>Adds the image of a ball. Returns the part that can be turned.</summary>
    public static Sprite Build(IUIParent on, string ballId, float size)
    {
        var body = on.Picture(on.Object.Host.Art[BallLook.Of(ballId).Picture]).Sized(size, size).At(0, 0);
        // Neither image has a margin, so both get the same size.
        on.Picture(size < Large ? "balls/light" : "balls/light-large").Sized(size, size).At(0, 0);
        return body;
    }
}
