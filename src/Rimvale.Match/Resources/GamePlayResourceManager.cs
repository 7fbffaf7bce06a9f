namespace Rimvale.Match;

/// <summary>Makes what a match needs from its templates, and knows its sounds.</summary>
public sealed class GamePlayResourceManager : Component
{
    const string FreezerHud = RimvaleGameResourceConstants.cardHudFreezerAnimationPath;

    // Sounds of which one is chosen by chance each time.
    public IReadOnlyList<Clip> bounce => Sounds.Bounce;
    public IReadOnlyList<Clip> hitRim => Sounds.Rim;
    public IReadOnlyList<Clip> hitBoard => Sounds.Board;
    public IReadOnlyList<Clip> bouncyRimBounce => Sounds.RubberRim;
    public IReadOnlyList<Clip> netSwish => Sounds.Net;
    public IReadOnlyList<Clip> throwBall => Sounds.Throw;

    /// <summary>Five steps of the aim's pull, from the weakest.</summary>
    public IReadOnlyList<Clip> aimPull => Sounds.Pull;

    /// <summary>Points that have arrived on the display: one, two, three and more.</summary>
    public IReadOnlyList<Clip> scoreCounted => Sounds.Score;

    // Sounds that are always the same.
    public Clip cleanShot => Sounds.Clean.Next;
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

    /// <summary>What a card puts on the court, and on the HUD if it changes that too. Cards without an effect share one.</summary>
    public (SceneObject? Court, SceneObject? Hud) InstantiateCardAnimations(CARD_TYPE card)
    {
        var effect = RimvaleGameResourceConstants.EffectPathOf(card) is { } path ? LoadSceneObjectFromResourcesPath(path) : null;
        if (effect is null)
        {
            effect = LoadSceneObjectFromResourcesPath(RimvaleGameResourceConstants.defaultFxPath);
            effect?.Name = $"{effect.Name}_{card}";
        }
        return (effect, card == CARD_TYPE.FREEZER ? LoadSceneObjectFromResourcesPath(FreezerHud) : null);
    }

    public SceneObject? LoadLightedBall(string ballId) =>
        LoadSceneObjectFromResourcesPath(RimvaleGameResourceConstants.lightedBallsPathPrefix + ballId);
}
