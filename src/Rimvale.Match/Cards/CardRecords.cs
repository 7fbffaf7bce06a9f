using System.Text.Json.Serialization;

namespace Rimvale.Match;

/// <summary>The data that is sent with a played card, in addition to the card's own data.</summary>
public sealed record CardContextData
{
    /// <summary>The spot on the court that the card applies to.</summary>
    public Vector2 pos { get; set; }

    public int randomSeed { get; set; }

    /// <summary>
    /// When the card became active, in match seconds of the round, or 0 if that isn't known. The other game receives the card later than
    /// that.
    /// </summary>
    [JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingDefault)]
    public float time { get; set; }

    /// <summary>The attacks that this card can counter, the newest first.</summary>
    public List<MultiplayerCardData>? attackCounteredCardData { get; set; }

    public static CardContextData NewCardContextData() => new();

    /// <summary>
    /// For the opponent's side, converts the position between the opponent's view of the court and the player's, by mirroring it. For the
    /// player's side, changes nothing.
    /// </summary>
    public CardContextData SeenFrom(MatchSide side) => side.IsOwn ? this : this with { pos = side.Mirror(pos) };
}

/// <summary>The points that are settled when a card ends. In messages, "local" is the side that sends them.</summary>
public sealed record CardResults
{
    public string? uCardId { get; set; }
    public int deltaLocalScore { get; set; }
    public int deltaEnemyScore { get; set; }

    /// <summary>Returns the same result from the other side's viewpoint.</summary>
    public CardResults GetReversed() => new() { uCardId = uCardId, deltaLocalScore = deltaEnemyScore, deltaEnemyScore = deltaLocalScore };

    /// <summary>
    /// For the opponent's side, converts the result between the opponent's viewpoint and the player's, by swapping both scores. For the
    /// player's side, changes nothing.
    /// </summary>
    public CardResults SeenFrom(MatchSide side) => side.IsOwn ? this : GetReversed();
}

/// <summary>A card that collects the points of a ball, which would otherwise count for the side's score.</summary>
public record struct TargetCard
{
    public string? uniqueCardId { get; set; }

    /// <summary>Whether the card belongs to the opponent of the side whose points it collects.</summary>
    public bool cardOwnerIsOpponent { get; set; }

    /// <summary>Whether the ball missed, so that the card loses all points that it has collected.</summary>
    public bool resetCardScore { get; set; }

    /// <summary>Returns the side that the card belongs to.</summary>
    /// <param name="side">The side whose points the card collects.</param>
    public readonly MatchSide OwnerOf(MatchSide side) => cardOwnerIsOpponent ? side.Other : side;
}
