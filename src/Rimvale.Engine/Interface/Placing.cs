namespace Rimvale.Engine;

/// <summary>Methods that place a component in its parent: <c>panel.MainButton("open", open).AtBottom(32)</c>.</summary>
public static class Placing
{
    static readonly Vector2 Middle = new(0.5f);

    /// <summary>Places the component's middle at a distance from the middle of its parent, to the right and up.</summary>
    public static T At<T>(this T it, float x, float y) where T : Component => it.Hang(Middle, new(x, y), Vector2.Zero);

    public static T AtTop<T>(this T it, float distance = 0, float x = 0) where T : Component =>
        it.Hang(new(0.5f, 1), new(x, -distance), -Vector2.UnitY);

    public static T AtBottom<T>(this T it, float distance = 0, float x = 0) where T : Component =>
        it.Hang(new(0.5f, 0), new(x, distance), Vector2.UnitY);

    public static T AtLeft<T>(this T it, float distance = 0, float y = 0) where T : Component =>
        it.Hang(new(0, 0.5f), new(distance, y), Vector2.UnitX);

    public static T AtRight<T>(this T it, float distance = 0, float y = 0) where T : Component =>
        it.Hang(new(1, 0.5f), new(-distance, y), -Vector2.UnitX);

    public static T AtTopLeft<T>(this T it, float left = 0, float top = 0) where T : Component =>
        it.Hang(new(0, 1), new(left, -top), new(1, -1));

    public static T AtTopRight<T>(this T it, float right = 0, float top = 0) where T : Component =>
        it.Hang(Vector2.One, new(-right, -top), -Vector2.One);

    public static T AtBottomLeft<T>(this T it, float left = 0, float bottom = 0) where T : Component =>
        it.Hang(Vector2.Zero, new(left, bottom), Vector2.One);

    public static T AtBottomRight<T>(this T it, float right = 0, float bottom = 0) where T : Component =>
        it.Hang(new(1, 0), new(-right, bottom), new(-1, 1));

    /// <summary>Makes the component fill its parent up to these margins.</summary>
    public static T Filling<T>(this T it, float left = 0, float top = 0, float right = 0, float bottom = 0) where T : Component
    {
        it.Object.Get<Area>().Fill(left, top, right, bottom);
        return it;
    }

    public static T Sized<T>(this T it, float width, float height) where T : Component
    {
        it.Object.Get<Area>().SetSize(new(width, height));
        return it;
    }

    /// <summary>Attaches the component's middle, edge or corner to a point of its parent.</summary>
    /// <param name="it">The component.</param>
    /// <param name="anchor">The point of the parent, from (0, 0) at the lower left to (1, 1).</param>
    /// <param name="distance">The distance from the anchor in points.</param>
    /// <param name="inward">The direction from the anchor to the component's middle: (0, -1) attaches the upper edge, (1, -1) the upper
    /// left corner, (0, 0) the middle.</param>
    static T Hang<T>(this T it, Vector2 anchor, Vector2 distance, Vector2 inward) where T : Component
    {
        var area = it.Object.Get<Area>();
        // An area that stretched with its parent until now keeps its current size.
        var size = area.Size;
        area.SetAnchors(anchor, anchor);
        area.SetSize(size);
        area.Offset = distance + inward * area.Size / 2 - area.Center;
        return it;
    }
}
