/*
 * Checks how the game picks a language, whether the shipped language files agree with the English
 * one, and how texts are looked up and filled in. The comparison of files reads them from the
 * content through Read, while the tests of lookups go through the LocalizationManager of a host.
 * The shared host throws on a missing text; one test turns that off to see what a player would
 * get.
 */
using System.Globalization;
using System.Text;
using System.Text.Json;
using System.Text.RegularExpressions;

namespace Rimvale.Shared.Tests.Texts;

public sealed partial class LocalizationManagerTests : IDisposable
{
    readonly Host _host = new(HostOptions.Headless);

    public void Dispose() => _host.Dispose();

    /// <summary>
    /// A regional variant wins where there is one (es-MX gives es-mx), otherwise a relative is
    /// taken (es_US gives es, pt-PT gives pt-br), and French falls back to en.
    /// </summary>
    [Theory]
    [InlineData("es-ES", "es")]
    [InlineData("es_US", "es")]
    [InlineData("es-MX", "es-mx")]
    [InlineData("pt-PT", "pt-br")]
    [InlineData("fr-FR", "en")]
    [InlineData("", "en")]
    public void The_game_uses_the_language_closest_to_that_of_the_machine(string locale, string language)
    {
        using var host = new Host(HostOptions.Headless with { Language = CultureInfo.GetCultureInfo(locale.Replace('_', '-')) });
        Assert.Equal(language, LocalizationManager.Of(host).GetCurrentLanguage);
        // Choose gets the locale unchanged, so it must accept an underscore as well as a hyphen.
        Assert.Equal(language, LocalizationConst.Choose(locale));
    }

    [Fact]
    public void Every_language_has_all_texts()
    {
        var english = Read(LocalizationConst.ENGLISH);
        Assert.All(LocalizationConst.Languages, language =>
        {
            var texts = Read(language).Where(static text => !ConfiguredName().IsMatch(text.Key)).ToDictionary();
            // Sorting makes the order in the files irrelevant, and both missing and extra keys
            // fail. The lookup of english[text.Key] below relies on this check.
            Assert.Equal(english.Keys.Order(StringComparer.Ordinal), texts.Keys.Order(StringComparer.Ordinal));
            Assert.All(texts, text => Assert.False(string.IsNullOrWhiteSpace(text.Value), $"\"{text.Key}\" is empty in \"{language}\"."));
            Assert.All(texts, text => Assert.Equal(Placeholders(english[text.Key]), Placeholders(text.Value)));
        });

        // Distinct and sorted, so a translation can reorder or repeat values: "{1} of {0}, {0}"
        // gives {0} and {1}.
        static string[] Placeholders(string text) =>
            [.. Placeholder().Matches(text).Select(static match => match.Value).Distinct().Order()];
    }

    [Fact]
    public void A_missing_text_fails_tests_but_not_the_game()
    {
        Assert.Contains("no_such_text",
            Assert.Throws<InvalidOperationException>(() => LocalizationManager.Of(_host).GetText("no_such_text")).Message);
        using var game = new Host(HostOptions.Headless with { ThrowErrors = false });
        Assert.Equal("no_such_text", LocalizationManager.Of(game).GetText("no_such_text"));
    }

    [Fact]
    public void Downloaded_texts_are_read_from_a_list_of_keys_and_a_list_of_values()
    {
        // Keys and values pair up by position. The second "goat" must not replace the first with
        // "Another", and "dog", the fourth key, has no fourth value and so counts as missing.
        var data = LanguageData.Read(
            """{"Language": "en", "Keys": ["goat", "cat", "goat", "dog"], "Values": ["The goat", "The cat", "Another"]}"""u8);
        var texts = LocalizationManager.Of(_host);
        texts.Install(data);
        Assert.Equal(["The goat", "The cat"], [texts.GetText("goat"), texts.GetText("cat")]);
        Assert.Throws<InvalidOperationException>(() => texts.GetText("dog"));
    }

    [Fact]
    public void A_text_can_contain_one_value_or_several()
    {
        var texts = LocalizationManager.Of(_host);
        texts.Install(new() { Texts = { ["price"] = "{0} coins", ["price_one"] = "{0} coin", ["deal"] = "{1} coins for {0} gems" } });
        Assert.Equal("3,000 coins", new Wording("price", Parameter: 3000).In(texts));
        // One selects "price_one", whether it comes as an int, a long or a string.
        Assert.Equal(["1 coin", "1 coin", "1 coin"],
            new object[] { 1, 1L, "1" }.Select(one => new Wording("price", Parameter: one).In(texts)));
        // An array fills the placeholders by index: 100 goes to {0} and 3000 to {1}, although {1}
        // comes first in the text.
        Assert.Equal("3,000 coins for 100 gems", new Wording("deal", Parameter: new object[] { 100, 3000 }).In(texts));
    }

    /// <summary>
    /// Valid JSON isn't enough: null and an object without keys and values must fail like broken
    /// syntax.
    /// </summary>
    [Theory]
    [InlineData("")]
    [InlineData("{")]
    [InlineData("null")]
    [InlineData("""{"Language": "en"}""")]
    public void A_damaged_language_file_is_rejected(string file) =>
        Assert.ThrowsAny<JsonException>(() => LanguageData.Read(Encoding.UTF8.GetBytes(file)));

    /// <summary>
    /// Matches the keys of texts that translate the configuration. The configuration contains the English originals, so en.json doesn't
    /// have these keys.
    /// </summary>
    [GeneratedRegex(@"^((card|ball|court|box|league|store|bundle|tournament|month|challenge|event)_o?\d+(_text|_short|_praise|_\d+)?|(quest|announced)_.+)$")]
    private static partial Regex ConfiguredName();

    [GeneratedRegex(@"\{\d+\}")]
    private static partial Regex Placeholder();

    Dictionary<string, string> Read(string language) =>
        _host.Files.Content.Read($"{LocalizationConst.LOCALIZATION_REFINED_FILES_PATH}/{language}.json", static json =>
            LanguageData.Read(json))!.ToTexts();
}
