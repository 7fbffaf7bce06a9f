namespace Rimvale.Game;

/// <summary>What players can read while they wait for an opponent.</summary>
public sealed class RVHintManager(List<HintsModel> hints)
{
    public List<HintsModel> Hints { get; } = hints;
}
