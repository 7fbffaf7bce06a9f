namespace Rimvale.Match.Tests;

public class SpawnAreasTests
{
    const int Draws = 400;

    static readonly MatchSide Own = new();

    [Fact]
    public void Spawn_boxes_are_clipped_to_their_zone_and_zones_without_one_get_a_default()
    {
        var areas = Make(new SpawnBoxModel { x_min = -3, x_max = 0.5f, y_min = 0, y_max = 1, weight = 5, x_floatInt = 0.25f });
        var box = Assert.Single(areas.twoPointSpawnBoxes);
        Assert.Equal((-2f, 0.5f), (box.min.X, box.max.X));
        Assert.Equal((new Vector2(-5, -1), new Vector2(-2, 2)), (areas.onePointSpawnBoxes[0].min, areas.onePointSpawnBoxes[0].max));
        Assert.Single(areas.threePointSpawnBoxes);

        var places = Enumerable.Range(0, Draws).Select(_ => areas.GetRandomPoint(2, Own).Spot.X).Distinct().Order();
        Assert.Equal([-2, -1.375f, -0.75f, -0.125f, 0.5f], places);
    }

    [Fact]
    public void Cards_that_block_areas_or_zones_for_new_balls_affect_only_one_side()
    {
        var areas = Make(
            new SpawnBoxModel { x_min = 2, x_max = 3, y_min = 0, y_max = 1, weight = 10 },
            new SpawnBoxModel { x_min = 3, x_max = 5, y_min = 0, y_max = 1, weight = 10 });

        // The first box is covered. The second one is covered in its left half, up to half its height.
        areas.UpdateExclusionZones([new(new(1, -1), new(2.99f, 5)), new(new(3, -1), new(3.95f, 0.5f))], Own);
        Assert.True(areas.GetIsZoneAvailable(3, Own));
        Assert.False(areas.GetIsPointAvailable(2.5f, 0.5f, 3, Own));
        Assert.True(areas.GetIsPointAvailable(2.5f, 0.5f, 3, Own.Other));
        // Balls can appear exactly on the box's right edge, so it must be part of the box.
        Assert.True(areas.GetIsPointAvailable(5, 0.2f, 3, Own));
        for (var i = 0; i < Draws; i++)
        {
            var (spot, _) = areas.GetRandomPoint(3, Own);
            Assert.True(spot.X >= 3 && (spot.X > 4 || spot.Y >= 0.5f), $"A ball appeared at {spot}.");
        }

        areas.UpdateExclusionZones([new(new(1, -1), new(6, 5))], Own);
        Assert.False(areas.GetIsZoneAvailable(3, Own));
        Assert.True(areas.GetIsZoneAvailable(3, Own.Other));
        // If the wanted zone has no free spot, balls appear in another zone, even after the boxes have changed.
        areas.LoadSpawnBoxModels([], addSafetyBoxes: true);
        for (var i = 0; i < Draws; i++)
        {
            var (spot, zone) = areas.GetRandomPoint(3, Own);
            Assert.InRange(spot.X, -5, 1);
            Assert.Equal(spot.X <= -2 ? 1 : 2, zone);
        }
    }

    static SpawnAreas Make(params SpawnBoxModel[] boxes)
    {
        var areas = new SpawnAreas(new Random(1), court: null, -5, 5, new(-6, -2, 2, 6, -1, 2));
        areas.LoadSpawnBoxModels(boxes, addSafetyBoxes: true);
        return areas;
    }
}
