namespace Rimvale.Match;

/// <summary>
/// A rectangle in which balls appear. It consists of vertical slices, so that areas that cards keep free can be cut out of it.
/// </summary>
public sealed class SpawnBox(Vector2 min, Vector2 max, float weight)
{
    const int NumSlices = 10;

    readonly Room _own = new();
    readonly Room _opponents = new();

    public SpawnBox(SpawnBoxModel model) : this(new(model.x_min, model.y_min), new(model.x_max, model.y_max), model.weight) =>
        (x_floatInt, y_floatInt) = (model.x_floatInt, model.y_floatInt);

    public Vector2 min { get; private set; } = min;
    public Vector2 max { get; private set; } = max;

    /// <summary>How likely this box is picked, compared with the others.</summary>
    public float weight { get; } = weight;

    // The distance between possible spots, as a fraction of the box. With 0 or less, spots can be anywhere.
    public float x_floatInt { get; } = -1;
    public float y_floatInt { get; } = -1;

    /// <summary>The zone that the box lies in: 1, 2 or 3.</summary>
    public int baseScore { get; private set; }

    float SliceWidth => (max.X - min.X) / NumSlices;

    public float GetCenterX() => (min.X + max.X) * 0.5f;

    /// <summary>Sets the zone in which the middle of the box lies, and cuts the box to this zone.</summary>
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

    public Vector2 GetRandomPoint(Random random, bool isOwn)
    {
        var room = RoomOf(isOwn);
        if (!room.IsAffected || !HasFreeSpots(isOwn))
            return new(Draw(random, min.X, max.X, x_floatInt), Draw(random, min.Y, max.Y, y_floatInt));
        // The more free space a slice has, the more balls appear in it.
        var left = random.NextSingle() * room.FreeHeight;
        var slice = -1;
        for (var i = 0; i < NumSlices && left >= 0; i++)
        {
            if (HeightOf(room, i) <= 0) continue;
            (slice, left) = (i, left - HeightOf(room, i));
        }
        return new(min.X + SliceWidth * (slice + random.NextSingle()),
            float.Lerp(LowestIn(room, slice), HighestIn(room, slice), random.NextSingle()));
    }

    public bool IsPointAvailable(bool isOwn, float x, float y)
    {
        if (x < min.X || x > max.X || y < min.Y || y > max.Y) return false;
        var room = RoomOf(isOwn);
        if (!room.IsAffected) return true;
        // The right edge belongs to the last slice.
        var slice = Math.Clamp((int)((x - min.X) / SliceWidth), 0, NumSlices - 1);
        return room.Below[slice] < y && y < room.Above[slice];
    }

    /// <summary>Returns whether the box has a spot where cards let a side's ball appear.</summary>
    public bool HasFreeSpots(bool isOwn) => RoomOf(isOwn) is var room && (!room.IsAffected || room.FreeHeight > 0);

    /// <summary>Updates the areas that cards keep free on a side.</summary>
    public void UpdateExclusionZones(IReadOnlyList<ExclusionZone> zones, bool isOwn)
    {
        var room = RoomOf(isOwn);
        room.IsAffected = false;
        Array.Fill(room.Below, float.MinValue);
        Array.Fill(room.Above, float.MaxValue);
        foreach (var zone in zones)
            for (var slice = 0; slice < NumSlices; slice++)
                Exclude(room, slice, zone);
        room.FreeHeight = 0;
        for (var slice = 0; slice < NumSlices; slice++) room.FreeHeight += MathF.Max(0, HeightOf(room, slice));
    }

    static float Draw(Random random, float low, float high, float step)
    {
        if (step <= 0) return float.Lerp(low, high, random.NextSingle());
        var steps = (int)MathF.Floor(1 / step + 0.5f);
        var place = random.Next(steps + 1);
        return place < steps ? low + step * place * (high - low) : high;
    }

    Room RoomOf(bool isOwn) => isOwn ? _own : _opponents;

    float LowestIn(Room room, int slice) => MathF.Max(min.Y, room.Below[slice]);

    float HighestIn(Room room, int slice) => MathF.Min(max.Y, room.Above[slice]);

    float HeightOf(Room room, int slice) => HighestIn(room, slice) - LowestIn(room, slice);

    void Exclude(Room room, int slice, ExclusionZone zone)
    {
        var (left, right) = (min.X + SliceWidth * slice, min.X + SliceWidth * (slice + 1));
        if (right < zone.bottomLeft.X || left > zone.topRight.X) return;
        var (low, high) = (zone.bottomLeft.Y, zone.topRight.Y);
        if (low < min.Y && min.Y < high) room.Below[slice] = MathF.Max(room.Below[slice], high);
        else if (low < max.Y && max.Y < high) room.Above[slice] = MathF.Min(room.Above[slice], low);
        else if (high < min.Y || low > max.Y) return;
        // If the area is in the middle of the box's height, use only the larger of the parts above and below it.
        else if (low - min.Y > max.Y - high) room.Above[slice] = MathF.Min(room.Above[slice], low);
        else room.Below[slice] = MathF.Max(room.Below[slice], high);
        room.IsAffected = true;
    }

    /// <summary>
    /// The space in the box that cards leave to the balls of a side. In each slice, it is between the heights Below and Above.
    /// </summary>
    sealed class Room
    {
        public bool IsAffected { get; set; }
        public float[] Below { get; } = new float[NumSlices];
        public float[] Above { get; } = new float[NumSlices];

        /// <summary>The free heights of all slices, added up.</summary>
        public float FreeHeight { get; set; }
    }
}
