/*
 * Compares the text of recorded analytics events with what a match should report at its beginning,
 * at its end and for its cards. The nested Adapter takes the place of the game around the match:
 * its GetAnalytics hands out a Player that records into the Adapter's Events list, and its other
 * overrides supply fixed figures that reappear in the expected texts. The connect callback builds
 * the Adapter while the match is set up, so a test can read it only afterwards.
 */
namespace Rimvale.Match.Tests;

public class GamePlayAnalyticsManagerTests
{
    [Fact]
    public void Analytics_report_the_beginning_and_the_end_of_a_match()
    {
        Adapter game = null!;
        // Clumsiness is 0 because the expected end event has the same number for total_shots and
        // shots_made, so no throw may miss.
        using var match = new SimulatedMatch(duration: 20, connect: (_, parameters) => game = new(parameters)) { Clumsiness = 0 };
        match.Begin();
        Assert.Equal(["PelloraPlayStart opponent_id=test_user is_bot=True match_type=OneVsOne matchmake_time=0 cards="], game.Events);

        // The UFO card is announced twice but expected once in localCardUnlocks and localCardUses,
        // so repeated kinds are merged. The PONG card belongs to the other side and may appear
        // only under enemyCardUses.
        foreach (var card in new[] { TestCard.Make(CARD_TYPE.UFO), TestCard.Make(CARD_TYPE.UFO),
            TestCard.Make(CARD_TYPE.PONG, new MatchSide().Other) })
        {
            match.Driver.gameEventManager.NotifyCardUnlocked(card);
            match.Driver.gameEventManager.NotifyCardActivated(card);
        }
        // The lead is set only when the match is already ending, which makes the result Won with
        // no tie rounds. The scores are read again after the decision, because balls in flight can
        // still change them.
        match.RunUntil(match.State.IsGameEnding, atMost: 60);
        (match.State.LocalPlayerState.score, match.State.EnemyPlayerState.score) = (100, 30);
        match.RunUntilDecided();

        var shots = match.Driver.GetShotStatistics().NumShots;
        Assert.InRange(shots, 3, 20);
        var ownScore = match.State.LocalPlayerState.score;
        var otherScore = match.State.EnemyPlayerState.score;
        var figures =
            $"averagePlayerScore=45 botProfileId= botTargetScore={match.Driver.botPlayer!.GetBotTargetScore()} enemyScore={otherScore} "
            + $"playerScore={ownScore} scoreDiff={ownScore - otherScore} gameDuration={(int)match.State.GetTotalGameDuration()} gameNumber=3 "
            + "gameResult=Won tieRounds=0";
        Assert.Equal(
            [
                $"PelloraPlayEnd court=Dock player_ball= opponent_ball= result=Won total_shots={shots} shots_made={shots} cards=",
                $"GameEndedEvent {figures}",
                $"GameEndedEvent {figures} cardAdjustedTargetScore={match.Driver.botPlayer.GetCardAdjustedBotTargetScore()} court=Dock "
                + "localCardUnlocks=UFO localCardUses=UFO enemyCardUses=PONG localBallId=o84 enemyBall=o84",
            ],
            game.Events[^3..]);
        // Figures is the very object that GetGameEndParameters returned, so it shows what the
        // match wrote into it.
        Assert.Equal((ownScore, match.State.GetTotalGameDuration()), (game.Figures.localPlayerScore, game.Figures.totalGameDuration));
    }

    [Theory]
    [InlineData(false, "cooldown_sec=9")]
    [InlineData(true, "cooldown_score=40")]
    public void Analytics_report_each_card_during_the_first_steps_of_a_new_player(bool isUnlockedByScore, string cooldown)
    {
        Adapter game = null!;
        using var match = new SimulatedMatch(connect: (_, parameters) =>
        {
            // The parameters must be changed before the Adapter is built from them; the same holds
            // for isReplay in the replay test.
            parameters.cardsDisabled = false;
            return game = new(parameters) { IsInFirstSteps = true, IsUnlockedByScore = isUnlockedByScore };
        });
        match.Begin();
        var card = $"card_name=Ufo card_level=2 skill_mode={isUnlockedByScore} {cooldown}";
        Assert.Equal($"PlayStartCardData {card}", game.Events[^1]);

        match.Driver.gameEventManager.NotifyCardUnlocked(TestCard.Make(CARD_TYPE.UFO));
        // The disconnect ends the match while the card is unlocked but not activated, hence
        // is_used=False with is_unlocked=True.
        match.State.EnemyDisconnected();
        Assert.Contains($"PlayEndCardData {card} result=Won_forfeit is_used=False is_unlocked=True", game.Events);
    }

    [Fact]
    public void Analytics_do_not_report_replays()
    {
        Adapter game = null!;
        using var match = new SimulatedMatch(connect: (_, parameters) =>
        {
            parameters.isReplay = true;
            return game = new(parameters);
        });
        match.Begin();
        match.State.EnemyDisconnected();
        Assert.Empty(game.Events);
    }

    sealed class Adapter(GameStartParameters parameters) : DummyMetaGameAdapter(parameters)
    {
        public List<string> Events { get; } = [];

        public GameEndParameters Figures { get; } = new();

        public bool IsInFirstSteps { get; init; }

        public bool IsUnlockedByScore { get; init; }

        public override MatchAnalytics GetAnalytics() => new Player(Events, IsInFirstSteps);

        public override GameEndParameters GetGameEndParameters() => Figures;

        public override WagerGateWayInfo GetCurrentChallengeInfo() => new() { ID = "o22", courtNameForAnalytics = "Dock" };

        public override float GetPlayerAverageScorePerSecond() => 0.5f;

        /// <summary>
        /// The bucket selects the expected cooldown text: 2 leads to skill_mode=True and the score
        /// of 40 from uP, 1 to skill_mode=False and the 9 seconds from cooldownDuration.
        /// </summary>
        public override RGMasterValues GetMasterValues() => new() { bucketID = IsUnlockedByScore ? 2 : 1, isSkillUnlockCardsMode = true };

        /// <summary>
        /// Outside the first steps the list is empty, which is why the first test expects nothing
        /// after "cards=".
        /// </summary>
        public override List<CardModel> GetLocalPlayerSelectedCardModels() => IsInFirstSteps ? [new() { CardID = "UFO" }] : [];

        public override MultiplayerCardData GetCardDataForLocalPlayerCard(string cardId, int uniqueCardId) =>
            new() { cCID = cardId, cN = "Ufo", cL = 2, cooldownDuration = 9, uP = 40 };
    }

    sealed class Player(List<string> events, bool isInFirstSteps)
        : MatchAnalytics(new RecordedAnalytics(events, "match_id", "user_id", "game_number"))
    {
        public override string UserId => "ann";

        public override long GameNumber => 3;

        public override bool IsInFirstSteps => isInFirstSteps;

        /// <summary>
        /// Left empty so that the base implementation doesn't run and adds nothing to the recorded
        /// events.
        /// </summary>
        public override void TriggerPostFTUEGameEndEvent(string matchResult, ShotStatistics shots)
        {
        }
    }
}
