/*
 * Checks how reports about tutorial lessons change a player's rewards and progress. Each test
 * sends updateTutorialStepsInfoD through the client, one value per request, and then reads the
 * player's state on the server with Look. Progress builds up from one report to the next, so the
 * order of the reports is part of each test.
 */
using Rimvale.Rules;

namespace Rimvale.Server.Tests;

public sealed class LessonsTests : IDisposable
{
    readonly TestServer _server = new();

    public void Dispose() => _server.Dispose();

    [Fact]
    public async Task Tutorial_lessons_give_their_rewards_once()
    {
        var trophies = TestServer.TrophiesPerWin;
        using var client = _server.Connect();
        var player = await client.AddPlayer();
        Assert.Equal("500 coins, 20 gems, 0 trophies, 0 wins, 0 in a row, 0 feather boards", await Describe());

        // The second round sends the same report again, and the totals must stay as they were.
        // Lesson 2 adds 75 coins (500 to 575) and counts as a won match with its trophies.
        for (var time = 0; time < 2; time++)
        {
            await Tell("tutorial_step:2");
            Assert.Equal($"575 coins, 20 gems, {trophies} trophies, 1 wins, 1 in a row, 0 feather boards", await Describe());
        }
        // Step 17 takes one gem (20 to 19) and doesn't count as a match. It is accepted here
        // because it comes between steps 2 and 3; the next test sends it after step 3, where it
        // must change nothing.
        await Tell("tutorial_step:17");
        Assert.Equal($"575 coins, 19 gems, {trophies} trophies, 1 wins, 1 in a row, 0 feather boards", await Describe());
        for (var time = 0; time < 2; time++)
        {
            await Tell("tutorial_step:3");
            Assert.Equal($"725 coins, 19 gems, {2 * trophies} trophies, 2 wins, 2 in a row, 3 feather boards", await Describe());
        }
        Assert.True(await _server.Look(player, static state => state.tutorial.IsFinished(TutorialType.ALL)));

        async Task Tell(string what) =>
            await client.Ask(player, $"{{updateTutorialStepsInfoD({what}){{status}}}}");

        // A player who has no o302 card yet is described with 0 of them, because Find then returns
        // null.
        async Task<string> Describe() => await _server.Look(player, static state =>
            $"{state.profile.scores.coins} coins, {state.profile.scores.cash} gems, {state.profile.scores.trophies} trophies, "
            + $"{state.profile.stats.matches_won} wins, {state.specialStats.main_win_streak_progress} in a row, "
            + $"{state.cards.Find(static card => card.card_id == "o302")?.cards_count ?? 0} feather boards");
    }

    [Fact]
    public async Task Impossible_reports_about_tutorial_lessons_change_nothing()
    {
        using var client = _server.Connect();
        var player = await client.AddPlayer();
        // These reports and the claim come before the state is noted in had, so only the reports
        // in the second loop must change nothing.
        foreach (var told in (string[])["tutorial_step:3", "tutorial_step:2", "tutorial_step:0"]) await Tell(told);
        await client.Ask(player, "{onRewardClaim(slot_id:1,reward_type:0,gems:0){status}}");
        var had = await Describe();
        // The values include negative ones and 2147483647, the largest int, to which nothing can
        // be added without overflow.
        foreach (var told in (string[])
            ["tutorial_step:17", "tutorial_step:22", "tutorial_step:-1", "tutorial_step:2147483647", "powerCardFails:2", "powerCardFails:2",
                "firstOpponentFails:-1", "scoringTimerFails:9"])
            await Tell(told);
        Assert.Equal(had, await Describe());

        async Task Tell(string what) => await client.Ask(player, $"{{updateTutorialStepsInfoD({what}){{status}}}}");

        async Task<string> Describe() =>
            await _server.Look(player, static state => $"{state.profile.scores.coins} {state.profile.scores.cash} {state.tutorial}");
    }

    [Fact]
    public async Task Failing_a_tutorial_lesson_twice_repeats_the_previous_lesson_without_a_second_reward()
    {
        using var client = _server.Connect();
        var player = await client.AddPlayer();
        // The second failure arrives as 0, not as 2. It clears first_opponent, so that lesson 2 is
        // open again.
        foreach (var told in (string[])["tutorial_step:2", "powerCardFails:1", "powerCardFails:0"])
            await client.Ask(player, $"{{updateTutorialStepsInfoD({told}){{status}}}}");
        Assert.Equal((false, 0),
            await _server.Look(player, static state => (state.tutorial.first_opponent, state.tutorial.power_card_fails)));

        // Winning lesson 2 again sets first_opponent, but the coins stay at 500 + 75 = 575 instead
        // of rising to 650.
        await client.Ask(player, "{updateTutorialStepsInfoD(tutorial_step:2){status}}");
        Assert.Equal((true, 575L), await _server.Look(player, static state => (state.tutorial.first_opponent, state.profile.scores.coins)));
    }
}
