namespace Rimvale.Match;

/// <summary>
/// An anchor at the upper or lower edge of a window that is higher than the view. Child objects keep the distance to the edge that they
/// have on the design sheet.
/// </summary>
sealed class EdgeAnchor : Component
{
    /// <summary>1 for the upper edge, -1 for the lower one.</summary>
    public required int Edge { get; init; }

    protected override void OnCreated() => Place();

    protected override void OnFrame() => Place();

    void Place() => Object.Position = new(0, Edge * Host.View.Margin.Y * DesignSheet.UnitsPerPoint);
}
