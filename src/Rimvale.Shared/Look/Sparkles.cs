/*
 * Puts a sparkle picture at each given place and leaves a scale tween running on it.
 */
namespace Rimvale.Shared;

/// <summary>Twinkling sparkles around something valuable.</summary>
public static class Sparkles
{
    public static void Build(IUIParent on, params ReadOnlySpan<(float X, float Y, float Scale)> places)
    {
        foreach (var (x, y, scale) in places)
        {
            var sparkle = on.Picture("icons/sparkle").At(x, y).Object;
            sparkle.Scale = new(scale);
            // Larger sparkles take longer, so different sizes drift out of step: 0.9 seconds at
            // scale 1, 0.8 at 0.5.
            sparkle.TweenScale(scale * 0.35f, 0.7f + 0.2f * scale).Ease(Easing.InOutQuad).BackAndForth().InRealTime();
        }
    }
}
