using Rimvale.Engine;

namespace Rimvale.Game;

/// <summary>Makes what a match needs from its templates, and knows its sounds.</summary>
public sealed class GamePlayResourceManager : Component
{
    // Sounds of which one is chosen by chance each time.
    public IReadOnlyList<Clip> bounce { get; } = [];
    public IReadOnlyList<Clip> hitRim { get; } = [];
    public IReadOnlyList<Clip> netSwish { get; } = [];
    public IReadOnlyList<Clip> missedShot { get; } = [];

    /// <summary>The countdown, in step with <see cref="GameStartTimer"/>.</summary>
    public Clip? gameStartTimer { get; }

    public CourtPack? InstantiateCourtPack(Court court, string assetBundleName) => null;
}
