namespace Rimvale.Match;

/// <summary>Makes what a match needs from its templates, and knows its sounds.</summary>
public sealed class GamePlayResourceManager : Component
{
    // Sounds of which one is chosen by chance each time.
    public IReadOnlyList<Clip> Bounce => Sounds.Bounce;
    public IReadOnlyList<Clip> HitRim => Sounds.Rim;
    public IReadOnlyList<Clip> HitBoard => Sounds.Board;
    public IReadOnlyList<Clip> bouncyRimBounce => Sounds.RubberRim;
    public IReadOnlyList<Clip> NetSwish => Sounds.Net;
    public IReadOnlyList<Clip> ThrowBall => Sounds.Throw;

    /// <summary>Five steps of the aim's pull, from the weakest.</summary>
    public IReadOnlyList<Clip> AimPull => Sounds.Pull;

    /// <summary>Points that have arrived on the display: one, two, three and more.</summary>
    public IReadOnlyList<Clip> ScoreCounted => Sounds.Score;

    // Sounds that are always the same.
    public Clip CleanShot => Sounds.Clean.Next;
    public Clip scoreModifierPointGain => Sounds.PointGain.Next;
    public Clip scoreModifierPointLose => Sounds.PointLose.Next;
    public Clip gameStartTimer => Sounds.Countdown.Next;

    /// <summary>What is built at a path, if anything is.</summary>
    public SceneObject? LoadSceneObjectFromResourcesPath(string path) =>
        Host.Templates.Has(path) ? Host.Templates.Create(path, Object.FindAbove<GameSceneHierarchy>()!.GetRoot()) : null;

    /// <param name="court">The court's kind.</param>
    /// <param name="assetBundleName">The download that has the court, if it doesn't ship with the game.</param>
    public CourtPack? InstantiateCourtPack(Court court, string assetBundleName) =>
        RimvaleGameResourceConstants.PathOf(court) is { } path ? LoadSceneObjectFromResourcesPath(path)?.Get<CourtPack>() : null;

    public SceneObject? LoadLightedBall(string ballId) =>
        LoadSceneObjectFromResourcesPath(RimvaleGameResourceConstants.lightedBallsPathPrefix + ballId);
}
