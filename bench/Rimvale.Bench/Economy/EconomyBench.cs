/*
 * Prints a Markdown table with one row for each combination of matches a day, share of wins, and
 * videos or none, 18 in all. For a row, Report plays 24 simulated years in parallel and reduces
 * them to medians through Over and Median. Players who watch videos are simulated a second time
 * with videos for gems, which fills two more columns. The configuration is loaded once and shared
 * by all years.
 */
using Rimvale.Rules.Catalogue;

namespace Rimvale.Bench;

/// <summary>
/// A simulation of a year for players who play and win more or less often. It shows what a change of prices or rewards does. Its table
/// belongs in content/config/README.md.
/// </summary>
static class EconomyBench
{
    /// <summary>
    /// The seeds are 0 to 23, so each kind of player meets the same seeds and a change in the table
    /// comes from the rules or the configuration.
    /// </summary>
    const int Players = 24;

    /// <summary>Leaves processor cores to other programs.</summary>
    static readonly ParallelOptions Threads = new() { MaxDegreeOfParallelism = 3 };

    public static void Run()
    {
        var catalogue = GameCatalogue.Load(Path.Combine(HostOptions.Headless.ContentFolder, "config"));
        var game = RG_VDDataRefiner.RefineArchive(catalogue.ToArchive().Zip);
        Console.WriteLine(
            $"The median of each kind of player. There are {game.cardModelInfo.Sum(static card => card.cardUpgradeModels.Count - 1)} upgrades.");
        Console.WriteLine();
        Console.WriteLine(
            "| Matches a day, wins | Videos | Courts 2 to 10 open on day | Boxes without a slot | Days without coins | With a ball | Upgrades on day 7 / 31 / 91 / 181 / 365 | with videos for gems | Upgrades a week on day 31 / 91 / 181 / 271 / 365 | with videos for gems | Coins in fees | Gems | Days without use for coins |");
        // The header, this line and the row in Report must keep the same 13 columns.
        Console.WriteLine("|---|---|---|---|---|---|---|---|---|---|---|---|---|");
        foreach (var matches in (int[])[3, 10, 30])
            foreach (var wins in (double[])[0.4, 0.55, 0.7])
                foreach (var seesVideos in (bool[])[false, true])
                    Report(new(wins, matches, seesVideos));

        void Report(Habits habits)
        {
            var years = Play(habits);
            // Stays null for players without videos, and Over then leaves the cells empty.
            var withFilms = habits.SeesVideos ? Play(habits with { SeesFilmsForGems = true }) : null;
            // Starts at 1 because the first court is open from day 0. A court that a player never
            // opened counts as day 365, so a dash appears once at least 12 of the 24 never opened
            // it.
            var courts = string.Join(' ', Enumerable.Range(1, game.itemListInfo.Count - 1)
                .Select(court => Median(years, year => court < year.CourtDays.Count ? year.CourtDays[court] : SimulatedYear.Days))
                .Select(static day => day < SimulatedYear.Days ? $"{day}" : "–"));
            // The days without coins are the worst case of all players, not a median.
            Console.WriteLine(
                $"| {habits.Matches}, {habits.Wins:P0} | {(habits.SeesVideos ? "yes" : "no")} | {courts} | {Median(years, static year => 100.0 * year.LostBoxes / year.WonBoxes):F0} % | {years.Max(static year => year.PoorDaysInRow)} |"
                + $" {Median(years, static year => 100.0 * year.MatchesWithBall / year.Matches):F0} % | {Upgrades(years)} | {Upgrades(withFilms)} | {Pace(years)} | {Pace(withFilms)} |"
                + $" {Median(years, static year => year.Coins / year.Newest.Cost[0].Coins):N0} | {Median(years, static year => year.Gems):N0} | {Median(years, static year => year.AimlessDays)} |");
        }

        SimulatedYear[] Play(Habits habits)
        {
            var years = new SimulatedYear[Players];
            // Each year writes only its own element, so no lock is needed. The catalogue and the
            // game are shared between threads, so a year must not change them.
            Parallel.For(0, Players, Threads, seed => years[seed] = new SimulatedYear(catalogue, game, habits, seed).Play());
            return years;
        }
    }

    static string Upgrades(SimulatedYear[]? years) => Over(years, [7, 31, 91, 181, 365], static (year, day) => year.GetUpgrades(day));

    /// <summary>
    /// The first day is 31 because each value looks back 28 days: day 31 covers the upgrades of
    /// days 4 to 31.
    /// </summary>
    static string Pace(SimulatedYear[]? years) => Over(years, [31, 91, 181, 271, 365], static (year, day) => year.GetUpgradesAWeek(day));

    static string Over(SimulatedYear[]? years, int[] days, Func<SimulatedYear, int, double> of) =>
        years is null ? "" : string.Join(" / ", days.Select(day => $"{Median(years, year => of(year, day)):F0}"));

    /// <summary>
    /// Takes the upper of the two middle values when the count is even, here the 13th of 24. An
    /// empty array would throw.
    /// </summary>
    static double Median(SimulatedYear[] years, Func<SimulatedYear, double> of) => years.Select(of).Order().ElementAt(years.Length / 2);
}
