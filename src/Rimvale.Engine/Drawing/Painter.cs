using System.Numerics;

namespace Rimvale.Engine;

/// <summary>Takes the shapes of one picture in their order and hands them to the graphics card in as few draw calls as it can.</summary>
public sealed class Painter
{
    /// <summary>How many real pixels a unit of the world covers in this picture.</summary>
    public float PixelsPerUnit { get; internal set; } = 1;

    /// <summary>Draws a part of a texture page into a rectangle that stands at a place in the world.</summary>
    public void Quad(Region region, Vector2 min, Vector2 max, in Matrix3x2 place, Color color) => throw new NotImplementedException();
}
