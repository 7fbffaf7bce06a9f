namespace Rimvale.Game;

/// <summary>The courts that players can choose for a match.</summary>
public sealed class WagerGateWayManager(List<WagerGateWayInfo> rooms)
{
    public List<WagerGateWayInfo> allSeasonsList { get; } = rooms;
}
