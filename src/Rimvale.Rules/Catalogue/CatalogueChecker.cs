using System.Collections;
using System.Text.RegularExpressions;
using Rimvale.Rules.Cards;

namespace Rimvale.Rules.Catalogue;

/// <summary>
/// The rules that one value alone can't break. An entry that could not be read, or that mentions such a one, is passed over: its own
/// fault is already told.
/// </summary>
sealed partial class CatalogueChecker(GameCatalogue catalogue, CatalogueReader reader)
{
    /// <summary>Codes that the game itself names.</summary>
    static readonly (string Table, string[] Codes)[] Known =
    [
        (nameof(GameCatalogue.Courts), ["o22", "o23"]),
        (nameof(GameCatalogue.Cards), ["o14", "o50", "o204", "o208"]),
        (nameof(GameCatalogue.Balls), ["o82", "o84", "o85"]),
        (nameof(GameCatalogue.Boxes), ["o001", "o002", "o277"]),
        (nameof(GameCatalogue.AimGuides), ["o330"]),
        (nameof(GameCatalogue.CardRarities), ["o5", "o6", "o7", "o283"]),
    ];

    /// <summary>Card kinds that work without a number.</summary>
    static readonly CARD_TYPE[] WithoutValue =
    [
        CARD_TYPE.MULTIPLIER, CARD_TYPE.FREE_ZONE, CARD_TYPE.CLEAN_SHOT, CARD_TYPE.BACKBOARD_GONE, CARD_TYPE.ONLY_BANK_SHOT, CARD_TYPE.HIDE_SCORE,
        CARD_TYPE.VAMPIRE_BUCKETS, CARD_TYPE.STREAK_ONLY, CARD_TYPE.SAME_SPOT, CARD_TYPE.SOFT_BACKBOARD, CARD_TYPE.CLUBBING,
        CARD_TYPE.STREAK_MULTIPLIER, CARD_TYPE.RAINBOWS, CARD_TYPE.CLEAN_SHOTS_ONLY,
    ];

    /// <summary>Upper ends of the bands that lucky deals are drawn from.</summary>
    static readonly int[] Tiers = [80, 95, 98, 99, 100];

    static readonly string[] Moments =
    [
        "aimAssistSnap", "aimAssistTurnGreenNoSnap", "matchStartCountdown", "endOfGameCountDown", "pointsDrained", "pointsVoided", "onePointer",
        "twoPointer", "threePointer", "pointModifier", "pointMultiplier", "cardOrBallUpgraded", "storePurchase", "adRewardGranted", "gachaBoxOpening",
    ];

    public static void Check(GameCatalogue catalogue, CatalogueReader reader)
    {
        var checker = new CatalogueChecker(catalogue, reader);
        checker.CheckCodes();
        checker.CheckCourts();
        checker.CheckCollection();
        checker.CheckBoxes();
        checker.CheckBots();
        checker.CheckCompetition();
        checker.CheckEngagement();
        checker.CheckStore();
        checker.CheckSettings();
    }

    void Expect(bool right, Entry entry, string key, string problem)
    {
        if (!right)
            reader.Note(entry, key, problem);
    }

    IEnumerable<T> Sound<T>(IEnumerable<T> entries) where T : Entry => entries.Where(reader.IsSound);

    /// <summary>The single record of a file, when it could be read.</summary>
    IEnumerable<T> One<T>(T? record) where T : Entry => record is not null && reader.IsSound(record) ? [record] : [];

    bool AllRead<T>(Table<T> table) where T : Entry => table.Count > 0 && table.All(reader.IsRead);

    /// <summary>Every entry with the one before it.</summary>
    IEnumerable<(T Before, T Entry)> Pairs<T>(Table<T> table) where T : Entry => Sound(table).Zip(Sound(table).Skip(1));

    void CheckCodes()
    {
        foreach (var property in typeof(GameCatalogue).GetProperties().Where(property => property.CanWrite))
            if (property.GetValue(catalogue) is IEnumerable entries)
            {
                var codes = new Dictionary<string, Coded>();
                foreach (var entry in entries.OfType<Coded>().Where(entry => entry.Code is not null))
                {
                    Expect(Code().IsMatch(entry.Code), entry, "code", "must be \"o\" and a number");
                    if (!codes.TryAdd(entry.Code, entry))
                        reader.Note(entry, "code", $"is also the code of \"{codes[entry.Code].Id}\"");
                }
                foreach (var code in Known.FirstOrDefault(known => known.Table == property.Name).Codes ?? [])
                    if (codes.Count > 0 && !codes.ContainsKey(code))
                        reader.Note(CatalogueReader.FileOf(property.Name), $"needs an entry with the code {code}, which the game names");
            }

        foreach (var twins in catalogue.Cards.Concat<Item>(catalogue.Balls).Concat(catalogue.Boxes).GroupBy(item => item.Id).Where(items => items.Count() > 1))
            reader.Note(twins.Last(), "", "is also the name of something else that can be won");
    }

    void CheckCourts()
    {
        var courts = catalogue.Courts;
        if (courts.FirstOrDefault() is { Code: not null } first)
            Expect(first is { Code: "o22", Trophies: 0 }, first, "", "the first court must be open to everybody and have the code o22");
        foreach (var (before, court) in Pairs(courts))
        {
            Expect(court.Trophies > before.Trophies, court, "trophies", $"must be more than the {before.Trophies} of \"{before.Id}\"");
            Expect(court.Fee > before.Fee, court, "fee", $"must be more than the {before.Fee} of \"{before.Id}\"");
        }
        if (AllRead(courts))
            foreach (var court in courts)
            {
                var earned = courts.Take(court.Position - 1).Sum(other => other.Cap);
                Expect(earned >= court.Trophies, court, "trophies", $"can't be reached: all courts before it give {earned}");
            }
        foreach (var court in Sound(courts))
        {
            Expect(court.Time > TimeSpan.Zero, court, "time", "must be longer than nothing");
            Expect(court.Win > 0 && court.Cap >= court.Win, court, "cap", "must allow at least one win");
            Expect(court.Boxes.Select(box => box.Id).ToHashSet().SetEquals(court.BoxCycle.Value.Boxes.Select(box => box.Id)),
                court, "boxes", $"must be those of the cycle \"{court.BoxCycle}\"");
        }

        foreach (var stage in Sound(catalogue.Stages))
            Expect(stage.Lowest < stage.Highest, stage, "lowest", "must lie below the highest");
        foreach (var area in Sound(catalogue.SpawnAreas))
        {
            Expect(area.Zones.Zip(area.Zones.Skip(1)).All(pair => pair.First < pair.Second), area, "zones", "must rise");
            Expect(area.Boxes.Sum(box => box.Weight) > 0, area, "boxes", "weigh nothing: no ball would appear");
            foreach (var box in area.Boxes)
            {
                Expect(box.Left < box.Right, box, "x", "must go from left to right");
                Expect(box.Bottom < box.Top, box, "y", "must go from bottom to top");
                Expect(box.Left >= area.Zones[0] && box.Right <= area.Zones[3], box, "x", "lies outside the zones");
            }
        }
        foreach (var rules in Sound(catalogue.MatchMaking))
            for (var band = 0; band < rules.Bands.Count; band++)
                Expect(rules.Bands[band].From == (band == 0 ? 0 : rules.Bands[band - 1].To), rules.Bands[band], "from", "must go on where the band before it ends");
    }

    void CheckCollection()
    {
        foreach (var rarity in Sound(catalogue.CardRarities))
        {
            Expect(rarity.Copies.Count == rarity.Coins.Count, rarity, "coins", "must have as many levels as the copies");
            Expect(Rises(rarity.Copies), rarity, "copies", "make a level cheaper than the one before it");
            Expect(Rises(rarity.Coins), rarity, "coins", "make a level cheaper than the one before it");
        }

        foreach (var card in catalogue.Cards)
            Expect(card.Kind is not (CARD_TYPE.NONE or CARD_TYPE.FAST_FOLLOW), card, "", "is no card kind that can be played");
        foreach (var card in Sound(catalogue.Cards))
        {
            var rarity = card.Rarity.Value;
            Expect(card.Levels <= Math.Min(rarity.Copies.Count, rarity.Coins.Count), card, "levels", $"has more levels than \"{rarity.Id}\" has prices");
            Expect(card.Value is not null || WithoutValue.Contains(card.Kind), card, "value", "is missing: this kind does nothing without it");
            foreach (var (key, curve, whole) in Curves(card))
            {
                Expect(curve.Fits(card.Levels), card, key, $"must have one number, two, or one for each of the {card.Levels} levels");
                Expect(!whole || curve.Points.All(decimal.IsInteger), card, key, "must be whole points");
            }
            Expect(card.OwnZones is null || SumsUp(card.OwnZones), card, "ownZones", "must add up to 1");
            Expect(card.OpponentZones is null || SumsUp(card.OpponentZones), card, "opponentZones", "must add up to 1");
        }
        foreach (var ball in Sound(catalogue.Balls))
        {
            Expect(ball.Zones.Sum() == 100, ball, "zones", "must add up to 100");
            foreach (var offer in ball.Copies)
                ExpectMoney(offer, "price", offer.Price);
        }
        foreach (var timer in Sound(catalogue.SaleTimers))
            Expect(timer.Start < timer.End, timer, "end", "must come after the start");

        if (AllRead(catalogue.Courts) && catalogue.MasterValues is { } values && reader.IsRead(values))
        {
            var found = catalogue.Courts.SelectMany(court => court.Unlocks).Select(item => item.Id)
                .Concat(values.Cards.Select(card => card.Item.Id)).Concat(values.Balls.Select(ball => ball.Id)).ToHashSet();
            foreach (var card in Sound(catalogue.Cards))
                Expect(found.Contains(card.Id), card, "", "can't be found: no court unlocks it");
            foreach (var ball in Sound(catalogue.Balls))
                Expect(found.Contains(ball.Id) || ball.Event || ball.Copies.Count > 0, ball, "", "can't be had: no court unlocks it and no coin buys it");
        }

        static bool Rises(IReadOnlyList<int> costs) => costs.Zip(costs.Skip(1)).All(pair => pair.First <= pair.Second);
        static bool SumsUp(IReadOnlyList<Curve> zones) => Math.Abs(zones.Sum(zone => zone.Points[0]) - 1) < 0.02m && Math.Abs(zones.Sum(zone => zone.Points[^1]) - 1) < 0.02m;
    }

    static IEnumerable<(string Key, Curve Curve, bool Whole)> Curves(Card card) =>
        from property in typeof(Card).GetProperties()
        where property.PropertyType == typeof(Curve)
        let curve = (Curve?)property.GetValue(card)
        where curve is not null
        let whole = property.Name is nameof(Card.CleanShots) or nameof(Card.BankShots) or nameof(Card.Baskets) or nameof(Card.Times) or nameof(Card.Drain) or nameof(Card.Loss)
        select (CatalogueReader.Cased(property.Name), curve, whole);

    void CheckBoxes()
    {
        foreach (var box in Sound(catalogue.Boxes))
        {
            Expect(box.Cards.Count == 0 || box.CardOdds.Sum() == 100, box, "cardOdds", "must add up to 100");
            Expect(box.Balls.Count == 0 || box.BallOdds.Sum() == 100, box, "ballOdds", "must add up to 100");
            Expect(box.Cards.All(cards => cards.Low >= box.SureCards.Sum()), box, "sureCards", "are more than the box may hold");
            Expect(box.Balls.All(balls => balls.Low >= box.SureBalls.Sum()), box, "sureBalls", "are more than the box may hold");
        }
        foreach (var box in Sound(catalogue.BoxCycles).SelectMany(cycle => cycle.Boxes).Select(box => box.Value).Distinct())
            Expect(box.OpensIn > TimeSpan.Zero, box, "opensIn", "must be given: matches bring this box");
    }

    void CheckBots()
    {
        foreach (var id in new[] { "easy1", "tutorial_match1" })
            if (catalogue.Bots.Count > 0 && !catalogue.Bots.Contains(id))
                reader.Note(CatalogueReader.FileOf(nameof(GameCatalogue.Bots)), $"needs an entry \"{id}\", which the game names");
        foreach (var bot in Sound(catalogue.Bots))
        {
            Expect(bot.From <= bot.To, bot, "from", "must not be above \"to\"");
            Expect(bot.AtLeast <= bot.AtMost, bot, "atLeast", "must not be above \"atMost\"");
            Expect(bot.ThrowsAfter <= bot.ThrowsBefore, bot, "throwsAfter", "must not be above \"throwsBefore\"");
        }
        if (catalogue.Courts.FirstOrDefault(reader.IsSound) is { } first)
            foreach (var loadOut in Sound(catalogue.LoadOuts))
            {
                var rarities = loadOut.Cards.Select(rarity => rarity.Id).ToHashSet();
                Expect(first.Unlocks.Any(item => item.Value is Card card && rarities.Contains(card.Rarity.Id)), loadOut, "cards", "leave its bots without a card on the first court");
                Expect(catalogue.Balls.Any(ball => loadOut.Balls.Any(rarity => rarity.Id == ball.Rarity?.Id)), loadOut, "balls", "leave its bots without a ball");
            }
    }

    void CheckCompetition()
    {
        if (catalogue.Leagues.Count > 9)
            reader.Note(catalogue.Leagues[9], "", "is one too many: the game can tell nine leagues apart");
        foreach (var league in Sound(catalogue.Leagues))
        {
            Expect(league.Up + league.Down <= 100, league, "down", "leaves players who move up and down at once");
            Expect(league.Position > 1 || league.Down == 0, league, "down", "must be 0: there is no league below");
            Expect(league.Position < catalogue.Leagues.Count || league.Up == 0, league, "up", "must be 0: there is no league above");
            Expect(league.Bots < league.Players, league, "bots", "leave no place for players");
            Expect(league.BestBots.Append(league.BotPoints.High).Zip(league.BestBots.Skip(1).Append(league.BotPoints.High)).All(pair => pair.First >= pair.Second),
                league, "bestBots", "must fall from place to place, down to the other bots' points");
        }
        foreach (var tournament in One(catalogue.Tournament))
            for (var round = 0; round < tournament.Rounds.Count; round++)
            {
                var (start, end) = (tournament.Rounds[round].Start, tournament.Rounds[round].End);
                Expect(start < end, tournament.Rounds[round], "end", "must come after the start");
                Expect(round == 0 || tournament.Rounds[round - 1].End <= start, tournament.Rounds[round], "start", "must not come before the last round's end");
            }
    }

    void CheckEngagement()
    {
        foreach (var step in Sound(catalogue.WinStreaks).SelectMany(streak => streak.Steps))
            Expect(step.Reward is null || step.Reward.Item.Value is Currency or Box, step, "reward", "must be coins, gems or a box");
        foreach (var streakEvent in Sound(catalogue.StreakEvents))
            Expect(streakEvent.FirstDay <= streakEvent.LastDay, streakEvent, "lastDay", "must not come before the first");
        foreach (var challenge in Sound(catalogue.Challenges))
        {
            Expect(challenge.Start < challenge.End, challenge, "end", "must come after the start");
            Expect(catalogue.Courts.Any(court => court.Stage?.Id == challenge.Stage.Id), challenge, "stage", "belongs to no court, so that nobody could play here");
            foreach (var part in challenge.Parts)
            {
                Expect(part.Cards.Count == part.Levels.Count, part, "levels", "must be as many as the cards");
                foreach (var (card, level) in part.Cards.Zip(part.Levels))
                    Expect(level <= card.Value.Levels, part, "levels", $"go beyond the last level of \"{card}\"");
                Expect(part.Milestone is null or > 0 && (part.Milestone ?? 1) <= challenge.Milestones.Count, part, "milestone", "is the number of no milestone");
            }
            foreach (var (before, milestone) in challenge.Milestones.Zip(challenge.Milestones.Skip(1)))
                Expect(before.Points < milestone.Points, milestone, "points", "must be more than those of the milestone before it");
        }
        if (catalogue.Calendar.Count is var months and not 12)
            reader.Note(CatalogueReader.FileOf(nameof(GameCatalogue.Calendar)), $"must have the twelve months in order, not {months}");

        foreach (var quest in Sound(catalogue.Quests))
        {
            Expect(quest.Goal.Fits(10), quest, "goal", "must have one number, two, or one for each of ten courts");
            Expect(quest.Goal.Points.All(point => point >= 1 && decimal.IsInteger(point)), quest, "goal", "must be whole numbers from 1");
            Expect(quest.Item is null || quest.Zone is null, quest, "zone", "can't be asked for together with an item");
            Expect(quest.After is null || quest.After.Value.Position < quest.Position && quest.After.Value.Bucket.Id == quest.Bucket.Id,
                quest, "after", "must be an earlier quest of the same bucket");
        }
        foreach (var bucket in Sound(catalogue.QuestBuckets))
            Expect(catalogue.Quests.Any(quest => quest.Bucket?.Id == bucket.Id), bucket, "", "has no quests");
        foreach (var schedule in Sound(catalogue.QuestSchedules))
            Expect(schedule.Start is null == schedule.End is null && !(schedule.Start >= schedule.End), schedule, "end", "must come after the start");
    }

    void CheckStore()
    {
        foreach (var item in Sound(catalogue.StoreItems))
            Expect(item.Shelf == item.Gives.Item.Value switch { Box => Shelf.Boxes, Currency { Id: "gems" } => Shelf.Gems, Currency => Shelf.Coins, _ => (Shelf?)null },
                item, "shelf", $"is not where {item.Gives.Item} stand");
        foreach (var shelf in Enum.GetValues<Shelf>())
            if (catalogue.StoreItems.Count > 0 && catalogue.StoreItems.All(item => item.Shelf != shelf))
                reader.Note(CatalogueReader.FileOf(nameof(GameCatalogue.StoreItems)), $"leaves the shelf \"{shelf.ToString().ToLowerInvariant()}\" empty");
        foreach (var offer in Sound(catalogue.Offers))
        {
            ExpectMoney(offer, "price", offer.Price);
            Expect(!(offer.Start >= offer.End), offer, "end", "must come after the start");
        }
        foreach (var deals in One(catalogue.DailyDeals))
        {
            foreach (var thing in deals.Paid.Concat<DealThing>(deals.FirstDays).Concat(deals.Later))
                Expect(new object?[] { thing.Card, thing.Ball, thing.Money }.Count(named => named is not null) == 1, thing, "", "must name one of card, ball and money");
            foreach (var deal in deals.Paid)
                ExpectMoney(deal, "price", deal.Price);
            foreach (var deal in deals.Later)
                Expect(Tiers.Contains(deal.Tier), deal, "tier", "must be 80, 95, 98, 99 or 100");
            Expect(Tiers.All(tier => deals.Later.Any(deal => deal.Tier == tier)), deals, "later", "must have a deal for every tier, or some days have none");
        }
    }

    void CheckSettings()
    {
        foreach (var guide in Sound(catalogue.AimGuides))
        {
            Expect(!(guide.FromAngle >= guide.ToAngle), guide, "fromAngle", "must be below \"toAngle\"");
            Expect(!(guide.FromHeight >= guide.ToHeight), guide, "fromHeight", "must be below \"toHeight\"");
        }
        foreach (var aim in One(catalogue.Aim))
        {
            Expect(aim.SlowestThrow < aim.FastestThrow, aim, "slowestThrow", "must be below the fastest");
            Expect(aim.BarFrom < aim.BarTo, aim, "barFrom", "must be below \"barTo\"");
        }
        foreach (var haptics in One(catalogue.Haptics))
            foreach (var moment in haptics.Moments.Keys.Except(Moments))
                reader.Note(haptics, $"moments.{moment}", "is no moment that the game marks");
        foreach (var values in One(catalogue.MasterValues))
        {
            Expect(values.TutorialLowest < values.TutorialHighest, values, "tutorialLowest", "must lie below the highest");
            Expect(values.LessonBoxes.Select(box => box.Value.Code).SequenceEqual(["o001", "o002"]), values, "lessonBoxes", "must be the boxes o001 and o002");
            foreach (var card in values.Cards)
                Expect(card.Item.Value is Card, values, "cards", $"can't hold \"{card.Item}\"");
        }
    }

    void ExpectMoney(Entry entry, string key, ItemCount price) => Expect(price.Item.Value is Currency, entry, key, "must be coins or gems");

    [GeneratedRegex(@"^o\d+$")]
    private static partial Regex Code();
}
