namespace Rimvale.Game;

/// <summary>The rooms that players enter for a match.</summary>
public sealed class WagerGateWayManager(List<WagerGateWayInfo> rooms)
{
    public List<WagerGateWayInfo> allSeasonsList { get; } = rooms;
}
