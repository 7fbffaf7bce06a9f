using System.Numerics;

namespace Rimvale.Shared;

/// <summary>The evening light on the valley behind the menu.</summary>
public static class Evening
{
    // How far the darkness reaches above and below the view, in points.
    const float DimEnd = 160;

    static readonly Color Haze = Color.FromHex("#3B2878").WithAlpha(0.1f);
    static readonly Color Dimness = Color.FromHex("#1B1850");

    /// <summary>Darkens the top and the bottom of the valley, where signs and buttons are in front of it.</summary>
    /// <param name="valley">The object to which the darkness is added.</param>
    /// <param name="unit">The length of a point in that object's coordinates.</param>
    /// <param name="lowered">How much lower the ground is than on the home screen, in points.</param>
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
