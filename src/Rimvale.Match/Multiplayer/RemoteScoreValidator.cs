using static Rimvale.Match.MultiPlayerMessageType;

namespace Rimvale.Match;

/// <summary>
/// The check of the points that the opponent's game reports. That game may have been tampered with. So the check rejects more points than a
/// ball can score with all of the opponent's cards, and more balls than there was time for.
/// </summary>
public sealed class RemoteScoreValidator
{
    const int FarZone = 3;

    /// <summary>The points that each card has collected from the opponent's balls, and the number of these baskets.</summary>
    readonly Dictionary<(string Id, bool IsTheirs), (int Points, int Baskets)> _collected = [];
    int _balls;

    /// <summary>
    /// Returns whether a message is plausible, and remembers its points. Messages must be passed in the order in which they arrive.
    /// </summary>
    /// <param name="message">The message, as the opponent's game sent it.</param>
    /// <param name="cards">All cards that the opponent has brought to the match.</param>
    /// <param name="seconds">The real seconds since the match was loaded.</param>
    public bool TryAccept(MultiPlayerMessage message, IReadOnlyList<MultiplayerCardData> cards, double seconds)
    {
        switch (message.mT)
        {
            case IntermediaryBallScoreEvent when message.bR is { } result:
                return result is { deltaLocalScore: <= 0, deltaEnemyScore: >= 0 };
            case BallResolved when message.bR is { } result:
                var isPossible = ++_balls <= MatchLimits.GetMostBalls((long)seconds)
                    && result.deltaLocalScore <= (result.didScore ? GetMostPoints(cards) : 0)
                    && result.deltaEnemyScore >= (result.didScore ? -RimvaleGameConstants.vampireScore : 0);
                if (isPossible) Collect(result);
                return isPossible;
            case CardResolved when message.cR is { } results:
                var (points, baskets) = _collected.GetValueOrDefault((results.uCardId ?? "", message.sP));
                return results.deltaLocalScore <= points * baskets && results.deltaEnemyScore >= 0;
            default: return true;
        }
    }

    /// <summary>Returns the maximum points of one ball: a clean shot from the far zone with all cards at once.</summary>
    static int GetMostPoints(IReadOnlyList<MultiplayerCardData> cards)
    {
        var (points, factor) = (FarZone + GameManagerScoringHelper.CleanShotBonus, 1);
        foreach (var card in cards)
        {
            points += Math.Max(0, card.cleanShotMod) + Math.Max(0, card.bankShotMod) + Math.Max(0, card.pointModifier);
            factor *= card.scoreMultiplier;
        }
        return points * factor;
    }

    void Collect(BallThrowResult result)
    {
        foreach (var target in result.localTargetCards)
        {
            var card = (target.uniqueCardId ?? "", !target.cardOwnerIsOpponent);
            var (points, baskets) = _collected.GetValueOrDefault(card);
            _collected[card] = target.resetCardScore ? default : (points + result.deltaLocalScore, baskets + 1);
        }
    }
}
