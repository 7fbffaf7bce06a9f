using System.Globalization;
using Rimvale.Rules.Catalogue;

namespace Rimvale.Game.Tests;

public sealed class ConfiguredNamesTests
{
    static RG_VDDataHolder Configuration =>
        RG_VDDataRefiner.RefineArchive(GameCatalogue.Load(Path.Combine(HostOptions.Headless.ContentFolder, "config")).ToArchive().Zip);

    [Theory]
    [InlineData("es-ES")]
    [InlineData("es-MX")]
    [InlineData("pt-BR")]
    public void Every_language_has_names_for_everything_in_the_configuration(string language)
    {
        using var host = new Host(HostOptions.Headless with { Language = CultureInfo.GetCultureInfo(language) });
        var texts = LocalizationManager.Of(host);
        List<string> missing = [];
        ConfiguredNames.Translate(Configuration, key =>
        {
            // Most pictures contain no words, so they need no translation.
            if (!key.EndsWith("_picture", StringComparison.Ordinal) && string.IsNullOrWhiteSpace(texts.Find(key))) missing.Add(key);
            return null;
        });
        Assert.Empty(missing);
    }

    [Fact]
    public void Configured_names_are_translated_and_items_without_a_translation_keep_their_name()
    {
        var configuration = Configuration;
        configuration.cardModelInfo.Add(new() { CardID = "o9999", CardName = "Brand New" });
        using var host = new Host(HostOptions.Headless with { Language = CultureInfo.GetCultureInfo("pt-BR") });
        var game = MainGameHandler.Open(host, new("", "", ""));
        game.InstallConfiguration(configuration);
        Assert.Equal(("Ímã", "Brand New"),
            (game.rgVDDataHolder.GetCardItemWithID("o50")!.CardName, game.rgVDDataHolder.GetCardItemWithID("o9999")!.CardName));
    }
}
