using System.Text;
using System.Text.Json;
using System.Text.Json.Nodes;
using Rimvale.Rules.Catalogue;

namespace Rimvale.Rules.Tests.Catalogue;

public sealed class BrokenCatalogueTests : IDisposable
{
    readonly string _folder = Directory.CreateTempSubdirectory("catalogue").FullName;

    public BrokenCatalogueTests()
    {
        foreach (var file in Directory.EnumerateFiles(Content.Config))
            File.Copy(file, Path.Combine(_folder, Path.GetFileName(file)));
    }

    public void Dispose() => Directory.Delete(_folder, true);

    // Each case changes a file of the shipped catalogue, and lists the faults that are then reported in that file.
    static readonly (string File, string Right, string Wrong, string[] Faults)[] Cases =
    [
        ("balls.json", "\"zones\": [40, 35, 25]", "\"zones\": [40, 35, 35]", ["street: zones: must add up to 100"]),
        ("balls.json", "\"respawn\": 0.4,", "\"respawn\": \"fast\",", ["dragon-egg: respawn: must be a number"]),
        ("bot-ladder.json", "\"ace1\"", "\"ace9\"", ["bots[13]: there is no bot \"ace9\""]),
        ("box-cycles.json", "\"chest\"]", "null]", ["summit: boxes[14]: must be a text"]),
        ("boxes.json", "[50, 30, 15, 5]", "[50, 30, 15, 50]", ["chest: cardOdds: must add up to 100"]),
        ("card-rarities.json", "[0, 80, 300, 1200,", "[0, 80, 30, 1200,", ["rare: coins: make a level cheaper than the one before it"]),
        ("cards.json", "\"on-fire\": {", "\"on-ice\": {",
            ["on-ice: isn't a kind of card that can be played", "on-ice: can't be found: no court unlocks it"]),
        ("cards.json", "\"code\": \"o307\", \"name\": \"Cheese Cloud\"", "\"code\": \"o305\", \"nam\": \"Cheese Cloud\"",
            ["fart-cloud: name: is missing", "fart-cloud: nam: isn't a known key", "fart-cloud: code: is also the code of \"slow-aim\""]),
        ("courts.json", "\"on-fire\", ", "", []),
        ("courts.json", "\"trophies\": 2300", "\"trophies\": 230000",
            ["summit: trophies: can't be reached: all courts before it give 12280"]),
        ("daily-deals.json", "\"tier\": 98", "\"tier\": 97",
        [
            "later[4].tier: must be one of 80, 95, 98, 99, 100",
            "later: must have a deal for every tier, or some days have none",
        ]),
        ("hoops.json", "\"height\": 0.25", "\"height\": 25", ["high: height: must be between -1 and 1"]),
        ("master-values.json", "\"support\": \"/pages/help\", \"privacy\": \"/pages/privacy\"",
        "\"support\": \"help@\", \"privacy\": \"/pages/secrets\"",
        [
            "support: must be an https link or one of /pages/help, /pages/privacy, /pages/terms, or a mail address",
            "privacy: must be an https link or one of /pages/help, /pages/privacy, /pages/terms",
        ]),
        ("offers.json", "\"price\": \"80 gems\"", "\"price\": \"150 locker\"", ["harbour: price: must be coins or gems"]),
        ("quests.json", "\"after\": \"win-50\"", "\"after\": \"win-500\"", ["win-250: after: there is no quest \"win-500\""]),
        ("quests.json", "\"play-card\", \"goal\": [5, 12]",
            "\"play-card\", \"goal\": [5, 12], \"start\": \"2027-01-01\", \"end\": \"2027-02-01\"",
            ["daily-cards: end: has no effect, because all quests of \"monday\" end together"]),
        ("quests.json", "\"quest_v01_fixed_completegames\"", "\"first-quest\"",
            ["needs an entry \"quest_v01_fixed_completegames\", because the game uses it"]),
        ("quests.json", "\"item\": \"magnet\", \"goal\": 25", "\"item\": \"magnet\", \"cardRarity\": \"rare\", \"goal\": 25",
            ["magnetic: must have at most one of item, cardRarity, ballRarity and zone"]),
        ("spawn-areas.json", "\"weight\": 10", "\"weight\": 0",
        [
            "gentle: boxes: have no weight, so no ball would appear",
            "open: boxes: have no weight, so no ball would appear",
            "terraces: boxes: have no weight, so no ball would appear",
        ]),
        ("stages.json", "\"hoop\": \"wooden\"", "\"hoop\": \"golden\"", ["mill: hoop: there is no hoop \"golden\""]),
        ("streak-events.json", "\"kind\": \"clean-streak\"", "\"kind\": \"regular\"",
            ["quiet-please: kind: must be one of free-shooter, regular-streak, clean-streak, pvp-streak"]),
    ];

    [Fact]
    public void All_faults_of_a_catalogue_are_reported_at_once_with_their_file_entry_and_key()
    {
        foreach (var (file, right, wrong, _) in Cases)
        {
            var path = Path.Combine(_folder, file);
            var text = File.ReadAllText(path);
            Assert.Contains(right, text);
            File.WriteAllText(path, text.Replace(right, wrong));
        }
        File.Delete(Path.Combine(_folder, "news.json"));
        File.WriteAllText(Path.Combine(_folder, "ball.json"), "{}");

        var (_, faults) = GameCatalogue.Read(_folder);

        string[] expected =
        [
            "news.json: is missing", "ball.json: isn't a file of the catalogue",
            .. Cases.SelectMany(spoiled => spoiled.Faults.Select(fault => $"{spoiled.File}: {fault}")),
        ];
        Assert.Equal(expected.Order(), faults.Select(fault => fault.ToString()).Order());
    }

    [Fact]
    public void A_court_whose_boxes_guarantee_unavailable_cards_is_reported()
    {
        var path = Path.Combine(_folder, "cards.json");
        File.WriteAllText(path,
            File.ReadAllText(path).Replace("\"Feather Board\", \"rarity\": \"rare\"", "\"Feather Board\", \"rarity\": \"common\""));

        var (_, faults) = GameCatalogue.Read(_folder);

        Assert.Equal("courts.json: meadow: boxes: contain \"bag\" with a rare card, but none can be found here",
            Assert.Single(faults).ToString());
    }

    [Theory]
    [InlineData("quests.json")]
    [InlineData("courts.json")]
    [InlineData("cards.json")]
    public void A_missing_comma_is_reported_with_its_line_and_without_the_faults_that_follow_from_it(string file)
    {
        File.WriteAllText(Path.Combine(_folder, file), "{\n  \"a\": {}\n  \"b\": {}\n}");

        var fault = Assert.Single(Assert.Throws<CatalogueException>(() => GameCatalogue.Load(_folder)).Faults);

        Assert.StartsWith($"{file}: line 3: ", fault.ToString());
        Assert.DoesNotContain("LineNumber", fault.ToString());
    }

    [Fact]
    public void The_error_for_a_misspelt_word_does_not_quote_the_rest_of_the_file()
    {
        File.WriteAllText(Path.Combine(_folder, "cards.json"), "{\n  \"magnet\": fourty,\n  \"windy\": {}\n}");
        Assert.Equal("cards.json: line 2: 'fourty,… isn't valid JSON.", Assert.Single(GameCatalogue.Read(_folder).Faults).ToString());
    }

    [Fact]
    public void Files_that_are_not_in_UTF8_are_rejected()
    {
        var path = Path.Combine(_folder, "news.json");
        File.WriteAllText(path, File.ReadAllText(path).Replace("Welcome", "Olé"), Encoding.Latin1);
        Assert.Equal("news.json: must be saved as UTF-8", Assert.Single(GameCatalogue.Read(_folder).Faults).ToString());
    }

    [Fact]
    public void Files_that_cannot_be_read_are_reported_before_other_faults()
    {
        File.WriteAllText(Path.Combine(_folder, "quests.json"), "{");
        File.WriteAllText(Path.Combine(_folder, "ball.json"), "{}");
        Assert.Equal(["quests.json", "ball.json"], GameCatalogue.Read(_folder).Faults.Select(static fault => fault.File));
    }

    [Fact]
    public void A_catalogue_with_a_changed_value_is_reported_as_faulty_or_can_be_read_by_clients()
    {
        string[] values = ["null", "-1", "0", "2.5", "1e400", "\"\"", "\"x\"", "\"magnet\"", "\"5 coins\"", "[]", "{}", "[null]", "true"];
        var random = new Random(1);
        var files = Directory.GetFiles(_folder, "*.json").Order().ToArray();
        for (var round = 0; round < 100; round++)
        {
            var file = files[random.Next(files.Length)];
            var right = File.ReadAllText(file);
            var root = JsonNode.Parse(right, documentOptions: new() { CommentHandling = JsonCommentHandling.Skip })!;
            var members = Objects(root).SelectMany(entry => entry.Select(member => (Entry: entry, member.Key))).ToArray();
            if (members.Length == 0) continue;
            var (spoiled, key) = members[random.Next(members.Length)];
            spoiled[key] = JsonNode.Parse(values[random.Next(values.Length)]);
            File.WriteAllText(file, root.ToJsonString());

            var (catalogue, faults) = GameCatalogue.Read(_folder);
            if (faults.Count == 0)
                ArchiveTests.Read(catalogue);

            File.WriteAllText(file, right);
        }

        static IEnumerable<JsonObject> Objects(JsonNode? node) => node switch
        {
            JsonObject entry => entry.SelectMany(member => Objects(member.Value)).Prepend(entry),
            JsonArray list => list.SelectMany(Objects),
            _ => [],
        };
    }
}
