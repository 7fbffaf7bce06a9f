namespace Rimvale.Match;

/// <summary>What balls and cards make happen on the courts, beyond their physics.</summary>
public sealed class EffectsManager : Component
{
    /// <summary>The least distance between the hoop and what stands before it.</summary>
    const float RoomBeforeHoop = 0.2f;

    /// <summary>From the hoop's arm up to the opponent's name, in points.</summary>
    const float RoomOnArm = 176;

    readonly List<CardFx> _activeCardFxes = [];
    readonly List<CardFx> _standing = [];
    readonly List<ExclusionZone> _exclusionZones = [];
    GameManager _gameManager = null!;
    CleanShotSplash _ownSplash = null!;
    CleanShotSplash _opponentsSplash = null!;
    ShotWords _words = null!;

    /// <summary>Keeps clean shots from being celebrated.</summary>
    public bool cleanShotEffectDisabled { get; set; }

    public void Init(GameManager gameManager)
    {
        _gameManager = gameManager;
        _ownSplash = Object.Add("CleanShot").Add(new CleanShotSplash { Side = gameManager.Own });
        _opponentsSplash = Object.Add("EnemyCleanShot").Add(new CleanShotSplash { Side = gameManager.Opponent });
        _words = Object.Add("Words").Add<ShotWords>();
        _words.Init(gameManager);
        // Who sits on a hoop's arm needs another seat where a toy stands that has none.
        Listen(gameManager.gameEventManager.OnBasketPostStateChanged, post => AutolayoutCardFx(post.Side));
    }

    /// <summary>Makes what a played card does. It waits until the card is in the book.</summary>
    public CardFx MakeCardEffect(Card card)
    {
        var effect = Object.Add($"{card.cardType}").Add(CardKindAttribute.MakeEffect(card.cardType));
        effect.Setup(_gameManager, card);
        return effect;
    }

    public void PlayCardEffect(Card card, CardContextData? context)
    {
        _activeCardFxes.Add(card.cardFx!);
        AutolayoutCardFx(card.cardFx!.Side);
        card.cardFx.FadeInAnimation(context);
        UpdateSpawnStatus(card.cardFx.Side);
    }

    public void EndCardEffect(Card card)
    {
        card.cardFx!.FadeOutAnimation();
        _activeCardFxes.Remove(card.cardFx);
        AutolayoutCardFx(card.cardFx.Side);
        UpdateSpawnStatus(card.cardFx.Side);
    }

    public void PlayCleanShotEffect(MatchSide side)
    {
        if (cleanShotEffectDisabled) return;
        (side.IsOwn ? _ownSplash : _opponentsSplash).Play(side.Hoop.GetHoopMiddlePosition() + new Vector2(0, 0.15f));
        if (side.IsOwn) _gameManager.audioManager.PlayOneShotSFX(_gameManager.resourceManager.CleanShot, 0.8f);
    }

    public void CelebrateFirstBasket()
    {
        _ownSplash.Play(_gameManager.Own.Hoop.GetHoopMiddlePosition() + new Vector2(0, 0.15f));
        _words.Praise(LocalizationManager.Of(Host).GetText("match_first"));
    }

    /// <summary>Ends the celebration of clean shots, where somebody has to say something about them.</summary>
    public void HideCleanShotEffects()
    {
        _ownSplash.Hide();
        _opponentsSplash.Hide();
        _words.Clear();
    }

    /// <summary>Lets the points of a resolved ball fly to the score that they count for, or to the card that collects them.</summary>
    public void PlayAnimationsForResult(BallThrowResult result, RGBall ball)
    {
        var change = result.Counted;
        if (result.pointDrain > 0)
        {
            var drained = DrainOf(result, ball.Side);
            PointDrainAnimation.Play(_gameManager, ball.Side, result.pointDrain, drained);
            change -= drained;
        }
        PlayScoreAnimation(
            ball.Side, result.scoreAnimSteps, result.firstScoreAnimScore, change, FindCollector(result, ball.Side),
            result.intermediaryResult ? ball.Object.WorldPosition : null);
    }

    /// <param name="side">Whose ball it was.</param>
    /// <param name="scoreSteps">What the score is made of beyond the basket.</param>
    /// <param name="firstScore">What the basket counts.</param>
    /// <param name="change">What the displays count when the points have arrived.</param>
    /// <param name="collector">The card that gets the points in place of the score.</param>
    /// <param name="from">Where in the world they were made, if not in the hoop.</param>
    public void PlayScoreAnimation(
        MatchSide side, IReadOnlyList<ScoreStep> scoreSteps, int firstScore, ScoreChange change,
        Card? collector = null, Vector2? from = null)
    {
        if (side.IsOwn) PlayHaptic(firstScore);
        if (!_gameManager.gameStartParameters.isRegularGame) return;
        var hud = _gameManager.hudManager;
        var hasPoints = firstScore != 0 || scoreSteps.Count > 0;
        if (!hasPoints || !side.Plate.IsActiveInHierarchy)
        {
            // Nothing is seen that would bring them there.
            hud.ApplyEndOfScoreAnimations(change);
            change = default;
        }
        if (hasPoints && hud.IsActiveInHierarchy)
            ScoreAnimation.Create(_gameManager).Begin(scoreSteps, firstScore, side, change, collector, from);
    }

    /// <summary>Shows that a local shot broke a rule and counts nothing.</summary>
    public void PlayFailedShotCrossAnimation(MatchSide side, int score)
    {
        if (!side.IsOwn) return;
        _gameManager.audioManager.PlayHaptic(_gameManager.audioManager.hapticsConfig.pointsVoided);
        if (!_gameManager.hudManager.IsActiveInHierarchy) return;
        ScoreAnimation.Create(_gameManager).BeginFakedScore(_gameManager.isSinglePlayerGame ? 1 : score, side);
    }

    /// <summary>Puts what stands on a court side by side, from the hoop on, and what sits on the hoop's arm on each other.</summary>
    void AutolayoutCardFx(MatchSide side)
    {
        _standing.Clear();
        foreach (var effect in _activeCardFxes)
            if (effect.Side == side && effect.Footprint is { } room)
                _standing.Insert(_standing.FindLastIndex(other => other.Footprint!.Value.Priority <= room.Priority) + 1, effect);
        var edge = _gameManager.Own.Hoop.GetInvariantHoopEdgePosition().X + RoomBeforeHoop;
        var next = edge;
        foreach (var effect in _standing)
        {
            var room = effect.Footprint!.Value;
            var middle = MathF.Max(next + room.Width / 2, edge + room.LeastDistance);
            effect.StandAt(middle);
            next = middle + room.Width / 2;
        }

        // The smallest bears all others. They make themselves small to be seen.
        _standing.Clear();
        foreach (var effect in _activeCardFxes)
            if (effect.Side == side && effect.HeightOnArm > 0)
                _standing.Insert(_standing.FindLastIndex(other => other.HeightOnArm <= effect.HeightOnArm) + 1, effect);
        var (height, all) = (0f, 0f);
        foreach (var effect in _standing) all += effect.HeightOnArm;
        var scale = MathF.Min(1, RoomOnArm / all);
        foreach (var effect in _standing)
        {
            effect.SitAt(height, scale);
            height += scale * effect.HeightOnArm;
        }
    }

    /// <summary>Keeps a side's balls away from where they would be in the way, or couldn't be thrown from. Whoever waits there already comes elsewhere.</summary>
    void UpdateSpawnStatus(MatchSide side)
    {
        if (!side.Player.DecidesHere) return;
        _exclusionZones.Clear();
        foreach (var effect in _activeCardFxes)
            if (effect.Side == side)
                effect.AddExclusionZones(_exclusionZones);
        _gameManager.courtPack.spawnAreas.UpdateExclusionZones(_exclusionZones, side);
        if (_exclusionZones.Count > 0 && !_gameManager.gameStartParameters.ShouldUseStrictBallPositioning())
            side.Court.ExclusionZonesUpdated();
    }

    /// <summary>The part of a change that goes from the thrower's score to the other one.</summary>
    static ScoreChange DrainOf(BallThrowResult result, MatchSide thrower)
    {
        var losesPoints = result.TargetsOf(thrower).Count == 0;
        return ScoreChange.Of(thrower, losesPoints ? -result.pointDrain : 0) + ScoreChange.Of(thrower.Other, result.pointDrain);
    }

    Card? FindCollector(BallThrowResult result, MatchSide thrower)
    {
        foreach (var target in result.TargetsOf(thrower))
            if (target.uniqueCardId is { } id && _gameManager.CardBook.FindCard(id, target.OwnerOf(thrower)) is { } card)
                return card;
        return null;
    }

    void PlayHaptic(int score)
    {
        var (audio, haptics) = (_gameManager.audioManager, _gameManager.audioManager.hapticsConfig);
        if (score is 1 or 2 or 3)
            audio.PlayHaptic(score switch { 1 => haptics.onePointer, 2 => haptics.twoPointer, _ => haptics.threePointer });
    }
}
