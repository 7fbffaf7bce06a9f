namespace Rimvale.Match;

/// <summary>
/// The defaults for a court that doesn't configure its own zones or boxes: the X of the zones' borders, and the minimum and maximum height
/// of balls.
/// </summary>
public readonly record struct SpawnConfig(float x1, float x2, float x3, float x4, float y1, float y2);

/// <summary>A rectangle of the court that a card keeps free of new balls.</summary>
public readonly record struct ExclusionZone(Vector2 bottomLeft, Vector2 topRight);

/// <summary>
/// The areas where balls appear: the court's three zones, and the boxes in them. Both sides share them. All positions are those of the
/// local side, and mirrored for the opponent.
/// </summary>
public sealed class SpawnAreas
{
    const float SafetyWeight = 10;
    const int ZoneCount = 3;

    readonly Random _random;
    readonly List<SpawnBox>[] _boxesOfZones = [[], [], []];
    readonly List<ExclusionZone> _ownZones = [];
    readonly List<ExclusionZone> _opponentsZones = [];

    /// <param name="random">The random number generator.</param>
    /// <param name="court">The configured court. If it has zones of its own, they are used.</param>
    /// <param name="leftLimit">The X nearest to the hoop at which balls may appear.</param>
    /// <param name="rightLimit">The X farthest from the hoop at which balls may appear.</param>
    /// <param name="fallback">The zones for a court that has none of its own, and the heights for zones without configured boxes.</param>
    public SpawnAreas(Random random, CourtModel? court, float leftLimit, float rightLimit, SpawnConfig fallback)
    {
        _random = random;
        usesSpecificPointRanges = court is { useSpecificPointRanges: true };
        if (usesSpecificPointRanges)
        {
            (x1_min, x1_max) = (court!.x1_min, court.x1_max);
            (x2_min, x2_max) = (court.x2_min, court.x2_max);
            (x3_min, x3_max) = (court.x3_min, court.x3_max);
        }
        else
        {
            (x1_min, x1_max) = (fallback.x1, fallback.x2);
            (x2_min, x2_max) = (fallback.x2, fallback.x3);
            (x3_min, x3_max) = (fallback.x3, fallback.x4);
        }
        x1_min = MathF.Max(x1_min, leftLimit);
        x3_max = MathF.Min(x3_max, rightLimit);
        (minY, maxY) = (fallback.y1, fallback.y2);
    }

    public float x1_min { get; }
    public float x1_max { get; }
    public float x2_min { get; }
    public float x2_max { get; }
    public float x3_min { get; }
    public float x3_max { get; }
    public float minY { get; }
    public float maxY { get; }

    /// <summary>Whether the court configures its own zones.</summary>
    public bool usesSpecificPointRanges { get; }

    public List<SpawnBox> allSpawnBoxes { get; } = [];
    public List<SpawnBox> onePointSpawnBoxes => _boxesOfZones[0];
    public List<SpawnBox> twoPointSpawnBoxes => _boxesOfZones[1];
    public List<SpawnBox> threePointSpawnBoxes => _boxesOfZones[2];

    /// <summary>Replaces all boxes.</summary>
    /// <param name="models">The configured boxes, if any.</param>
    /// <param name="addSafetyBoxes">Whether each zone without a box gets one that fills it.</param>
    public void LoadSpawnBoxModels(IReadOnlyList<SpawnBoxModel>? models, bool addSafetyBoxes)
    {
        allSpawnBoxes.Clear();
        foreach (var boxes in _boxesOfZones) boxes.Clear();

        foreach (var model in models ?? []) Add(new SpawnBox(model));
        for (var zone = 1; addSafetyBoxes && zone <= ZoneCount; zone++)
        {
            if (BoxesOf(zone).Count > 0) continue;
            var (from, to) = RangeOf(zone);
            Add(new SpawnBox(new(from, minY), new(to, maxY), SafetyWeight));
        }

        void Add(SpawnBox box)
        {
            box.UpdateBaseScoreForDelimiters(this);
            // Cards in play keep their areas free in the new boxes, too.
            box.UpdateExclusionZones(_ownZones, isOwn: true);
            box.UpdateExclusionZones(_opponentsZones, isOwn: false);
            allSpawnBoxes.Add(box);
            BoxesOf(box.baseScore).Add(box);
        }
    }

    public (float From, float To) RangeOf(int zone) => zone switch
    {
        1 => (x1_min, x1_max),
        2 => (x2_min, x2_max),
        _ => (x3_min, x3_max),
    };

    /// <summary>Picks a random spot, and returns it with the zone in which it lies.</summary>
    /// <param name="zone">The wanted zone. If it is 0 or has no free spot, the spot is in any zone.</param>
    /// <param name="side">The side whose ball will wait there.</param>
    public (Vector2 Spot, int Zone) GetRandomPoint(int zone, MatchSide side) =>
        Draw(zone is >= 1 and <= ZoneCount && GetIsZoneAvailable(zone, side) ? BoxesOf(zone) : allSpawnBoxes, side);

    /// <summary>Returns whether a zone has a free spot.</summary>
    public bool GetIsZoneAvailable(int zone, MatchSide side) =>
        zone is < 1 or > ZoneCount || BoxesOf(zone).Exists(box => box.HasFreeSpots(side.IsOwn));

    public bool GetIsPointAvailable(float x, float y, int zone, MatchSide side)
    {
        foreach (var box in BoxesOf(zone is 2 or 3 ? zone : 1))
            if (box.IsPointAvailable(side.IsOwn, x, y))
                return true;
        return false;
    }

    /// <summary>
    /// Updates the areas that cards keep free on a side. The areas use the local side's coordinates, even for the opponent.
    /// </summary>
    public void UpdateExclusionZones(IEnumerable<ExclusionZone> zones, MatchSide side)
    {
        var kept = side.IsOwn ? _ownZones : _opponentsZones;
        kept.Clear();
        kept.AddRange(zones);
        foreach (var box in allSpawnBoxes) box.UpdateExclusionZones(kept, side.IsOwn);
    }

    List<SpawnBox> BoxesOf(int zone) => _boxesOfZones[zone - 1];

    /// <summary>
    /// Picks a random box by weight, and a random spot in it. Boxes without free spots are only picked if no box has any.
    /// </summary>
    (Vector2 Spot, int Zone) Draw(List<SpawnBox> boxes, MatchSide side)
    {
        if (boxes.Count == 0) throw new InvalidOperationException("The court has no boxes in which balls can appear.");
        var hasFree = boxes.Exists(box => box.HasFreeSpots(side.IsOwn));
        var total = 0f;
        foreach (var box in boxes) total += WeightOf(box);
        var left = _random.NextSingle() * total;
        SpawnBox? chosen = null;
        foreach (var box in boxes)
        {
            if (WeightOf(box) <= 0) continue;
            chosen = box;
            left -= box.weight;
            if (left < 0) break;
        }
        chosen ??= boxes[^1];
        return (chosen.GetRandomPoint(_random, side.IsOwn), chosen.baseScore);

        float WeightOf(SpawnBox box) => !hasFree || box.HasFreeSpots(side.IsOwn) ? box.weight : 0;
    }
}
