using System.Numerics;

namespace Rimvale.Shared;

/// <summary>
/// The coordinates in which matches and sceneries are designed: 1920 × 1080 points, counted right and down from the upper left corner. They
/// cover the part of the world that the player normally sees.
/// </summary>
public static class DesignSheet
{
    public const float UnitsPerPoint = GameHost.ScreenWidth / 1920;

    /// <summary>Converts a point of the design sheet to world coordinates.</summary>
    public static Vector2 At(float x, float y) => OnScreen(x, y) * UnitsPerPoint;

    /// <summary>Converts a point of the design sheet to interface coordinates, which are points from the middle of the screen.</summary>
    public static Vector2 OnScreen(float x, float y) => new(x - View.Size.X / 2, View.Size.Y / 2 - y);

    /// <summary>Moves a part of the interface to a point of the design sheet. Its parent must be in the middle of the screen.</summary>
    public static T OnSheet<T>(this T it, float x, float y) where T : Component
    {
        it.Object.Position = OnScreen(x, y);
        return it;
    }

    /// <summary>Adds a picture to the world, at a point of the design sheet.</summary>
    public static Sprite Add(SceneObject parent, string picture, float x, float y)
    {
        var it = parent.Add(picture[(picture.LastIndexOf('/') + 1)..]);
        it.WorldPosition = At(x, y);
        return it.Add(new Sprite { Picture = parent.Host.Art[picture] });
    }
}
