namespace Rimvale.Match;

/// <summary>The three zones on the floor, each from where to where its balls appear.</summary>
public sealed class PointAreaVisual : Component
{
    // The zones' upper and lower edge on the design sheet.
    const float Top = 898;
    const float Bottom = 1046;

    /// <summary>The floor is seen from above: what lies nearer lies further from the middle. This is how much so for each point of the sheet.</summary>
    const float Nearing = 0.0017f;

    static readonly Color[] Faces = [Color.FromHex("#7C90D8"), Color.FromHex("#8273C6"), Color.FromHex("#C77C96")];
    static readonly Color Chalk = Color.FromHex("#FFF8EC").WithAlpha(0.7f);
    static readonly Color Gold = Color.FromHex("#FFC93C");

    SceneObject[] _markers = [];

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
        for (var zone = 1; zone <= 3; zone++) AddNumber(zone, areas.RangeOf(zone), useTugOfWar);
        foreach (var edge in edges) Object.Add("Line").Add(MakeLine(6, Chalk, On(edge, Top + 3), On(edge, Bottom - 3)));
        _markers = [MakeMarker(areas.RangeOf(1)), MakeMarker(areas.RangeOf(2)), MakeMarker(areas.RangeOf(3))];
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

    /// <summary>The place on the floor in front of or behind where a ball's shadow falls.</summary>
    static Vector2 On(float x, float y) => new(x * (1 + Nearing * (y - CourtPack.GroundOnSheet)), DesignSheet.At(0, y).Y);

    static Line MakeLine(float width, Color color, params Vector2[] points) =>
        new() { Points = [.. points], Width = width * DesignSheet.UnitsPerPoint, Color = color, HasRoundEnds = false };

    void AddNumber(int zone, (float From, float To) range, bool useTugOfWar)
    {
        // On the tug-of-war bar a point counts fifty.
        var picture = $"match/zone-{zone}-number" + (useTugOfWar ? "-tug" : "");
        // The pictures are drawn for zones of equal width.
        var drawnAt = (zone - 2) * 2 * CourtPack.InnerLine;
        var number = DesignSheet.Add(Numbers, picture, 0, 0).Object;
        number.Position += new Vector2(On((range.From + range.To) / 2 - drawnAt, (Top + Bottom) / 2).X, 0);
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
