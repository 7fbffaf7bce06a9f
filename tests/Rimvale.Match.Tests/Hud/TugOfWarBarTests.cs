/*
 * Tests the rope that replaces the scoreboard, and how it decides a match. A change of lead has
 * two steps: SetPointDifferential alters the scores at once, while
 * ApplyDeltaScoreDifferentialVisual moves the rope when the points arrive, and only then can the
 * match end. Apart from the bot's test, which makes its own match, the tests use the one begun in
 * the constructor.
 */
namespace Rimvale.Match.Tests;

public sealed class TugOfWarBarTests : IDisposable
{
    readonly SimulatedMatch _match = new(connect: static (_, parameters) => new TugOfWar(parameters));

    public TugOfWarBarTests() => _match.Begin();

    TugOfWarBar Bar => _match.Driver.hudManager.tugOfWarBar!;

    public void Dispose() => _match.Dispose();

    [Fact]
    public void The_tug_of_war_bar_replaces_the_scoreboard() =>
        Assert.Equal((true, false), (Bar.IsActiveInHierarchy, _match.Driver.hudManager.woodenBoard.IsActiveInHierarchy));

    [Fact]
    public void A_lead_moves_the_tug_of_war_bar_when_its_points_have_arrived()
    {
        Lead(3);
        // Every point moves 50 from one side to the other, starting at 1000 each: 1000 + 3 * 50 =
        // 1150. The ratio stays at 0.5 until the points arrive, then becomes 1150 / 2000 = 0.575.
        Assert.Equal((1150, 850, 0.5f), (Bar.GetCurrentScore(), Bar.GetCurrentRedScore(), Bar.targetRatio));
        Bar.ApplyDeltaScoreDifferentialVisual(3);
        Assert.Equal(0.575f, Bar.targetRatio, 4);
        Assert.Equal(TugOfWarMode.Regular, Bar.currentMode);
    }

    [Fact]
    public void The_bot_does_not_win_a_tug_of_war_against_an_idle_player_within_55_seconds()
    {
        using var match = new SimulatedMatch(duration: 90, connect: static (_, parameters) => new GoodPlayers(parameters));
        match.Begin();
        match.RunFor(55);
        Assert.False(match.State.DidGameEnd());
        // A lead of 20 would win, so 19 is the most the bot may have against a player who never
        // throws.
        Assert.InRange(match.State.EnemyPlayerState.score, 3, 19);
    }

    [Theory]
    [InlineData(20, GameResult.Won)]
    [InlineData(-20, GameResult.Lost)]
    public void A_tug_of_war_ends_when_a_side_has_pulled_the_rope_over(int lead, GameResult result)
    {
        // Twenty points use up the other side's 1000, yet the match must keep running until they
        // arrive.
        Lead(lead);
        _match.RunFor(0.5f);
        Assert.Equal(MatchPhase.Running, _match.State.Phase);
        Bar.ApplyDeltaScoreDifferentialVisual(lead);
        _match.RunFor(0.1f);
        Assert.Equal((MatchPhase.Over, result), (_match.State.Phase, _match.State.gameResult));
    }

    [Fact]
    public void A_lead_that_shrinks_before_its_points_arrive_does_not_end_the_match()
    {
        Lead(20);
        // By the time the 20 points arrive the lead is only 19, and the current lead counts, not
        // the arriving points.
        Lead(19);
        Bar.ApplyDeltaScoreDifferentialVisual(20);
        _match.RunFor(0.1f);
        Assert.Equal((TugOfWarMode.Regular, MatchPhase.Running), (Bar.currentMode, _match.State.Phase));
    }

    [Fact]
    public void A_lead_lost_before_its_points_arrive_leaves_the_score_even()
    {
        Lead(3);
        Lead(0);
        Assert.Equal((1000, 1000), (Bar.GetCurrentScore(), Bar.GetCurrentRedScore()));
    }

    void Lead(int points) => Bar.SetPointDifferential(0.5f, points);

    /// <summary>
    /// The bucket of 2 is what gives the match its rope.
    /// </summary>
    class TugOfWar(GameStartParameters parameters) : DummyMetaGameAdapter(parameters)
    {
        public override RGMasterValues GetMasterValues() => new() { bucketID = 2 };
    }

    sealed class GoodPlayers(GameStartParameters parameters) : TugOfWar(parameters)
    {
        public override float GetPlayerAverageScorePerSecond() => 0.9f;
    }
}
