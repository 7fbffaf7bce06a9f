using System.Text.Json;
using Rimvale.Rules.Cards;
using Rimvale.Rules.Catalogue;

namespace Rimvale.Rules.Tests.Catalogue;

public class ShippedCatalogueTests
{
    [Fact]
    public void The_shipped_catalogue_has_no_faults()
    {
        var (_, faults) = GameCatalogue.Read(Content.Config);

        Assert.Equal([], faults.Select(fault => fault.ToString()));
    }

    [Fact]
    public void The_catalogue_has_a_card_of_every_playable_kind()
    {
        var kinds = GameCatalogue.Load(Content.Config).Cards.Select(card => card.Kind);

        Assert.Equal(Enum.GetValues<CARD_TYPE>().Except([CARD_TYPE.NONE, CARD_TYPE.FAST_FOLLOW]), kinds.Order());
    }

    [Fact]
    public void All_pictures_that_the_catalogue_needs_exist()
    {
        var catalogue = GameCatalogue.Load(Content.Config);
        var art = Path.Combine(Content.Root, "art");

        Assert.All(catalogue.Cards, card => Assert.True(File.Exists(Path.Combine(art, "cards", $"{card.Id}.svg")), card.Id));
        Assert.All(catalogue.Bots.SelectMany(static bot => bot.People), name =>
            Assert.True(File.Exists(Path.Combine(art, "portraits", $"{name.ToLowerInvariant()}.svg")), name));
        Assert.All(catalogue.Balls, ball => Assert.True(File.Exists(Path.Combine(art, "balls", $"{ball.Id}.svg")), ball.Id));
        Assert.All(catalogue.Stages, stage =>
            Assert.True(File.Exists(Path.Combine(art, "home", $"court-{stage.Scenery}.svg")), stage.Scenery));
    }

    [Fact]
    public void All_layers_of_the_stages_have_pictures()
    {
        var art = Path.Combine(Content.Root, "art");

        Assert.All(GameCatalogue.Load(Content.Config).Stages, stage =>
        {
            using var scene = JsonDocument.Parse(File.ReadAllText(Path.Combine(art, "courts", stage.Scenery, "scene.json")));
            var pictures = scene.RootElement.GetProperty("layers").EnumerateArray()
                .Select(layer => layer.GetProperty("picture").GetString()!);
            Assert.All(pictures, picture => Assert.True(File.Exists(Path.Combine(art, $"{picture}.svg")), picture));
        });
    }

    [Fact]
    public void No_deal_costs_more_than_the_same_item_in_the_store()
    {
        var catalogue = GameCatalogue.Load(Content.Config);
        Assert.All(catalogue.DailyDeals.Paid.Where(static deal => deal.Ball is not null), deal =>
        {
            var last = deal.Cost + deal.Rise * (deal.Purchases - 1);
            var shelf = catalogue.Balls.Where(ball => ball.Rarity.Id == deal.Ball!.Id && !ball.Event).Select(static ball => ball.Copies[0]);
            Assert.All(shelf, offer =>
                Assert.True(offer.Price.Code == deal.Currency && last * offer.Copies <= offer.Price.Count * deal.Copies, deal.Row));
        });
        var purse = catalogue.StoreItems["purse"];
        Assert.All(catalogue.DailyDeals.Paid.Where(static deal => deal.Money?.Id == "coins"), deal =>
            Assert.True(deal.Quantity * purse.Gems > purse.Amount * deal.Cost));
    }

    [Fact]
    public void Each_upgrade_changes_the_displayed_values_of_a_card()
    {
        string[] prices = ["cards", "upgradecost", "effectiveness"];
        foreach (var card in GameCatalogue.Load(Content.Config).Cards)
        {
            var levels = card.LevelData.Select(level => string.Join(' ', level.Where(value => !prices.Contains(value.Key)))).ToList();
            Assert.True(levels.Distinct().Count() == levels.Count, card.Id);
        }
    }

    [Fact]
    public void A_challenge_is_open_on_every_day_of_the_next_ten_years()
    {
        var catalogue = GameCatalogue.Load(Content.Config);
        var (begin, changes) = (new DateTimeOffset(2026, 12, 24, 12, 0, 0, default), new HashSet<DateTimeOffset>());
        for (var now = begin; now < begin.AddYears(10); now = now.AddDays(1))
        {
            var current = catalogue.At(now);
            Assert.Contains(current.Challenges, challenge => challenge.Start <= now && now < challenge.End);
            // The server uses the same catalogue until its next change, so that must lie in the future.
            Assert.True(catalogue.GetNextChange(now) > now);
            changes.Add(catalogue.GetNextChange(now));
        }
        // After each change, games must download the catalogue again. That should happen about twice a week.
        Assert.InRange(changes.Count, 500, 1500);
    }

    [Fact]
    public void Yearly_events_have_the_same_dates_and_appear_in_the_news_each_year()
    {
        var catalogue = GameCatalogue.Load(Content.Config);
        for (var year = 2027; year < 2037; year++)
        {
            var morning = new DateTimeOffset(year, 3, 20, 0, 0, 0, default);
            var (before, spring) = (catalogue.At(morning.AddSeconds(-1)), catalogue.At(morning));
            Assert.Equal(morning, catalogue.GetNextChange(morning.AddSeconds(-1)));
            Assert.Equal((new(year, 3, 20), new(year, 4, 8)),
                (spring.StreakEvents["cow-trail"].FirstDay, spring.StreakEvents["cow-trail"].LastDay));
            Assert.Equal((morning, morning), (spring.Offers["cow-parade"].Start, spring.SaleTimers["cow-parade"].Start));
            Assert.Equal(new(year, 3, 20), spring.News["cow-parade"].Date);
            Assert.DoesNotContain(before.News, note => note.Date.Year == year && note.Id == "cow-parade");
            // The text names the last day.
            Assert.Contains("eighth of April", spring.News["cow-parade"].Text, StringComparison.Ordinal);
        }
    }

    [Fact]
    public void Yearly_entries_that_run_over_the_end_of_February_keep_their_dates_in_leap_years()
    {
        var catalogue = GameCatalogue.Load(Content.Config);
        var (first, last) = (new DateOnly(2027, 2, 20), new DateOnly(2027, 3, 5));
        var (start, end) = (new DateTimeOffset(first, default, default), new DateTimeOffset(last, default, default));
        var changed = catalogue with
        {
            StreakEvents = [catalogue.StreakEvents["cow-trail"] with { FirstDay = first, LastDay = last }],
            SaleTimers = [catalogue.SaleTimers["cow-parade"] with { Start = start, End = end }],
            Offers = [catalogue.Offers["cow-parade"] with { Start = start, End = end }],
        };

        for (var years = 0; years < 6; years++)
        {
            var current = changed.At(start.AddYears(years));
            var (streak, sale, offer) = (current.StreakEvents[0], current.SaleTimers[0], current.Offers[0]);
            Assert.Equal((first.AddYears(years), last.AddYears(years)), (streak.FirstDay, streak.LastDay));
            Assert.Equal((start.AddYears(years), end.AddYears(years)), (sale.Start, sale.End));
            Assert.Equal((start.AddYears(years), end.AddYears(years)), (offer.Start, offer.End));
        }
    }
}
