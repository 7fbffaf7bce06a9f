/*
 * Looks for faults in a catalogue that the reader has already read and linked, and adds them to
 * the reader's list instead of throwing. Check is the way in: it first runs the checks that
 * entries have for themselves, then the ones here that compare entries or tables. Both forms of
 * Expect pass a failed condition on to the reader, which knows the location. Many checks first ask
 * the reader whether the entries were read, so that one broken value doesn't lead to a series of
 * misleading faults.
 */
using System.Collections;
using System.Text.RegularExpressions;
using Rimvale.Rules.Cards;

namespace Rimvale.Rules.Catalogue;

/// <summary>The checks of the whole catalogue: those of each entry, and those that compare several entries.</summary>
sealed partial class CatalogueChecker(GameCatalogue catalogue, CatalogueReader reader)
{
    /// <summary>The codes that the catalogue must contain. The game's source code refers to most of them.</summary>
    static readonly Dictionary<string, string[]> KnownCodes = new()
    {
        [nameof(GameCatalogue.Courts)] = ["o22", "o23"],
        [nameof(GameCatalogue.Cards)] = ["o14", "o50", "o204", "o208"],
        [nameof(GameCatalogue.Balls)] = ["o82", "o84", "o85"],
        [nameof(GameCatalogue.Boxes)] = ["o001", "o002", "o277"],
        [nameof(GameCatalogue.AimGuides)] = ["o330"],
        [nameof(GameCatalogue.CardRarities)] = ["o5", "o6", "o7", "o283"],
    };

    /// <summary>
    /// Must run after the reader's Read, because the checks follow references that are linked at
    /// its end.
    /// </summary>
    public static void Check(GameCatalogue catalogue, CatalogueReader reader)
    {
        // Entries that are broken or refer to broken ones are skipped, since their values may be
        // mere defaults. Noting a fault here doesn't mark the entry as broken, so the later checks
        // still look at it.
        foreach (var entry in reader.Entries.Where(reader.IsFullyRead))
            entry.Check((right, key, problem) =>
            {
                if (!right)
                    reader.Note(entry, key, problem);
            });

        var checker = new CatalogueChecker(catalogue, reader);
        checker.CheckCodes();
        checker.CheckNames();
        checker.CheckCourts();
        checker.CheckWhatCanBeFound();
        checker.CheckPromisedCards();
        checker.CheckBots();
        checker.CheckLeagues();
        checker.CheckPlaces();
    }

    /// <summary>
    /// The entry must come from the reader, which looks up its location. Callers build the problem
    /// text even if the condition holds, so that text must not fail in either case.
    /// </summary>
    void Expect(bool right, Entry entry, string key, string problem)
    {
        if (!right)
            reader.Note(entry, key, problem);
    }

    /// <summary>
    /// Takes the name of a catalogue property, not of a file. The reader drops the fault if that
    /// file was lost, so callers needn't ask for that themselves.
    /// </summary>
    void Expect(bool right, string table, string problem)
    {
        if (!right)
            reader.Note(CatalogueReader.FileOf(table), problem);
    }

    void CheckCodes()
    {
        foreach (var property in GameCatalogue.Files)
            if (property.GetValue(catalogue) is IEnumerable entries)
            {
                // The dictionary is new for each file, so a code must be unique only within its
                // file. A card and a ball may share one.
                var codes = new Dictionary<string, Coded>();
                foreach (var entry in entries.OfType<Coded>().Where(entry => entry.Code is not null))
                {
                    Expect(Code().IsMatch(entry.Code), entry, "code", "must be \"o\" and a number");
                    // TryAdd runs before the text is built, so the lookup in the text finds an
                    // entry in both cases: the new one, or the earlier one with the same code.
                    Expect(codes.TryAdd(entry.Code, entry), entry, "code", $"is also the code of \"{codes[entry.Code].Id}\"");
                }
                // The needed codes are only demanded if the table has any codes at all. A lost or
                // empty table would otherwise give a fault for each of them.
                foreach (var code in KnownCodes.GetValueOrDefault(property.Name, []))
                    Expect(codes.Count == 0 || codes.ContainsKey(code),
                        property.Name, $"needs an entry with the code {code}, because the game uses it");
            }

        // Cards, balls and boxes lie in different files, but a reference to something that can be
        // won gives only a name, so the name must be unique across the three.
        var names = new HashSet<string>();
        foreach (var item in catalogue.Cards.Concat<Item>(catalogue.Balls).Concat(catalogue.Boxes))
            Expect(names.Add(item.Id), item, "", "is also the name of something else that can be won");
    }

    void CheckNames()
    {
        ExpectEntries(nameof(GameCatalogue.Bots), catalogue.Bots, "easy1", "tutorial_match1");
        ExpectEntries(nameof(GameCatalogue.Quests), catalogue.Quests, "quest_v01_fixed_completegames");

        void ExpectEntries<T>(string table, Table<T> entries, params string[] names) where T : Entry
        {
            foreach (var name in names)
                Expect(entries.Contains(name), table, $"needs an entry \"{name}\", because the game uses it");
        }
    }

    void CheckCourts()
    {
        // The comparisons below need every court's numbers, so a single broken court ends this
        // check.
        var courts = catalogue.Courts;
        if (!courts.All(reader.IsRead))
            return;
        var earned = 0;
        foreach (var court in courts)
        {
            if (court.Position == 1)
                Expect(court is { Code: VDConstants.FIRST_ROOM, Trophies: 0 },
                    court, "", "must be open to everybody, with the code o22: it is the first");
            else
            {
                // Positions begin at 1 and indexes at 0, so the court before position 3 is at
                // index 1.
                var before = courts[court.Position - 2];
                Expect(court.Trophies > before.Trophies, court, "trophies", $"must be more than the {before.Trophies} of \"{before.Id}\"");
                Expect(court.Fee > before.Fee, court, "fee", $"must be more than the {before.Fee} of \"{before.Id}\"");
                // Holds the sum of the caps of the courts before this one. With caps of 100 and
                // 200, the third court may need at most 300 trophies, or nobody could get there.
                Expect(court.Trophies <= earned, court, "trophies", $"can't be reached: all courts before it give {earned}");
            }
            earned += court.Cap;
        }
    }

    void CheckWhatCanBeFound()
    {
        foreach (var card in catalogue.Cards)
            Expect(card.Kind is not (CARD_TYPE.NONE or CARD_TYPE.FAST_FOLLOW), card, "", "isn't a kind of card that can be played");

        // An unread court or unread master values could contain the missing item, so nothing is
        // reported as unobtainable unless they were all read.
        if (catalogue.MasterValues is not { } values || !reader.IsRead(values) || !catalogue.Courts.All(reader.IsRead))
            return;
        var found = catalogue.Courts.SelectMany(court => court.Unlocks).Select(item => item.Id)
            .Concat(values.Cards.Select(card => card.Item.Id))
            .Concat(values.Balls.Select(ball => ball.Id))
            .ToHashSet();
        foreach (var card in catalogue.Cards)
            Expect(found.Contains(card.Id), card, "", "can't be found: no court unlocks it");
        // Unlike a card, a ball needs no court if it has copies for sale.
        foreach (var ball in catalogue.Balls)
            Expect(found.Contains(ball.Id) || ball.Copies.Count > 0, ball, "", "can't be obtained: no court unlocks it, and it isn't sold");
    }

    /// <summary>Checks that the cards which a court's boxes guarantee can be found on that court.</summary>
    void CheckPromisedCards()
    {
        // The check follows the links from courts to cards and boxes, so the courts must be fully
        // read, and the cards' rarities must be known.
        if (!catalogue.Courts.All(reader.IsFullyRead) || !catalogue.Cards.All(reader.IsRead))
            return;
        // Grows from court to court and is never emptied: a rarity that an earlier court unlocks
        // also counts for the later ones.
        var found = new HashSet<string>();
        foreach (var court in catalogue.Courts)
        {
            found.UnionWith(court.Unlocks.Select(item => item.Value).OfType<Card>().Select(card => card.Rarity.Id));
            // The numbers of sure cards belong to the rarities by position. With [0, 2], the box
            // promises two cards of the second rarity and none of the first.
            foreach (var box in court.Boxes)
                foreach (var (rarity, _) in catalogue.CardRarities.Zip(box.Value.SureCards).Where(promise => promise.Second > 0))
                    Expect(found.Contains(rarity.Id), court, "boxes",
                        $"contain \"{box}\" with a {rarity.Id} card, but none can be found here");
        }
    }

    void CheckBots()
    {
        // The first court unlocks the fewest cards, as later courts only add to them, so a
        // load-out that works there has a card everywhere.
        if (catalogue.Courts.FirstOrDefault() is not { } first || !reader.IsFullyRead(first))
            return;
        foreach (var loadOut in catalogue.LoadOuts.Where(reader.IsFullyRead))
        {
            var cards = loadOut.Cards.Select(rarity => rarity.Id).ToHashSet();
            var balls = loadOut.Balls.Select(rarity => rarity.Id).ToHashSet();
            Expect(first.Unlocks.Any(item => item.Value is Card card && cards.Contains(card.Rarity.Id)),
                loadOut, "cards", "leave its bots without a card on the first court");
            // Balls are looked up in the whole catalogue and not by court. A ball whose rarity
            // couldn't be read is passed over.
            Expect(catalogue.Balls.Any(ball => ball.Rarity is { } rarity && balls.Contains(rarity.Id)),
                loadOut, "balls", "leave its bots without a ball");
        }
    }

    void CheckLeagues()
    {
        var leagues = catalogue.Leagues;
        Expect(leagues.Count <= 9, nameof(GameCatalogue.Leagues), "must not have more than nine leagues");
        // The checks of the first and last league need at least one. If there is just one, it is
        // both, so neither its "down" nor its "up" may be other than 0.
        if (leagues.Count == 0)
            return;
        Expect(leagues[0].Down == 0, leagues[0], "down", "must be 0: there is no league below");
        Expect(leagues[^1].Up == 0, leagues[^1], "up", "must be 0: there is no league above");
    }

    /// <summary>
    /// Checks that each challenge's stage belongs to a court, that no quest bucket or store shelf is empty, and that there are 12 months.
    /// </summary>
    void CheckPlaces()
    {
        // This fault and the next are noted on an entry, not on a file, so the reader wouldn't
        // drop them if the other table was lost. That's why the condition asks for it first.
        foreach (var challenge in catalogue.Challenges.Where(reader.IsRead))
            Expect(IsLost(nameof(GameCatalogue.Courts)) || catalogue.Courts.Any(court => court.Stage?.Id == challenge.Stage.Id),
                challenge, "stage", "doesn't belong to any court, so nobody could play the challenge");
        foreach (var bucket in catalogue.QuestBuckets)
            Expect(IsLost(nameof(GameCatalogue.Quests)) || catalogue.Quests.Any(quest => quest.Bucket?.Id == bucket.Id),
                bucket, "", "has no quests");
        // No question about a lost file is needed here, because a fault noted on the file itself
        // is dropped in that case.
        foreach (var shelf in Enum.GetValues<Shelf>())
            Expect(catalogue.StoreItems.Any(item => item.Shelf == shelf),
                nameof(GameCatalogue.StoreItems), $"leaves the shelf for {shelf} empty");
        Expect(catalogue.Calendar.Count == 12, nameof(GameCatalogue.Calendar), "must have the twelve months in order");
    }

    bool IsLost(string table) => reader.IsLost(CatalogueReader.FileOf(table));

    /// <summary>
    /// Accepts "o22", but not "22", "O22" or "o".
    /// </summary>
    [GeneratedRegex(@"^o\d+$")]
    private static partial Regex Code();
}
