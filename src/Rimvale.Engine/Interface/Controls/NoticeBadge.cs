namespace Rimvale.Engine;

/// <summary>The number of things that wait for the player.</summary>
public sealed class NoticeBadge : Component, IPlace
{
    public required SceneObject Narrow { get; init; }

    public required SceneObject Wide { get; init; }

    public required Label Label { get; init; }

    /// <summary>At 0, the badge is hidden.</summary>
    public int Count
    {
        get;
        set
        {
            field = value;
            Label.SetText($"{value}");
            Wide.IsOn = value > 9;
            Narrow.IsOn = value <= 9;
            if (IsLive || value > 0) Object.IsOn = value > 0;
        }
    }
}
