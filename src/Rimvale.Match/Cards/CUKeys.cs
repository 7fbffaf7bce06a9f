using System.Globalization;

namespace Rimvale.Match;

/// <summary>The keys of the values that a card has at each level.</summary>
public static class CUKeys
{
    public const string duration = "duration";
    public const string effectiveness = "effectiveness";
    public const string firstCooldown = "1stUseCooldown";
    public const string subsequentCooldown = "subsequentCooldown";
    public const string casterCleanShotMod = "CasterCleanShotMod";
    public const string casterBankShotMod = "CasterBankShotMod";
    public const string oppPointDrain = "OppPointDrain";
    public const string oppPointSub = "OppPointSub";
    public const string casterPointMod = "CasterPointMod";
    public const string casterBallSpawnSpeedMod = "CasterBallSpnSpeedMod";
    public const string oppBallSpawnSpeedMod = "OppBallSpnSpeedMod";
    public const string casterBallSpawnLocMod = "CasterBallSpnLocMod";
    public const string oppBallSpawnLocMod = "OppBallSpnLocMod";
    public const string casterScoreMult = "CasterScoreMulti";
    public const string cardBreakerSeconds = "CardBreakerSec";

    /// <summary>The chance of a zone if its value can't be read.</summary>
    const float UnreadableZoneChance = 0.334f;

    /// <summary>
    /// Writes the values of a level into a card's data. A number that can't be read becomes 0, a factor becomes 1, and the chance of a zone
    /// <see cref="UnreadableZoneChance"/>.
    /// </summary>
    public static void PopulateValues(MultiplayerCardData card, IEnumerable<Properties> level)
    {
        foreach (var property in level)
        {
            var text = property.value;
            switch (property.key)
            {
                case duration: card.cD = Number(text); break;
                case effectiveness: ReadEffectiveness(card, text); break;
                case firstCooldown: card.initialCooldownDuration = Number(text); break;
                case subsequentCooldown: card.cooldownDuration = Number(text); break;
                case casterCleanShotMod: card.cleanShotMod = Whole(text); break;
                case casterBankShotMod: card.bankShotMod = Whole(text); break;
                case casterPointMod: card.pointModifier = Whole(text); break;
                case oppPointDrain: card.pointDrain = Math.Abs(Whole(text)); break;
                case oppPointSub: card.pointSubtract = Math.Abs(Whole(text)); break;
                case casterBallSpawnSpeedMod: card.respawnSpeedMultOwn = Factor(text); break;
                case oppBallSpawnSpeedMod: card.respawnSpeedMultOpp = Factor(text); break;
                case casterScoreMult: card.scoreMultiplier = Whole(text) is > 0 and var factor ? factor : 1; break;
                case cardBreakerSeconds: card.cBS = Number(text); break;
                case casterBallSpawnLocMod when Zones(text) is var (one, two, three):
                    (card.ownLocMod1, card.ownLocMod2, card.ownLocMod3) = (one, two, three);
                    break;
                case oppBallSpawnLocMod when Zones(text) is var (one, two, three):
                    (card.oppLocMod1, card.oppLocMod2, card.oppLocMod3) = (one, two, three);
                    break;
            }
        }
    }

    static void ReadEffectiveness(MultiplayerCardData card, string text)
    {
        List<float> values = [.. text.Split(',').Select(part => Number(part))];
        card.cV = values[0];
        card.cVL = values.Count > 1 ? values : null;
    }

    static (float One, float Two, float Three)? Zones(string text) =>
        text.Split(',') is [var one, var two, var three]
            ? (Number(one, UnreadableZoneChance), Number(two, UnreadableZoneChance), Number(three, UnreadableZoneChance))
            : null;

    static float Factor(string text) => Number(text) is > 0 and var factor ? factor : 1;

    static float Number(string text, float otherwise = 0) =>
        float.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out var value) ? value : otherwise;

    static int Whole(string text) => int.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out var value) ? value : 0;
}
