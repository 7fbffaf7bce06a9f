/*
 * Lets two complete games play each other over a simulated connection and checks that they agree
 * on results, scores, cancelled cards, clocks and ball flights. A test sets the delay, loss or
 * interruption on a LiveDuel and moves both games on with RunUntil, whose condition some tests
 * also use to take samples along the way. Each game sees its own player as Own and the other as
 * Opponent, so anything compared across the games must first be brought to one point of view.
 */
namespace Rimvale.Match.Tests;

/// <summary>Matches between two games, with random cards. `bench … live` plays hundreds of them.</summary>
public class LiveDuelTests
{
    [Theory]
    [InlineData(1, true, 0, 0, 0)]
    [InlineData(2, false, 0.08f, 0.03f, 0.05f)]
    [InlineData(3, false, 0.25f, 0.1f, 0.05f)]
    public void The_games_of_both_players_report_the_same_match(int seed, bool hasRope, float delay, float jitter, float loss)
    {
        using var duel = new LiveDuel(seed, hasRope: hasRope) { Delay = delay, Jitter = jitter, Loss = loss };
        duel.RunUntil(() => duel.IsOver);
        var (one, other) = duel.Reports;
        Assert.Equal(one, other);
        // At most one distinct score may have been seen; an empty list passes as well.
        Assert.True(duel.SeenScores.Distinct().Count() <= 1);
        Assert.All(duel.Players, static player => Assert.NotEmpty(player.Driver.matchLog!.data.generalData.usedEnemyCards));
    }

    [Theory]
    [InlineData(0.05f)]
    [InlineData(0.3f)]
    public void The_games_of_both_players_cancel_the_same_attacks(float delay)
    {
        const int Matches = 3;
        CARD_TYPE[] kinds = [CARD_TYPE.ATTACK_COUNTER, CARD_TYPE.WINDY, CARD_TYPE.LOADING, CARD_TYPE.STREAK_ONLY];
        var count = 0;
        for (var seed = 0; seed < Matches; seed++)
        {
            using var duel = new LiveDuel(seed, duration: 25, hasRope: false, kinds, hurry: 0.3f) { Delay = delay };
            // ToArray makes the subscriptions happen now, before the duel runs. A lazy sequence
            // would call Watch only when it is read, after the events are over, and again on each
            // reading.
            var seen = duel.Players.Select(static (player, i) => Watch(player.Driver, i == 0)).ToArray();
            duel.RunUntil(() => duel.IsOver);
            // The lists are sorted because a delayed message can make the two games notice the
            // same cancellations in a different order.
            Assert.Equal(seen[0].Order(), seen[1].Order());
            Assert.Equal(duel.Reports.Item1, duel.Reports.Item2);
            count += seen[0].Count;
        }
        // Two empty lists are equal too, so the test also requires at least four cancelled cards
        // over the three matches.
        Assert.True(count > Matches);

        // The first player's cards are the opponent's cards in the second player's game.
        static List<string> Watch(GameManager match, bool isFirst)
        {
            List<string> seen = [];
            match.gameEventManager.OnCardActivated.Add(Note);
            match.gameEventManager.OnCardDeactivated.Add(Note);
            return seen;

            // Notes cancelled cards only, and none while the game is ending. A card of the first
            // player is own in the first game (true == true) and the opponent's in the second
            // (false == false), so both write "True" for it.
            void Note(Card card)
            {
                if (card.isCardCancelled && !match.gsm.IsGameEnding())
                    seen.Add($"{card.Side.IsOwn == isFirst} {card.GetUniqueCardId()} {card.cardType}");
            }
        }
    }

    [Fact]
    public void The_games_of_both_players_pause_while_a_connection_is_lost_and_then_go_on()
    {
        using var duel = new LiveDuel(seed: 4, hasRope: false) { Delay = 0.08f };
        duel.RunUntil(() => duel.Now > 15);
        // Cuts off the first player. The three seconds that follow give both games time to notice
        // before their clocks are read.
        duel.CutOff = 0;
        duel.RunUntil(() => duel.Now > 18);
        var times = PlayTimes();
        duel.RunUntil(() => duel.Now > 21);
        Assert.Equal(times, PlayTimes());
        // The player without a connection is told that the game is connecting, the other that the
        // opponent is away. Trailing dots are trimmed, so their number doesn't matter.
        Assert.Equal(["Connecting", " is away"],
            duel.Players.Select(static player => player.Host.Scenes.Open[0].Root.Find("Wait/Board")!.Texts()[1].TrimEnd('.')));

        duel.CutOff = null;
        duel.RunUntil(() => duel.Now > 23);
        // Two seconds have passed since the connection came back, and the clocks must have gained
        // more than one, which leaves some time for resuming.
        Assert.All(PlayTimes().Zip(times), static it => Assert.True(it.First > it.Second + 1));
        duel.RunUntil(() => duel.IsOver);
        Assert.Equal(duel.Reports.Item1, duel.Reports.Item2);

        float[] PlayTimes() => [.. duel.Players.Select(static player => player.State.GetPlayTime())];
    }

    [Fact]
    public void A_game_that_freezes_again_and_again_catches_up_with_the_opponents_game()
    {
        using var duel = new LiveDuel(seed: 7, duration: 60, hasRope: false) { Delay = 0.08f };
        duel.RunUntil(() => duel.Players.All(static player => player.State.didBeginGame));
        // Each turn freezes the first game for 12 seconds and gives it only 6 to recover, so any
        // lag that remains would add up over three turns.
        for (var time = 0; time < 3; time++)
        {
            duel.Frozen = 0;
            Run(12);
            duel.Frozen = null;
            Run(6);
        }
        Assert.Equal(duel.Players[1].State.GetPlayTime(), duel.Players[0].State.GetPlayTime(), 0.5f);

        void Run(double seconds)
        {
            var end = duel.Now + seconds;
            duel.RunUntil(() => duel.Now >= end);
        }
    }

    [Fact]
    public void A_player_who_stays_away_loses_and_both_games_show_the_same_score()
    {
        using var duel = new LiveDuel(seed: 5, hasRope: false) { Delay = 0.2f };
        // The last points haven't reached the opponent's game yet.
        duel.RunUntil(() => duel.Now > 10 && duel.Players[0].State.EnemyPlayerState.score < duel.Players[1].State.LocalPlayerState.score);
        // Leaving at this moment means that the winner's game must still learn of points that were
        // on their way when the connection ended.
        duel.Leave(player: 1);
        duel.RunUntil(() => duel.IsOver, atMost: 1);
        Assert.EndsWith("first wins, 0 tie rounds, somebody left", duel.Reports.Item1);
        Assert.Equal(duel.Reports.Item1, duel.Reports.Item2);
        // The reports can agree while the screens still show old numbers, so the displays get five
        // seconds to reach the scores. The pattern doesn't match while a display is null.
        duel.RunUntil(() => duel.Players.All(static player =>
            player.Driver.hudManager is { rightScoreDisplay: { } own, leftScoreDisplay: { } opponents }
            && own.GetDisplayedScore() == player.State.LocalPlayerState.score
            && opponents.GetDisplayedScore() == player.State.EnemyPlayerState.score), atMost: 5);
    }

    /// <param name="isOldVersion">Whether the opponent plays version 1.1.0.</param>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_ball_that_must_bounce_off_the_floor_flies_the_same_way_in_both_games(bool isOldVersion)
    {
        using var duel = new LiveDuel(seed: 1, hasRope: false, kinds: [CARD_TYPE.BOUNCE_SHOT]);
        (duel.Delay, duel.IsOldVersion) = (0.08f, isOldVersion);
        var (thrower, viewer) = (duel.Players[0].Driver, duel.Players[1].Driver);
        // Holds where the thrower's game had each ball at each sixtieth of a second of its flight.
        Dictionary<(int Ball, int Time), Vector2> flights = [];
        List<float> gaps = [];
        // The thrower's balls are recorded before the viewer's are looked up. The viewer's game
        // sees a throw later, so the matching place is usually known by then; samples without one
        // are skipped.
        duel.RunUntil(() =>
        {
            foreach (var ball in thrower.Own.Court.balls)
                if (ball is { isThrown: true, MustBounceOffFloor: true, ballPhysicallyResolved: false })
                    flights[Key(ball)] = ball.Object.WorldPosition;
            foreach (var ball in viewer.Opponent.Court.balls)
                if (ball.isThrown && flights.TryGetValue(Key(ball), out var place))
                    gaps.Add(Vector2.Distance(place, ball.Side.Mirror(ball.Object.WorldPosition)));
            return duel.IsOver;
        });
        // Requires enough samples for the largest gap to mean something, as too few matching keys
        // could hide a deviation.
        Assert.True(gaps.Count > 100);
        Assert.InRange(gaps.Max(), 0, 0.6f);

        // Rounding gives both games the same key despite tiny differences in time: 0.5 s and 0.501
        // s both become 30.
        static (int, int) Key(RGBall ball) => (ball.ballId, (int)MathF.Round(60 * ball.GetBallTime()));
    }

    [Fact]
    public void A_bad_connection_does_not_make_players_seem_away()
    {
        using var duel = new LiveDuel(seed: 6, duration: 90, hasRope: false) { Delay = 0.8f, Loss = 0.2f };
        duel.RunUntil(() => duel.Players.All(static player => player.State.didBeginGame));
        var end = duel.Now + 60;
        // The check sits inside the condition so that it runs throughout the 60 seconds. A short
        // false absence would be missed if only the end were checked.
        duel.RunUntil(() =>
        {
            Assert.All(duel.Players, static player => Assert.Equal(Absence.None, ((LivePlayer)player.Driver.Opponent.Player).Absence));
            return duel.Now >= end;
        });
    }
}
