namespace Rimvale.Match;

/// <summary>
/// The properties of the screen that the match needs. Every window shows the same view of 1920 × 1080 points, and drags are measured in
/// these points. So a drag over the same part of the picture results in the same throw on every screen.
/// </summary>
public static class RGDevice
{
    /// <summary>The dots per inch that are assumed if the screen doesn't report them.</summary>
    const float UsualDotsPerInch = 240;

    /// <summary>The dots per inch of the screen that all aim settings were made on.</summary>
    const float ReferenceDotsPerInch = 458;

    static readonly float DragNormalizer = NormalizeDrag(dotsPerInch: 0, View.Size.Y);

    /// <summary>Returns the factor by which drags are multiplied before the aim settings are applied.</summary>
    public static float GetDragNormalizerMult() => DragNormalizer;

    /// <summary>
    /// Returns the factor that makes drags of the same length in inches equal on all screens, except that taller screens need longer drags.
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
