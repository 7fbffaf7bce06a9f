namespace Rimvale.Shared;

/// <summary>Labels that belong together, such as those of buttons side by side: if the text of one has to shrink, all of them do.</summary>
public sealed class SameSizeLabels : Component
{
    readonly List<Label> _labels = [];

    public void Add(Label label) => _labels.Add(label);

    protected override void OnLateFrame()
    {
        _labels.RemoveAll(static label => label.IsDestroyed);
        var size = float.PositiveInfinity;
        foreach (var label in _labels)
            if (label.IsActiveInHierarchy)
                size = Math.Min(size, label.FindFittingSize());
        if (float.IsFinite(size))
            foreach (var label in _labels)
                label.LargestSize = size;
    }
}
