using static Rimvale.Match.MultiPlayerMessageType;

namespace Rimvale.Match;

/// <summary>
/// Adds up what another player's game says that their balls bring. It may have been tampered with, so nothing counts that no ball of theirs can bring
/// with all of their cards, nor more balls than there was time for.
/// </summary>
public sealed class RemoteScoreValidator
{
    const int FarZone = 3;

    /// <summary>What their cards have collected, and with how many baskets.</summary>
    readonly Dictionary<(string Id, bool IsTheirs), (int Points, int Baskets)> _collected = [];
    int _balls;

    /// <summary>Whether a message can be true that comes after all before.</summary>
    /// <param name="message">As their game sent it.</param>
    /// <param name="cards">All that they have brought.</param>
    /// <param name="seconds">Real ones since the match opened.</param>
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

    /// <summary>A clean shot from the far zone, with all cards at once.</summary>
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
