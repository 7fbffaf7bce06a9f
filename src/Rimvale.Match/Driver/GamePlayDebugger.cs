namespace Rimvale.Match;

/// <summary>
/// Debugging keys for events that otherwise depend on luck. F3 shows where balls appear: the more opaque a box, the higher its chance among
/// the boxes of its zone. F4 simulates a clean shot by the player, and F5 a miss of a different kind each time; F6 and F7 do the same for
/// the opponent. These shots score no points.
/// </summary>
public sealed class GamePlayDebugger : Component
{
    static readonly Color[] ColorsOfZones = [Color.FromHex("#3BB0F3"), Color.FromHex("#9B7BF0"), Color.FromHex("#F2586B")];

    static readonly ShotKind[] Misses = [ShotKind.RimOut, ShotKind.OffTheGlass, ShotKind.Airball];

    SceneObject _boxes = null!;
    ShotEvents _teller = null!;
    int _misses;

    public void Init(SpawnAreas areas, ShotEvents teller)
    {
        _teller = teller;
        _boxes = Object.Add("Boxes");
        _boxes.IsOn = false;
        var heaviest = areas.allSpawnBoxes.Max(static box => box.weight);
        foreach (var box in areas.allSpawnBoxes)
        {
            var it = _boxes.Add("Box");
            it.Position = (box.min + box.max) / 2;
            it.Add(new Box
            {
                Size = box.max - box.min, Color = ColorsOfZones[box.baseScore - 1], Alpha = 0.2f + 0.4f * box.weight / heaviest
            });
        }
    }

    protected override void OnFrame()
    {
        if (Host.Input.WasPressed(Key.F3)) _boxes.IsOn = !_boxes.IsOn;
        TellOf(isOpponents: false, Key.F4, Key.F5);
        TellOf(isOpponents: true, Key.F6, Key.F7);
    }

    void TellOf(bool isOpponents, Key basket, Key miss)
    {
        if (Host.Input.WasPressed(basket)) _teller.Tell(isOpponents, ShotKind.Clean, points: 0);
        if (Host.Input.WasPressed(miss)) _teller.Tell(isOpponents, Misses[_misses++ % Misses.Length], points: 0);
    }
}
