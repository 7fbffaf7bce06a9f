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

    [Fact]
    public void Spanish_labels_are_feminine_for_cards_and_masculine_for_balls()
    {
        using var host = new Host(HostOptions.Headless with { Language = CultureInfo.GetCultureInfo("es-ES") });
        var game = MainGameHandler.Open(host, new("", "", ""));
        game.InstallConfiguration(Configuration);
        game.gameSessionManager.Rooms = [new() { room_id = game.rgVDDataHolder.itemListInfo[0].ID }];
        game.gameSessionManager.SetMaxUnlockedCourt();
        game.IntializeAllManagers();
        var card = game.rgVDDataHolder.cardModelInfo.Find(static card => card.cardTypeEnum == CARD_BALL_TYPE.RARE)!;
        var ball = game.rgVDDataHolder.ballsListInfo.Find(static ball => ball.ballTypeEnum == CARD_BALL_TYPE.RARE)!;

        var rewards = RewardsViewManager.Read($"oc1-{card.CardID}-1,oc3-{ball.BallID}-1", newItems: $"{card.CardID},{ball.BallID}");
        foreach (var (panel, texts) in (ReadOnlySpan<(VaziRiza, string[])>)
            [
                (new RewardsViewManager(rewards), ["Nueva", "Nuevo"]), (new CardInfoPanel(card), ["Rara"]),
                (new BallinfoPanel(ball), ["Raro"]),
            ])
        {
            game.OpenPanel(panel);
            host.RunFor(2);
            Assert.Equal(texts, panel.Object.Texts().Intersect(["Nueva", "Nuevo", "Rara", "Raro"]));
        }
    }
}
