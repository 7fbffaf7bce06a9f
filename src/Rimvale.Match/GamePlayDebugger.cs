namespace Rimvale.Match;

/// <summary>Shows designers where balls appear: F3 lays the court's boxes over it, a stronger one for a better chance.</summary>
public sealed class GamePlayDebugger : Component
{
    static readonly Color[] ColorsOfZones = [Color.FromHex("#3BB0F3"), Color.FromHex("#9B7BF0"), Color.FromHex("#F2586B")];

    SceneObject _boxes = null!;

    public void Init(SpawnAreas areas)
    {
        _boxes = Object.Add("Boxes");
        _boxes.IsOn = false;
        var heaviest = areas.allSpawnBoxes.Max(static box => box.weight);
        foreach (var box in areas.allSpawnBoxes)
        {
            var it = _boxes.Add("Box");
            it.Position = (box.min + box.max) / 2;
            it.Add(new Box { Size = box.max - box.min, Color = ColorsOfZones[box.baseScore - 1], Alpha = 0.2f + 0.4f * box.weight / heaviest });
        }
    }

    protected override void OnFrame()
    {
        if (Host.Input.WasPressed(Key.F3)) _boxes.IsOn = !_boxes.IsOn;
    }
}
