using System.Numerics;

namespace Rimvale.Engine;

/// <summary>Shows a picture: in the <see cref="Area"/> of its object, or around it in its own size.</summary>
public sealed class Sprite : Visual
{
    public Picture? Picture { get; set; }

    protected internal override void Paint(Painter painter)
    {
        if (Picture is null) return;
        var place = Object.WorldMatrix;
        var scale = new Vector2(place.M21, place.M22).Length();
        var region = Picture.RegionFor(painter.PixelsPerUnit * painter.UnitsPerPoint * scale);
        var min = -Picture.Pivot * painter.UnitsPerPoint;
        painter.Quad(region, min, min + Picture.Size * painter.UnitsPerPoint, place, Color);
    }
}
