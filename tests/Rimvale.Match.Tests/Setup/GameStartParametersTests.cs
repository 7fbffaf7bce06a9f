namespace Rimvale.Match.Tests;

public class GameStartParametersTests
{
    [Theory]
    [InlineData(RGGameType.Regular, true, 40f)]
    [InlineData(RGGameType.SpecialEvent_FreeShooter, false, 50f)]
    [InlineData(RGGameType.SpecialEvent_PVP_Streak, true, 50f)]
    [InlineData(RGGameType.Tournament_Streak, true, 50f)]
    [InlineData(RGGameType.FriendVsFriend, true, 40f)]
    [InlineData(RGGameType.SinglePlayerEvent, false, 0f)]
    public void Each_kind_of_match_has_its_own_duration(RGGameType kind, bool isRegular, float duration)
    {
        var parameters = new GameStartParameters { gameType = kind, gameDuration = 40, streak = new() { duration = 50 } };
        Assert.Equal((isRegular, duration), (parameters.isRegularGame, parameters.GetGameDuration()));
    }

    [Fact]
    public void A_stand_alone_match_uses_default_settings()
    {
        var parameters = new GameStartParameters().InitForTesting();
        Assert.Equal((90f, "o84", "o84"), (parameters.GetGameDuration(), parameters.GetLocalBallId(), parameters.GetEnemyBallId()));
        Assert.False(parameters.IsSinglePlayerGame());

        var court = parameters.DetermineCourtType(isBotGame: true);
        Assert.Equal((Court.Generic, 1.1f, -0.22f, 2.44f), (court.court, court.hoopScale, court.minSpawnY, court.maxSpawnY));
        Assert.Same(court, parameters.DetermineCourtType(isBotGame: true));
    }

    [Fact]
    public void The_parameters_of_a_match_use_the_players_ball_and_the_configuration()
    {
        var game = new SampleGame();
        var parameters = new GameStartParameters(game).InitRegularGame(new() { gametimer = 75 });
        Assert.Equal((75f, "o91"), (parameters.GetGameDuration(), parameters.GetLocalBallId()));

        parameters = new GameStartParameters(game).InitForTournament();
        Assert.Equal((40f, "o91", 3, "o85"),
            (parameters.GetGameDuration(), parameters.GetLocalBallId(), parameters.localBallData!.bL, parameters.GetEnemyBallId()));

        var error = Assert.Throws<InvalidOperationException>(() => parameters.DetermineCourtType(isBotGame: true));
        Assert.Equal("CourtModel is null in non-tutorial game. IsBotGame: True", error.Message);
        parameters.courtModel = new() { courtType = 10, HoopScale = 0.9f, minSpawnY = -1, maxSpawnY = 2 };
        Assert.Equal((Court.Rooftop, 0.9f), (parameters.DetermineCourtType(isBotGame: true).court, parameters.courtSettings!.hoopScale));
    }

    sealed class SampleGame : IMatchParametersSource, IPlayerState
    {
        public SampleGame() => Configuration.IntializeAllManagers(this);

        public RG_VDDataHolder Configuration { get; } = new()
        {
            ballsListInfo = [new() { BallID = "o85" }, new() { BallID = "o91" }],
            tournamentStreak = new() { duration = 40 },
        };

        public string SelectedBallId => "o91";

        public IReadOnlyList<Engine.Color> ProfileColors => [];

        public bool HasFinishedPowerCardTutorial => true;

        public int GetBallUpgradedLevelNumberWithId(string ballId) => 3;

        public CardsSessionInfo? GetOwnedCard(string cardId) => null;

        public bool HasRoom(string roomId) => true;
    }
}
