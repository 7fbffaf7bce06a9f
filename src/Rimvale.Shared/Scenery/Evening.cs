using System.Numerics;

namespace Rimvale.Shared;

/// <summary>The light in which the valley lies behind the menu.</summary>
public static class Evening
{
    // So far beyond the view's edges it is dim.
    const float DimEnd = 160;
    static readonly Color Haze = Color.FromHex("#3B2878").WithAlpha(0.1f);
    static readonly Color Dimness = Color.FromHex("#1B1850");

    /// <summary>Dims the valley above and below, where signs and buttons stand before it.</summary>
    /// <param name="valley">What all of it lies on.</param>
    /// <param name="unit">How long a point is there.</param>
    /// <param name="lowered">How much lower its ground lies than at home, in points.</param>
    public static void Dim(SceneObject valley, float unit = 1, float lowered = 0)
    {
        var (upper, lower, clear) = (Dimness.WithAlpha(0.75f), Dimness.WithAlpha(0.55f), Dimness.WithAlpha(0.01f));
        var end = View.Size.Y + DimEnd + lowered;
        Add(-DimEnd, end, Haze, Haze);
        Add(-DimEnd, 0, upper, upper);
        Add(0, 220, upper, clear);
        Add(720, View.Size.Y, clear, lower);
        Add(View.Size.Y, end, lower, lower);

        void Add(float from, float to, Color color, Color lowerColor)
        {
            var strip = valley.Add("Dimness");
            strip.Position = DesignSheet.OnScreen(View.Size.X / 2, (from + to) / 2) * unit;
            strip.Add(new Box { Size = new Vector2(View.Cover.X, to - from) * unit, Color = color, LowerColor = lowerColor });
        }
    }
}
