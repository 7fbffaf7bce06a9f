using Rimvale.Rules.Catalogue;

namespace Rimvale.Bench;

/// <summary>What a year brings to players who win and play more or less, so that everybody who changes a price sees what it does.</summary>
static class EconomyBench
{
    const int Players = 24;

    public static void Run()
    {
        var catalogue = GameCatalogue.Load(Path.Combine(HostOptions.Headless.ContentFolder, "config"));
        var game = RG_VDDataRefiner.RefineArchive(catalogue.ToArchive().Zip);
        Console.WriteLine("Of each kind of player the median. Days on which the courts open; boxes that found no place; days in a row without coins for a match;");
        Console.WriteLine("matches with a better ball; and at the year's end all upgrades, coins, gems, and the days on which coins had no use.");
        Console.WriteLine();
        Console.WriteLine("| Wins | Matches a day | Videos | Courts 2 to 10 open on day | Boxes without a place | Days without coins | With a ball | Upgrades | Coins | Gems | Days without use for coins |");
        Console.WriteLine("|---|---|---|---|---|---|---|---|---|---|---|");
        foreach (var wins in (double[])[0.4, 0.5, 0.6])
            foreach (var matches in (int[])[3, 8, 15])
                foreach (var seesVideos in (bool[])[false, true])
                    Report(new(wins, matches, seesVideos));

        void Report(Habits habits)
        {
            var years = new SimulatedYear[Players];
            Parallel.For(0, Players, seed => years[seed] = new SimulatedYear(catalogue, game, habits, seed).Play());
            var courts = string.Join(' ', Enumerable.Range(1, game.itemListInfo.Count - 1)
                .Select(court => Median(year => court < year.CourtDays.Count ? year.CourtDays[court] : SimulatedYear.Days))
                .Select(static day => day < SimulatedYear.Days ? $"{day}" : "–"));
            Console.WriteLine(
                $"| {habits.Wins:P0} | {habits.Matches} | {(habits.SeesVideos ? "yes" : "no")} | {courts} | {Median(static year => 100.0 * year.LostBoxes / year.WonBoxes):F0} % | {years.Max(static year => year.PoorDaysInRow)} |"
                + $" {Median(static year => 100.0 * year.MatchesWithBall / year.Matches):F0} % | {100 * Median(static year => year.Upgraded):F0} % |"
                + $" {Median(static year => year.Coins):N0} | {Median(static year => year.Gems):N0} | {Median(static year => year.AimlessDays)} |");

            double Median(Func<SimulatedYear, double> of) => years.Select(of).Order().ElementAt(Players / 2);
        }
    }
}
