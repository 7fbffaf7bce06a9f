using System.Globalization;
using Rimvale.Rules;
using Rimvale.Rules.Cards;
using Rimvale.Rules.Catalogue;

namespace Rimvale.Testing;

/// <summary>The cards of the game, with the values that they ship with.</summary>
public static class ShippedCards
{
    static readonly Lazy<RG_VDDataHolder> Loaded = new(static () =>
        RG_VDDataRefiner.RefineArchive(GameCatalogue.Load(Path.Combine(HostOptions.Headless.ContentFolder, "config")).ToArchive().Zip));

    public static RG_VDDataHolder Configuration => Loaded.Value;

    public static IEnumerable<CARD_TYPE> Kinds => Configuration.cardModelInfo.Select(static card => card.type);

    /// <summary>
    /// The kinds of cards that put something in the way of balls. Their effects derive from <see cref="ObstacleFx"/>, or choose where balls
    /// may appear.
    /// </summary>
    public static IEnumerable<CARD_TYPE> Obstacles => Kinds.Where(static kind => CardKindAttribute.MakeEffect(kind) is var effect
        && (effect is ObstacleFx || effect.GetType().GetMethod(nameof(CardFx.AddExclusionZones))!.DeclaringType != typeof(CardFx)));

    /// <summary>Returns the highest level of a card.</summary>
    public static int LevelsOf(CARD_TYPE kind) => Configuration.cardModelInfo.First(card => card.type == kind).cardUpgradeModels.Count;

    /// <summary>Plays a card for one of the sides, as if from its hand.</summary>
    /// <param name="match">The match.</param>
    /// <param name="kind">The kind of card.</param>
    /// <param name="byOpponent">Whether the opponent plays the card.</param>
    /// <param name="level">The card's level, from 1.</param>
    /// <param name="value">The card's effectiveness, or null for that of its level.</param>
    public static Match.Card PlayCard(this SimulatedMatch match, CARD_TYPE kind, bool byOpponent = false,
        int level = 1, float? value = null)
    {
        var card = Configuration.cardModelInfo.First(card => card.type == kind);
        if (value is { } wanted)
        {
            var usual = card.cardUpgradeModels[level - 1];
            Properties effectiveness = new() { key = Match.CUKeys.effectiveness, value = wanted.ToString(CultureInfo.InvariantCulture) };
            (card, level) = (card with { cardUpgradeModels = [usual with { propertyData = [.. usual.propertyData, effectiveness] }] }, 1);
        }
        return match.Driver.cardSetup!.PlaySinglePlayerEventCard(card, level - 1, byOpponent ? match.Driver.Opponent : match.Driver.Own);
    }
}
