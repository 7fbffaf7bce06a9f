namespace Rimvale.Engine;

/// <summary>
/// The easing functions. They convert the elapsed share of the time to the completed share of the motion, both from 0 to 1. Back and
/// elastic ones leave this range on the way.
/// </summary>
public static class Easing
{
    const float Overshoot = 1.70158f;

    public static float Linear(float t) => t;

    public static float InQuad(float t) => t * t;

    public static float OutQuad(float t) => Out(InQuad, t);

    public static float InOutQuad(float t) => InOut(InQuad, t);

    public static float InCubic(float t) => t * t * t;

    public static float OutCubic(float t) => Out(InCubic, t);

    public static float InOutCubic(float t) => InOut(InCubic, t);

    public static float InCircular(float t) => 1 - MathF.Sqrt(Math.Max(0, 1 - t * t));

    public static float OutCircular(float t) => Out(InCircular, t);

    public static float InOutCircular(float t) => InOut(InCircular, t);

    public static float InBack(float t) => t * t * ((Overshoot + 1) * t - Overshoot);

    public static float OutBack(float t) => Out(InBack, t);

    public static float InOutBack(float t) => InOut(InBack, t);

    public static float InBounce(float t) => Out(OutBounce, t);

    /// <summary>Falls onto the end and bounces off it three times, each time lower.</summary>
    public static float OutBounce(float t)
    {
        const float Width = 2.75f;
        const float Steepness = Width * Width;
        var (middle, floor) = t switch
        {
            < 1 / Width => (0, 0),
            < 2 / Width => (1.5f / Width, 0.75f),
            < 2.5f / Width => (2.25f / Width, 0.9375f),
            _ => (2.625f / Width, 0.984375f),
        };
        return Steepness * (t - middle) * (t - middle) + floor;
    }

    public static float InOutBounce(float t) => InOut(InBounce, t);

    public static float InElastic(float t) => Out(OutElastic, t);

    /// <summary>Overshoots the end and swings around it until it rests there.</summary>
    public static float OutElastic(float t)
    {
        const float Period = 0.3f;
        return t is <= 0 or >= 1 ? Math.Clamp(t, 0, 1) : MathF.Pow(2, -10 * t) * MathF.Sin((t - Period / 4) * MathF.Tau / Period) + 1;
    }

    public static float InOutElastic(float t) => InOut(InElastic, t);

    static float Out(Func<float, float> easeIn, float t) => 1 - easeIn(1 - t);

    static float InOut(Func<float, float> easeIn, float t) =>
        t < 0.5f ? easeIn(2 * t) / 2 : 1 - easeIn(2 - 2 * t) / 2;
}
