/*
 * Checks what the players see on the scoreboard, the clock and the announcements. Most tests skip
 * Begin and run the match for a tenth of a second, which is enough for the HUD to exist, and then
 * call the HUD or the effects manager directly. The others begin a match because they need cards
 * or rounds. Displayed scores are separate from the scores in the match state: they change when an
 * animation delivers its points.
 */
namespace Rimvale.Match.Tests;

public sealed class HUDTests : IDisposable
{
    readonly SimulatedMatch _match = new();

    HUDManager Hud => _match.Driver.hudManager;

    ScoreDisplay Own => Hud.rightScoreDisplay!;

    ScoreDisplay Opponent => Hud.leftScoreDisplay!;

    public void Dispose() => _match.Dispose();

    [Fact]
    public void The_displayed_score_changes_when_the_points_arrive()
    {
        _match.RunFor(0.1f);
        ScoreStep[] steps = [new(1, isMult: false)];
        // Two points and a step that adds one make three. They must still be missing after 0.9
        // seconds and be displayed after 1.2.
        _match.Driver.effectsManager.PlayScoreAnimation(_match.Driver.Own, steps, 2, new(3, 0));
        _match.RunFor(0.9f);
        Assert.Equal((0, false), (Own.GetDisplayedScore(), Own.IsLeading));
        _match.RunFor(0.3f);
        Assert.Equal((3, true, false), (Own.GetDisplayedScore(), Own.IsLeading, Opponent.IsLeading));
        _match.RunFor(0.5f);
        Assert.Equal("3", Own.Plate.scoreLabel.Text);

        _match.Driver.effectsManager.PlayScoreAnimation(_match.Driver.Opponent, [], 3, new(0, 3));
        _match.RunFor(1);
        // At 3 to 3 neither side leads, so the own side loses its lead without losing points.
        Assert.Equal((3, false, false), (Opponent.GetDisplayedScore(), Own.IsLeading, Opponent.IsLeading));
    }

    [Fact]
    public void An_attack_that_changes_the_rules_is_announced_before_other_attacks()
    {
        _match.Begin();
        _match.PlayCard(CARD_TYPE.WINDY, byOpponent: true);
        _match.RunFor(0.5f);
        Assert.Equal("Wind!", Bubble());
        // This attack must replace the wind bubble within a tenth of a second instead of waiting
        // for it to finish.
        var attack = _match.PlayCard(CARD_TYPE.ONLY_BANK_SHOT, byOpponent: true);
        _match.RunFor(0.1f);
        Assert.Equal("Bank shots only", Bubble());
        attack.ForceDispose();
        _match.RunFor(1);
        // The wind bubble doesn't come back when the attack that displaced it is disposed of.
        Assert.Null(Bubble());

        // Returns the title of the first notification, or null while that one is switched off.
        string? Bubble() => Hud.notifications.Object.Children[0] is { IsOn: true } bubble
            ? bubble.Children.First(static it => it.Name == "Title").Get<Label>().Text
            : null;
    }

    [Fact]
    public void Points_that_are_voided_or_collected_by_a_card_are_not_displayed()
    {
        _match.RunFor(0.1f);
        _match.Driver.effectsManager.PlayFailedShotCrossAnimation(_match.Driver.Own, 2);
        // The default last argument marks the difference from the animations whose points do
        // arrive; these two points must not be added to the display.
        _match.Driver.effectsManager.PlayScoreAnimation(_match.Driver.Own, [], 2, default);
        _match.RunFor(2);
        Assert.Equal(0, Own.GetDisplayedScore());
        Assert.Null(_match.Host.Find<ScoreAnimation>());
    }

    [Fact]
    public void A_hidden_score_keeps_counting_and_returns_when_no_card_hides_it()
    {
        _match.RunFor(0.1f);
        // Two increments act like two cards that hide the score at once. The first decrement must
        // leave "00" standing, and only the second reveals the 7 that was set in the meantime.
        Own.Plate.IncrementWildImageMode();
        Own.Plate.IncrementWildImageMode();
        Own.ImmediateSetScore(7);
        _match.RunFor(0.5f);
        Own.Plate.DecrementWildImageMode();
        Assert.Equal("00", Own.Plate.scoreLabel.Text);
        Own.Plate.DecrementWildImageMode();
        Assert.Equal(("7", true), (Own.Plate.scoreLabel.Text, Own.Plate.scoreLabel.IsActiveInHierarchy));
    }

    [Fact]
    public void The_leader_wears_the_crown_except_while_the_score_is_hidden()
    {
        _match.RunFor(0.1f);
        Own.ImmediateSetScore(3);
        Assert.True(Own.IsLeading);
        Own.Plate.IncrementWildImageMode();
        // The crown follows a change of the hidden mode only when the match runs on, so a short
        // run precedes each check.
        _match.RunFor(0.1f);
        Assert.False(Own.IsLeading);
        Own.Plate.DecrementWildImageMode();
        _match.RunFor(0.1f);
        Assert.True(Own.IsLeading);
    }

    /// <summary>
    /// The minutes aren't padded but the seconds are: 125 = 2 * 60 + 5 gives "2:05". Red starts at
    /// exactly 10, and negative times are shown as zero.
    /// </summary>
    [Theory]
    [InlineData(125, "2:05", false)]
    [InlineData(60, "1:00", false)]
    [InlineData(11, "0:11", false)]
    [InlineData(10, "0:10", true)]
    [InlineData(5, "0:05", true)]
    [InlineData(-1, "0:00", true)]
    public void The_clock_shows_minutes_and_seconds_and_turns_red_at_the_end(int time, string text, bool isRed)
    {
        _match.RunFor(0.1f);
        var clock = Hud.scoreBoardTimer!;
        // Starting from 130 makes every case a change of time on a clock that isn't red yet.
        clock.SetTime(130);
        clock.SetTime(time);
        Assert.Equal((text, isRed), (clock.timeTextLabel.Text, clock.IsRed));
        _match.Driver.gameEventManager.RoundDidBegin(1);
        Assert.False(clock.IsRed);
    }

    [Fact]
    public void The_clock_shows_the_duration_of_a_tie_round_during_its_countdown()
    {
        _match.Begin();
        var (clock, state) = (Hud.scoreBoardTimer!, _match.State);
        state.gs.playTime = state.gs.gameDuration;
        _match.RunUntil(() =>
        {
            state.LocalPlayerState.score = state.EnemyPlayerState.score;
            return state.Phase == MatchPhase.TieBreak && _match.Driver.gameStartTimer.Object.IsOn;
        }, atMost: 60);
        _match.RunFor(1);
        // The round's full 15 seconds stand still while the countdown runs, although the previous
        // round ended at zero.
        Assert.Equal(("0:15", false), (clock.timeTextLabel.Text, clock.IsRed));
        _match.RunUntil(() => state.currentTieRound == 1);
        _match.RunFor(0.5f);
        Assert.Equal("0:14", clock.timeTextLabel.Text);
    }

    [Fact]
    public void Each_of_the_last_ten_seconds_ticks_once()
    {
        _match.RunFor(0.1f);
        // Only the first 10, the 9 and the 8 tick. The repeated 10 is silent, and so is the 10
        // after the jump back to 15, which makes three ticks.
        foreach (var time in (int[])[12, 11, 10, 10, 9, 15, 10, 8]) Hud.UpdateTimeLeft(time);
        Assert.Equal(3, _match.Host.Sound.Voices.Count(static voice => Sounds.Tick.Contains(voice.Clip)));
    }
}
