namespace Rimvale.Match.Tests;

/// <summary>What a script may change about a match.</summary>
public sealed class ScriptedMatchTests : IDisposable
{
    readonly List<string> _events = [];
    readonly PlayedMatch _match;

    public ScriptedMatchTests() => _match = new(connect: (host, order) =>
    {
        host.Templates.Add("TutorialLayer", it => it.Add("Script").Add(new Script()).Object);
        order.gamePlayTutorial = new Tutorial { tutorialType = TutorialType.SECOND_OPPONENT };
        return new DummyMetaGameAdapter(order, analytics: new Pupil(_events));
    });

    Script Driver => (Script)_match.Driver.tutorialDriver!;

    public void Dispose() => _match.Dispose();

    [Fact]
    public void Begins_when_the_script_wants_it_and_ends_with_the_players_score()
    {
        _match.RunFor(6);
        Assert.True(_match.Driver.gameLoaded);
        Assert.False(_match.State.didBeginGame);
        Driver.Begin!();
        Assert.True(_match.State.didBeginGame);

        _match.RunFor(5);
        _match.State.LocalPlayerState.score = 6;
        Assert.False(_match.State.IsTimeUp());
        _match.RunUntil(() => Driver.FinalScore == 6);
        _match.RunFor(3);
        Assert.Equal((GameState.TimeUp, false), (_match.State.gameState, _match.State.DidGameEnd()));

        _match.State.HandleGameOverWithWinAfterTutorial();
        _match.RunFor(1);
        Assert.Equal((GameState.GameOver, GameResult.Won), (_match.State.gameState, _match.State.gameResult));
    }

    [Fact]
    public void Deals_the_cards_of_the_script_and_lets_the_bot_score_as_it_says()
    {
        _match.RunFor(0.1f);
        var card = Assert.Single(_match.Driver.gameStartParameters.localPlayerCardDatas);
        Assert.Equal((CARD_TYPE.UFO, "1", 4f), (card.cT, card.uCID, card.cooldownDuration));
        Assert.Equal(3, _match.Driver.botPlayer!.GetBotTargetScore());

        Driver.Begin!();
        var begin = _match.State.GetPlayTime();
        _match.RunUntil(() => _match.State.GetPlayTime() > begin + 100, atMost: 110);
        Assert.InRange(_match.State.EnemyPlayerState.score, 1, 3);
    }

    [Fact]
    public void Tells_analytics_of_each_throw_and_of_a_player_who_leaves()
    {
        _match.RunFor(6);
        Driver.Begin!();
        _match.Clumsiness = 0;
        _match.RunUntil(() => _match.Driver.GetShotStatistics().NumShots == 2);
        var zones = _match.Driver.GetShotStatistics();
        // Who leaves at once after a pause has left once.
        _match.Host.Pause();
        _match.Host.Resume();
        _match.Host.Quit();

        var shots = _events[(_events.IndexOf("PelloraFtueStageStart step=sling_shot") + 1)..^1];
        Assert.All(shots, static shot => Assert.Matches("^SlingShot zone=[123] made=True$", shot));
        Assert.Equal(zones.oneShots + 2 * zones.twoShots + 3 * zones.threeShots, shots.Sum(static shot => shot["SlingShot zone=".Length] - '0'));
        Assert.Equal("FTUEInterrupt step=sling_shot shots_attempted=2 shots_made=2 play_time=12.5", _events[^1]);
    }

    sealed class Pupil(List<string> events) : MatchAnalytics(new HeardEvents(events))
    {
        public override bool IsInFirstSteps => true;
    }

    sealed class Tutorial : RGGamePlayTutorial
    {
        public override CourtSettings? GetCourtSettings() => null;

        public override float GetDuration() => 0;

        public override List<string> GetOverrideLocalCardIds() => [RimvaleGameConstants.dummyCardId2];

        public override List<string>? GetOverrideEnemyCardIds() => null;

        public override int GetOverridenTargetBotScore() => 3;
    }

    sealed class Script : GamePlayTutorialDriver
    {
        public Action? Begin { get; private set; }

        public int FinalScore { get; private set; }

        public override void Init(GameManager gameManager) { }

        public override void SetBotPlayer(BotPlayer bot) { }

        public override void BeginTutorial() { }

        public override float GetPlayTimeForAnalytics() => 12.5f;

        public override bool IsBeginTimerDisabled(GameStartTimer countdown) => true;

        public override bool ShouldDelayBeginGame(Action begin)
        {
            Begin = begin;
            return true;
        }

        public override void BallThrown(RGBall ball) { }

        public override void BallDidEnter(RGBall ball) { }

        public override void BallDidNotEnter(RGBall ball) { }

        public override bool TimeUpWithLocalScore(int localScore)
        {
            FinalScore = localScore;
            return true;
        }

        public override bool GetUsePlayerScoreInsteadOfTimerToWin() => true;

        public override int GetPlayerScoreToWin() => 5;

        public override bool ShouldUseTutorialLayerForBallAndTrajectory() => true;

        public override bool IsSlingShotInsturctionsDisabled() => true;

        public override bool AreCleanShotAnimationsDisabled() => true;

        public override float GetOverrideMaxArcLength() => 0;

        public override float GetForceLocalPlayerCardCooldown() => 4;

        public override float GetBotScorePerSecond() => -1;

        public override int GetHardLimitBotScore() => -1;

        public override bool IsBotCardPlayingDisabled() => false;

        public override bool DoesPreferBotNotPlayCard() => false;

        public override float ShouldForceBotCardEvenIfUnlockedAfterSecondsLeft() => -100;

        public override bool ShouldIgnoreInterruptions() => true;
    }
}
