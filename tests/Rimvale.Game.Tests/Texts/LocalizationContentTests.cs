namespace Rimvale.Game.Tests;

public sealed class LocalizationContentTests : IDisposable
{
    const string Newer = """{"Language": "en", "Keys": ["ok"], "Values": ["Fine!"]}""";

    readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("texts-");

    public void Dispose() => _folder.Delete(recursive: true);

    [Fact]
    public void Newer_texts_are_downloaded_once_and_appear_on_open_screens()
    {
        string shipped;
        using (var game = new TestGame(folder: _folder.FullName))
        {
            var label = ShowOk(game);
            shipped = label.Text;
            game.Server.Answer = static _ => (200, Newer);
            List(game, 7);
            game.RunUntil(() => label.Text == "Fine!");
            Assert.Equal("/en", Assert.Single(game.Server.Questions).Path);
            Assert.Equal("Cancel", game.Root.GetText("cancel"));
        }

        using var next = new TestGame(folder: _folder.FullName);
        Assert.Equal("Fine!", ShowOk(next).Text);
        List(next, 7);
        next.Host.RunFor(1);
        Assert.Empty(next.Server.Questions);

        // The configuration no longer lists newer texts.
        List(next, null);
        Assert.Equal(shipped, next.Root.GetText("ok"));
    }

    [Theory]
    [InlineData("donwloadLocalizationContent", 404, Newer)]
    [InlineData("The downloaded texts can't be used", 200, "{\"Language\": \"en\", \"Keys\": [\"ok")]
    [InlineData("A text is missing", 200, """{"Language": "en", "Keys": ["ok"], "Values": [null]}""")]
    public void A_broken_download_of_texts_does_not_replace_the_current_texts(string reason, int status, string file)
    {
        using (var game = new TestGame(folder: _folder.FullName))
        {
            game.Server.Answer = static _ => (200, Newer);
            List(game, 7);
            game.RunUntil(() => game.Root.GetText("ok") == "Fine!");
        }

        using var next = new TestGame(folder: _folder.FullName);
        next.Server.Answer = _ => (status, file);
        using var log = new HeardLog();
        List(next, 8);
        next.RunUntil(() => log.Has(reason));
        Assert.Equal("Fine!", next.Root.GetText("ok"));
        List(next, 8);
        next.RunUntil(() => next.Server.Questions.Count == 2);
    }

    static Label ShowOk(TestGame game)
    {
        var label = game.Host.Scenes.Persistent.Root.Add("OK").Add(new Label { Style = TextStyles.Heading });
        label.Object.Add(new TextLocalizer { Label = label, Wording = "ok" });
        return label;
    }

    /// <summary>Installs a configuration that lists this version of the texts. Null lists no texts.</summary>
    static void List(TestGame game, uint? version)
    {
        game.Root.InstallConfiguration(new()
        {
            bundleLocalizationAssetsList = version is { } number ? [new() { type = "en", lastReset = number, hdUrl = "/en" }] : [],
        });
        game.Root.LocalizationContent.DownloadLocalizationContent();
    }
}
