using Rimvale.Rules.Cards;
using Rimvale.Rules.Catalogue;

namespace Rimvale.Rules.Tests.Catalogue;

public class ShippedCatalogueTests
{
    [Fact]
    public void Is_sound()
    {
        var (_, faults) = GameCatalogue.Read(Content.Config);

        Assert.Equal([], faults.Select(fault => fault.ToString()));
    }

    [Fact]
    public void Has_a_card_for_every_kind_that_can_be_played()
    {
        var kinds = GameCatalogue.Load(Content.Config).Cards.Select(card => card.Kind);

        Assert.Equal(Enum.GetValues<CARD_TYPE>().Except([CARD_TYPE.NONE, CARD_TYPE.FAST_FOLLOW]), kinds.Order());
    }

    [Fact]
    public void Names_only_pictures_that_are_there()
    {
        var catalogue = GameCatalogue.Load(Content.Config);
        var art = Path.Combine(Content.Root, "art");

        Assert.All(catalogue.Cards, card => Assert.True(File.Exists(Path.Combine(art, "cards", $"{card.Id}.svg")), card.Id));
        Assert.All(catalogue.Stages, stage => Assert.True(Directory.Exists(Path.Combine(art, "courts", stage.Scenery)), stage.Scenery));
    }
}
