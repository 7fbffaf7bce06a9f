namespace Rimvale.Match;

/// <summary>
/// What the match must know of the screen. Every window shows the same view of 1920 × 1080 points, and drags are measured in them: so a
/// drag over the same part of the picture is the same throw in every window, on every screen.
/// </summary>
public static class RGDevice
{
    /// <summary>Taken for a screen that doesn't tell how large it is.</summary>
    const float UsualDotsPerInch = 240;

    /// <summary>The dots per inch of the screen that all aim settings were made on.</summary>
    const float ReferenceDotsPerInch = 458;

    static readonly float DragNormalizer = NormalizeDrag(dotsPerInch: 0, View.Size.Y);

    /// <summary>What a drag is multiplied with before the aim settings count.</summary>
    public static float GetDragNormalizerMult() => DragNormalizer;

    /// <summary>
    /// Makes drags of the same length in inches alike on all screens, but for tall ones, which want longer ones.
    /// </summary>
    public static float NormalizeDrag(float dotsPerInch, float screenHeight)
    {
        if (dotsPerInch < 20) dotsPerInch = UsualDotsPerInch;
        var inches = screenHeight / dotsPerInch;
        var tallness = inches < 2.456f ? 0.75f + 0.25f * (inches - 2) / 0.456f : 1 + 0.9f * (inches - 2.456f) / 7.044f;
        return ReferenceDotsPerInch / dotsPerInch / Math.Clamp(tallness, 0.75f, 2);
    }

    public static Vector2 GetVisibleWorldSizeForOrthoCamera(Camera camera) => camera.Reach;

    public static float GetCameraYShift(Camera camera) => camera.Object.WorldPosition.Y;
}
