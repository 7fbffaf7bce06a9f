namespace Rimvale.Match.Tests;

public class GamePlayAnalyticsManagerTests
{
    [Fact]
    public void Tells_how_a_match_began_and_ended()
    {
        Adapter game = null!;
        using var match = new PlayedMatch(duration: 20, connect: (_, order) => game = new(order)) { Clumsiness = 0 };
        match.Begin();
        Assert.Equal(["PelloraPlayStart opponent_id=test_user is_bot=True match_type=OneVsOne matchmake_time=0"], game.Events);

        match.RunUntil(match.State.IsTimeUp, atMost: 60);
        match.State.LocalPlayerState.score = 100;
        match.RunUntilDecided();
        var shots = match.Driver.GetShotStatistics().oneShots + match.Driver.GetShotStatistics().twoShots + match.Driver.GetShotStatistics().threeShots;
        Assert.InRange(shots, 3, 20);
        Assert.Equal($"PelloraPlayEnd court=Dock player_ball= opponent_ball= result=Won total_shots={shots} shots_made={shots}", game.Events[^1]);
        Assert.Equal((100, match.State.GetTotalGameDuration()), (game.Figures.localPlayerScore, game.Figures.totalGameDuration));
    }

    sealed class Adapter(GameStartParameters order) : DummyMetaGameAdapter(order)
    {
        public List<string> Events { get; } = [];

        public GameEndParameters Figures { get; } = new();

        public override MatchAnalytics GetAnalytics() => new(new Analytics(Events), MatchId: "", UserId: "ann", GameNumber: 3);

        public override GameEndParameters GetGameEndParameters() => Figures;

        public override WagerGateWayInfo GetCurrentChallengeInfo() => new() { ID = "o22", courtNameForAnalytics = "Dock" };
    }

    sealed class Analytics(List<string> events) : RVAnalytics
    {
        static readonly string[] Ids = ["match_id", "user_id", "game_number", "cards"];

        public override void LogEvent(Event what, params IEnumerable<(string Key, object? Value)> data) =>
            events.Add($"{what} {string.Join(' ', data.Where(pair => !Ids.Contains(pair.Key)).Select(static pair => $"{pair.Key}={pair.Value}"))}");
    }
}
