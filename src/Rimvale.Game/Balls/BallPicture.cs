namespace Rimvale.Game;

/// <summary>A ball under the light that stays above it while it turns.</summary>
static class BallPicture
{
    /// <summary>From this size on the thinner outline looks better.</summary>
    const float Large = 100;

    /// <summary>Draws a ball, and answers its body.</summary>
    public static Sprite Build(IUIParent on, string ballId, float size)
    {
        var body = on.Picture(on.Object.Host.Art[BallLook.Of(ballId).Picture]).Sized(size, size).At(0, 0);
        // The large light is drawn around a ball of 200 points in a picture of the same.
        on.Picture(size < Large ? "balls/light" : "balls/light-large").Sized(size, size).At(0, 0);
        return body;
    }
}
