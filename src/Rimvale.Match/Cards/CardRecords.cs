using System.Text.Json.Serialization;

namespace Rimvale.Match;

/// <summary>What travels with a played card beyond its record.</summary>
public sealed record CardContextData
{
    /// <summary>The spot on the court that the card is played for.</summary>
    public Vector2 pos { get; set; }

    public int randomSeed { get; set; }

    /// <summary>When the card began to work, in match seconds of the round, or 0. The other game gets the card later.</summary>
    [JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingDefault)]
    public float time { get; set; }

    /// <summary>The attack cards that the card counters.</summary>
    public List<MultiplayerCardData>? attackCounteredCardData { get; set; }

    public static CardContextData NewCardContextData() => new();

    /// <summary>Turns what a side tells of itself into what is seen here, and back.</summary>
    public CardContextData SeenFrom(MatchSide side) => side.IsOwn ? this : this with { pos = side.Mirror(pos) };
}

/// <summary>The points of a card that are settled when it ends, as the side sees them that sends them.</summary>
public sealed record CardResults
{
    public string? uCardId { get; set; }
    public int deltaLocalScore { get; set; }
    public int deltaEnemyScore { get; set; }

    /// <summary>The same result as the other side sees it.</summary>
    public CardResults GetReversed() => new() { uCardId = uCardId, deltaLocalScore = deltaEnemyScore, deltaEnemyScore = deltaLocalScore };

    /// <summary>Turns what a side tells of itself into what is seen here, and back.</summary>
    public CardResults SeenFrom(MatchSide side) => side.IsOwn ? this : GetReversed();
}

/// <summary>A streak card that takes a ball's points in place of the side's score.</summary>
public record struct TargetCard
{
    public string? uniqueCardId { get; set; }

    /// <summary>Whether the card belongs to the opponent of the side whose list holds the entry.</summary>
    public bool cardOwnerIsOpponent { get; set; }

    /// <summary>Whether a miss takes the points that the card has collected.</summary>
    public bool resetCardScore { get; set; }

    /// <summary>The card's side.</summary>
    /// <param name="side">The side whose list holds the entry.</param>
    public readonly MatchSide OwnerOf(MatchSide side) => cardOwnerIsOpponent ? side.Other : side;
}
