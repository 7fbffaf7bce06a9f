namespace Rimvale.Shared;

/// <summary>A badge with the number of things that wait for the player.</summary>
public sealed class NoticeBadge : Component, IUIParent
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
            Show();
        }
    }

    protected override void OnCreated() => Show();

    void Show()
    {
        Label.SetText($"{Count}");
        Wide.IsOn = Count > 9;
        Narrow.IsOn = Count is > 0 and <= 9;
        Label.IsOn = Count > 0;
    }
}
