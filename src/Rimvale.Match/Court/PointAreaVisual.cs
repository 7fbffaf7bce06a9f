namespace Rimvale.Match;

/// <summary>The three zones on the floor. Each is as wide as the range in which its balls appear.</summary>
public sealed class PointAreaVisual : Component
{
    // The zones' upper and lower edge on the design sheet.
    const float Top = 898;
    const float Bottom = 1046;

    /// <summary>
    /// The perspective of the floor: for each point that a position is lower on the design sheet, its distance from the middle grows by
    /// this fraction.
    /// </summary>
    const float Nearing = 0.0017f;

    const int Far = 3;

    static readonly Color[] Faces = [Color.FromHex("#7C90D8"), Color.FromHex("#8273C6"), Color.FromHex("#C77C96")];
    static readonly Color Chalk = Color.FromHex("#FFF8EC").WithAlpha(0.7f);
    static readonly Color Gold = Color.FromHex("#FFC93C");

    SceneObject[] _markers = [];
    Sprite _farNumber = null!;

    /// <summary>Replaces the far zone's number while baskets from there count only as much as those from the middle zone.</summary>
    Sprite _lowNumber = null!;
    bool _isLow;

    public SceneObject Numbers { get; private set; } = null!;

    public void Setup(SpawnAreas areas, bool useTugOfWar)
    {
        var edges = new List<float>();
        for (var zone = 1; zone <= 3; zone++)
        {
            var (from, to) = areas.RangeOf(zone);
            Object.Add("Face").Add(Mesh.Quad(On(from, Bottom), On(from, Top), On(to, Top), On(to, Bottom), Faces[zone - 1]));
            if (!edges.Exists(edge => MathF.Abs(edge - from) < 0.01f)) edges.Add(from);
            edges.Add(to);
        }
        Numbers = Object.Add("Numbers");
        // In a tug of war, each point is displayed as fifty.
        var ending = useTugOfWar ? "-tug" : "";
        for (var zone = 1; zone <= Far; zone++) _farNumber = AddNumber(zone, areas.RangeOf(zone), $"match/zone-{zone}-number{ending}");
        _lowNumber = AddNumber(Far, areas.RangeOf(Far), $"match/zone-3-pays-2{ending}");
        _lowNumber.Alpha = 0;
        foreach (var edge in edges) Object.Add("Line").Add(MakeLine(6, Chalk, On(edge, Top + 3), On(edge, Bottom - 3)));
        _markers = [MakeMarker(areas.RangeOf(1)), MakeMarker(areas.RangeOf(2)), MakeMarker(areas.RangeOf(3))];
    }

    /// <summary>Shows how much a basket from the far zone counts for a player, which cards can change. Called in each frame.</summary>
    public void Follow(PlayerState player)
    {
        const float Seconds = 0.35f;
        var isLow = player.FindBasketZone(Far) < Far;
        if (isLow == _isLow) return;
        _isLow = isLow;
        _farNumber.TweenAlpha(isLow ? 0 : 1, Seconds);
        _lowNumber.TweenAlpha(isLow ? 1 : 0, Seconds);
    }

    /// <summary>Marks the zone that the next ball is thrown from.</summary>
    public void Mark(int zone)
    {
        for (var i = 0; i < _markers.Length; i++) _markers[i].IsOn = i == zone - 1;
    }

    public void MarkAll(bool isOn)
    {
        foreach (var marker in _markers) marker.IsOn = isOn;
    }

    /// <summary>
    /// Returns the world position of a point on the floor, in perspective. Its x is measured at the height of the balls' shadows, and its y
    /// on the design sheet.
    /// </summary>
    static Vector2 On(float x, float y) => new(x * (1 + Nearing * (y - CourtPack.GroundOnSheet)), DesignSheet.At(0, y).Y);

    static Line MakeLine(float width, Color color, params Vector2[] points) =>
        new() { Points = [.. points], Width = width * DesignSheet.UnitsPerPoint, Color = color, HasRoundEnds = false };

    Sprite AddNumber(int zone, (float From, float To) range, string picture)
    {
        // The pictures are drawn for zones of equal width, so move the number to the middle of the real zone.
        var drawnAt = (zone - 2) * 2 * CourtPack.InnerLine;
        var number = DesignSheet.Add(Numbers, picture, 0, 0);
        number.Object.Position += new Vector2(On((range.From + range.To) / 2 - drawnAt, (Top + Bottom) / 2).X, 0);
        return number;
    }

    SceneObject MakeMarker((float From, float To) range)
    {
        var marker = Object.Add("Marker");
        var line = MakeLine(8, Gold, On(range.From, Bottom), On(range.From, Top), On(range.To, Top), On(range.To, Bottom));
        line.IsClosed = true;
        marker.Add(line);
        marker.IsOn = false;
        return marker;
    }
}
