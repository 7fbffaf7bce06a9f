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

    /// <summary>Lets a side play a card of a kind, as if it had come from its hand.</summary>
    public static Match.Card PlayCard(this PlayedMatch match, CARD_TYPE kind, bool byOpponent = false, int level = 1) =>
        match.Driver.cardSetup!.PlaySinglePlayerEventCard(Configuration.cardModelInfo.First(card => card.type == kind), level - 1, byOpponent);
}
