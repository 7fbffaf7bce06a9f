namespace Rimvale.Match;

/// <summary>A rectangle in which balls appear. What cards keep free is cut out of it, slice by slice.</summary>
public sealed class SpawnBox(Vector2 min, Vector2 max, float weight)
{
    const int NumSlices = 10;

    readonly float[] _excludedBelow = new float[NumSlices];
    readonly float[] _excludedAbove = new float[NumSlices];
    readonly List<int> _availableSlices = new(NumSlices);
    bool _affectedByExclusionZones;

    public SpawnBox(SpawnBoxModel model) : this(new(model.x_min, model.y_min), new(model.x_max, model.y_max), model.weight) =>
        (x_floatInt, y_floatInt) = (model.x_floatInt, model.y_floatInt);

    public Vector2 min { get; private set; } = min;
    public Vector2 max { get; private set; } = max;

    /// <summary>The chance against the other boxes.</summary>
    public float weight { get; } = weight;

    // The steps that spots fall on, as parts of the box; 0 and less for none.
    public float x_floatInt { get; } = -1;
    public float y_floatInt { get; } = -1;

    /// <summary>The zone that the box lies in: 1, 2 or 3.</summary>
    public int baseScore { get; private set; }

    float SliceWidth => (max.X - min.X) / NumSlices;

    public float GetCenterX() => (min.X + max.X) * 0.5f;

    /// <summary>Finds the zone of the box's middle, and cuts the box to it.</summary>
    public void UpdateBaseScoreForDelimiters(SpawnAreas areas)
    {
        var center = GetCenterX();
        if (center < areas.x1_min || center > areas.x3_max)
        {
            Log.Error($"Invalid centerX for spawn box: {center}, {areas.x1_min}, {areas.x3_max}");
            baseScore = 2;
            return;
        }
        baseScore = center < (areas.x1_max + areas.x2_min) / 2 ? 1 : center < (areas.x2_max + areas.x3_min) / 2 ? 2 : 3;
        var (from, to) = areas.RangeOf(baseScore);
        min = min with { X = Math.Clamp(min.X, from, to) };
        max = max with { X = Math.Clamp(max.X, from, to) };
    }

    public Vector2 GetRandomPoint(Random random, MatchSide side)
    {
        if (!IsAffected(side) || _availableSlices.Count == 0)
            return new(Draw(random, min.X, max.X, x_floatInt), Draw(random, min.Y, max.Y, y_floatInt));
        var slice = _availableSlices[random.Next(_availableSlices.Count)];
        var (low, high) = (MathF.Max(min.Y, _excludedBelow[slice]), MathF.Min(max.Y, _excludedAbove[slice]));
        return new(min.X + SliceWidth * (slice + random.NextSingle()), float.Lerp(low, high, random.NextSingle()));
    }

    public bool IsPointAvailable(MatchSide side, float x, float y)
    {
        if (x < min.X || x > max.X || y < min.Y || y > max.Y) return false;
        if (!IsAffected(side)) return true;
        var slice = (int)((x - min.X) / SliceWidth);
        return _availableSlices.Contains(slice) && _excludedBelow[slice] < y && y < _excludedAbove[slice];
    }

    /// <summary>Whether cards leave the player a spot in it.</summary>
    public bool HasFreeSpots => !_affectedByExclusionZones || _availableSlices.Count > 0;

    public bool DoesHaveValidSpawnPoints(MatchSide side) => !side.IsOwn || HasFreeSpots;

    /// <summary>Takes over what the cards in play keep free on the local side.</summary>
    public void UpdateExclusionZones(IReadOnlyList<ExclusionZone> zones)
    {
        _affectedByExclusionZones = false;
        _availableSlices.Clear();
        Array.Fill(_excludedBelow, float.MinValue);
        Array.Fill(_excludedAbove, float.MaxValue);
        foreach (var zone in zones)
            for (var slice = 0; slice < NumSlices; slice++)
                Exclude(slice, zone);

        if (!_affectedByExclusionZones) return;
        for (var slice = 0; slice < NumSlices; slice++)
            if (_excludedBelow[slice] < _excludedAbove[slice] && _excludedBelow[slice] < max.Y && _excludedAbove[slice] > min.Y)
                _availableSlices.Add(slice);
    }

    static float Draw(Random random, float low, float high, float step)
    {
        if (step <= 0) return float.Lerp(low, high, random.NextSingle());
        var steps = (int)MathF.Floor(1 / step + 0.5f);
        var place = random.Next(steps + 1);
        return place < steps ? low + step * place * (high - low) : high;
    }

    /// <summary>Cards keep only the local side's balls away.</summary>
    bool IsAffected(MatchSide side) => side.IsOwn && _affectedByExclusionZones;

    void Exclude(int slice, ExclusionZone zone)
    {
        var (left, right) = (min.X + SliceWidth * slice, min.X + SliceWidth * (slice + 1));
        if (right < zone.bottomLeft.X || left > zone.topRight.X) return;
        var (low, high) = (zone.bottomLeft.Y, zone.topRight.Y);
        if (low < min.Y && min.Y < high) _excludedBelow[slice] = MathF.Max(_excludedBelow[slice], high);
        else if (low < max.Y && max.Y < high) _excludedAbove[slice] = MathF.Min(_excludedAbove[slice], low);
        // One that floats in the middle makes the box a sliced one, but leaves its slices whole.
        else if (!(min.Y < low && high < max.Y)) return;
        _affectedByExclusionZones = true;
    }
}
