namespace Rimvale.Match;

/// <summary>The resources of a match: objects that are created from templates, and sounds.</summary>
public sealed class GamePlayResourceManager : Component
{
    // Sounds in several variations, one of which is picked at random each time.
    public IReadOnlyList<Clip> Bounce => Sounds.Bounce;
    public IReadOnlyList<Clip> HitRim => Sounds.Rim;
    public IReadOnlyList<Clip> HitBoard => Sounds.Board;
    public IReadOnlyList<Clip> bouncyRimBounce => Sounds.RubberRim;
    public IReadOnlyList<Clip> NetSwish => Sounds.Net;
    public IReadOnlyList<Clip> ThrowBall => Sounds.Throw;

    /// <summary>The sounds for five strengths of a drag, beginning with the weakest.</summary>
    public IReadOnlyList<Clip> AimPull => Sounds.Pull;

    /// <summary>The sounds for points that arrive on the display: for one, for two, and for three or more.</summary>
    public IReadOnlyList<Clip> ScoreCounted => Sounds.Score;

    public Clip CleanShot => Sounds.Clean.Next;
    public Clip scoreModifierPointGain => Sounds.PointGain.Next;
    public Clip scoreModifierPointLose => Sounds.PointLose.Next;
    public Clip gameStartTimer => Sounds.Countdown.Next;

    /// <summary>Creates the object whose template is registered under a path, or returns null if there is none.</summary>
    public SceneObject? LoadSceneObjectFromResourcesPath(string path) =>
        Host.Templates.Has(path) ? Host.Templates.Create(path, Object.FindAbove<GameSceneHierarchy>()!.GetRoot()) : null;

    /// <param name="court">The court's kind.</param>
    /// <param name="assetBundleName">Not used, because all courts ship with the game.</param>
    public CourtPack? InstantiateCourtPack(Court court, string assetBundleName) =>
        RimvaleGameResourceConstants.PathOf(court) is { } path ? LoadSceneObjectFromResourcesPath(path)?.Get<CourtPack>() : null;

    public SceneObject? LoadLightedBall(string ballId) =>
        LoadSceneObjectFromResourcesPath(RimvaleGameResourceConstants.lightedBallsPathPrefix + ballId);
}
