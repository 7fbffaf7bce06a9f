using System.Numerics;

namespace Rimvale.Shared;

/// <summary>
/// The sheet that match and sceneries are designed on: 1920 × 1080 points, counted from the upper left corner. They cover as much of the
/// world as a player sees of it.
/// </summary>
public static class DesignSheet
{
    public const float UnitsPerPoint = GameHost.ScreenWidth / 1920;

    /// <summary>The place in the world where a point of the sheet lies.</summary>
    public static Vector2 At(float x, float y) => OnScreen(x, y) * UnitsPerPoint;

    /// <summary>The place on a screen of the interface, seen from its middle, where a point of the sheet lies.</summary>
    public static Vector2 OnScreen(float x, float y) => new(x - View.Size.X / 2, View.Size.Y / 2 - y);

    /// <summary>Puts a part of a screen at a point of the sheet.</summary>
    public static T OnSheet<T>(this T it, float x, float y) where T : Component
    {
        it.Object.Position = OnScreen(x, y);
        return it;
    }

    /// <summary>Puts a picture on the sheet.</summary>
    public static Sprite Add(SceneObject parent, string picture, float x, float y)
    {
        var it = parent.Add(picture[(picture.LastIndexOf('/') + 1)..]);
        it.WorldPosition = At(x, y);
        return it.Add(new Sprite { Picture = parent.Host.Art[picture] });
    }
}
