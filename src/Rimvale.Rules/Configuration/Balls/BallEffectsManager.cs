using System.Text.Json;
using System.Text.Json.Serialization;

namespace Rimvale.Rules;

public enum BALL_TYPES { COMMON, RARE, EPIC }

/// <summary>Which balls go with which cards, from the data file that ships with the game.</summary>
public sealed class BallEffectsManager(BallUpgradeAndCardEffectsModel ballUpgradeData)
{
    public BallUpgradeAndCardEffectsModel ballUpgradeData { get; } = ballUpgradeData;

    /// <summary>The cards that the ball boosts, in file order.</summary>
    public List<string> GetCardsAffectedByBall(string ballId) =>
        [.. ballUpgradeData.ballCardEffects.Where(effect => effect.ballId == ballId).Select(effect => effect.cardId)];

    /// <summary>What the ball takes off the card's cost, which is nothing.</summary>
    public static float GetAffinityDiscountForBallCardPair(string ballId, int ballLevel, string cardId) => 0;

    public static BALL_TYPES GetBallTypeFromString(string ballTypeString) => ballTypeString switch
    {
        "1" => BALL_TYPES.RARE,
        "2" => BALL_TYPES.EPIC,
        _ => BALL_TYPES.COMMON,
    };
}

/// <summary>The upgrade steps of balls by rarity, and the pairs of a ball and a card that it boosts.</summary>
public sealed record BallUpgradeAndCardEffectsModel
{
    public List<BallUpgradeData> commonBallUpgrades { get; set; } = [];
    public List<BallUpgradeData> rareBallUpgrades { get; set; } = [];
    public List<BallUpgradeData> epicBallUpgrades { get; set; } = [];
    public List<BallCardEffect> ballCardEffects { get; set; } = [];

    /// <exception cref="JsonException">The text is no such data.</exception>
    public static BallUpgradeAndCardEffectsModel Parse(ReadOnlySpan<byte> json) =>
        JsonSerializer.Deserialize(json, BallEffectsFormat.Default.BallUpgradeAndCardEffectsModel)
        ?? throw new JsonException("There is no data.");

    /// <summary>The levels that the ball adds to the card's duration, -1 when it doesn't boost the card.</summary>
    public float GetCardDurationBoost(string ballId, int ballLevel, string cardId) =>
        ballCardEffects.Exists(effect => effect.ballId == ballId && effect.cardId == cardId) ? ballLevel - 1 : -1;

    /// <summary>What the upgrade to a level takes; nothing when there is no such level.</summary>
    public BallUpgradeData? GetBallUpgradeModel(BALL_TYPES ballType, int upgradeToLevel)
    {
        var steps = ballType switch
        {
            BALL_TYPES.COMMON => commonBallUpgrades,
            BALL_TYPES.RARE => rareBallUpgrades,
            BALL_TYPES.EPIC => epicBallUpgrades,
            _ => [],
        };
        return steps.ElementAtOrDefault(upgradeToLevel - 1);
    }
}

public sealed record BallUpgradeData
{
    public int cardsRequired { get; set; }
    public int goldRequired { get; set; }
    public int xpGain { get; set; }
    public int level { get; set; }
}

/// <summary>A ball, a card that it boosts, and by how much at each of the ball's levels.</summary>
public sealed record BallCardEffect
{
    public string ballId { get; set; } = "";
    public string cardId { get; set; } = "";
    public List<float> durationsByLevel { get; set; } = [];
}

[JsonSerializable(typeof(BallUpgradeAndCardEffectsModel))]
sealed partial class BallEffectsFormat : JsonSerializerContext;
