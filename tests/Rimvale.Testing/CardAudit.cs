using Rimvale.Rules.Cards;

namespace Rimvale.Testing;

/// <summary>
/// A check of all balls and points in a match, whatever cards are played: each ball must wait in the zone that it counts for, a basket must
/// bring at least that zone's points unless an attack card reduces them, and the score must add up.
/// </summary>
public sealed class CardAudit : IDisposable
{
    /// <summary>How far outside its zone a ball can wait without being a fault, in world units.</summary>
    const float Tolerance = 0.01f;

    /// <summary>Seconds between two cards, long enough for a basket or two.</summary>
    const float Gap = 2.5f;

    /// <summary>Seconds from the end of both cards until their last balls have landed.</summary>
    const float Rest = 4;

    readonly SimulatedMatch _played;
    readonly GameManager _match;
    readonly List<IDisposable> _subscriptions = [];
    readonly List<string> _faults = [];

    /// <summary>The zone from which each ball in the match was thrown, or will be.</summary>
    readonly Dictionary<RGBall, int> _zones = [];
    ScoreChange _expected;

    public CardAudit(SimulatedMatch match)
    {
        (_played, _match) = (match, match.Driver);
        _expected = Scores;
        var events = _match.gameEventManager;
        _subscriptions.Add(events.OnBallGenerated.Add(CheckZone));
        _subscriptions.Add(events.OnBallResolved.Add(Count));
        _subscriptions.Add(events.OnCardDeactivated.Add(card =>
        {
            if (card.cardFx is { CollectsPoints: true } effect) _expected += ScoreChange.Of(effect.Side, card.GetResolvedCardScore());
        }));
    }

    ScoreChange Scores => new(_match.Own.State.score, _match.Opponent.State.score);

    /// <summary>Plays two cards at their highest levels, one soon after the other, and waits until both have ended.</summary>
    /// <returns>The faults that were found while the cards were in play.</returns>
    public List<string> PlayPair((CARD_TYPE Kind, bool IsOpponents) first, (CARD_TYPE Kind, bool IsOpponents) second)
    {
        _faults.Clear();
        var one = _played.PlayCard(first.Kind, first.IsOpponents, ShippedCards.LevelsOf(first.Kind));
        _played.RunFor(Gap);
        var other = _played.PlayCard(second.Kind, second.IsOpponents, ShippedCards.LevelsOf(second.Kind));
        _played.RunUntil(() => one.markedToDeactivate && other.markedToDeactivate, atMost: 60);
        _played.RunFor(Rest);
        if (Scores != _expected) _faults.Add($"The score is {Scores}, but the points of balls and cards add up to {_expected}.");
        _expected = Scores;
        return [.. _faults.Distinct().Select(fault => $"{Describe(first)}, {Describe(second)}: {fault}")];

        static string Describe((CARD_TYPE Kind, bool IsOpponents) card) => card.IsOpponents ? $"opponent's {card.Kind}" : $"{card.Kind}";
    }

    public void Dispose()
    {
        foreach (var subscription in _subscriptions) subscription.Dispose();
    }

    void CheckZone(RGBall ball)
    {
        var x = ball.Side.Mirror(ball.Object.WorldPosition).X;
        var (from, to) = _match.courtPack.spawnAreas.RangeOf(ball.baseScore);
        if (x < from - Tolerance || x > to + Tolerance)
            _faults.Add($"A ball of the {ball.Side} waits at {x:F2} and counts for zone {ball.baseScore}.");
        _zones[ball] = ball.baseScore;
    }

    void Count(RGBall ball, BallThrowResult result)
    {
        _expected += result.Counted;
        if (result.intermediaryResult || !_zones.Remove(ball, out var zone) || !result.didScore) return;
        // Only attack cards may reduce the points of a basket.
        var isReduced = ball.Side.State.effects.Exists(effect => effect.IsAttack && effect.BasketZone(zone) < zone);
        if (result.PointsOf(ball.Side) < zone && !isReduced)
            _faults.Add($"A basket of the {ball.Side} from zone {zone} scored only {result.PointsOf(ball.Side)}.");
    }
}
