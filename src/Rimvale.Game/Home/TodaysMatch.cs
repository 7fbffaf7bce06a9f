/*
 * Fills in a match order from the player's session and then follows the match: once the scene has
 * loaded, sleep is blocked and the way back to the menu is set, and the end of the match lifts the
 * block.
 */
namespace Rimvale.Game;

/// <summary>The match that the menu leads to: the player against Otto, on the court that the player chose.</summary>
sealed class TodaysMatch(MainGameHandler game) : DummyMetaGameAdapter(
    game.gameStartParameters ?? MakeOrder(game), () => game.rgVDDataHolder, new RecentScores(game.Host.Settings), game.metaAnalyticsManager)
{
    /// <summary>
    /// Runs only if the game holds no start parameters. It is static because the base constructor's
    /// arguments can't use the instance.
    /// </summary>
    public static GameStartParameters MakeOrder(MainGameHandler game)
    {
        var session = game.gameSessionManager;
        var player = session.UserProfile;
        var order = new GameStartParameters().InitForTesting();
        order.localBallData!.bID = session.selectedBallID is { Length: > 0 } chosen ? chosen : VDConstants.DEFAULT_BALL;
        order.enemyBallData!.bID = VDConstants.DEFAULT_BALL;
        (order.localPlayerName, order.localTrophies) = (player.name, player.scores.trophies);
        (order.enemyPlayerName, order.enemyTrophies) = ("Otto", 1284);
        var configuration = game.rgVDDataHolder;
        // A challenge's court goes before the highest unlocked one. If neither exists, or the
        // configuration lacks its id, the settings from InitForTesting stay.
        if ((session.challengeInfo ?? session.MaxUnlockedCourt) is { } room && configuration.GetCourtModelWithID(room.courtID) is { } court)
            order.SetCourtSettings(CourtSettings.CreateDefaultSettings((Court)court.courtType, court, configuration.RGMasterValues));
        return order;
    }

    public override void GameSceneDidLoad(GameStartParameters order, bool isBotGame)
    {
        game.OnGameLaunchedSuccessfully(RVConstants.SCENE.GAMEPLAY);
        game.UpdateSleepTimeOut(neverSleep: true);
        game.Host.Find<AnimationManager>()!.Continue = () => game.LoadScene(RVConstants.SCENE.MAINMENU);
    }

    public override void GameDidEnd(bool isSuccessfulMatch, bool isGameOwn)
    {
        base.GameDidEnd(isSuccessfulMatch, isGameOwn);
        // Without this, the setting from GameSceneDidLoad would outlast the match.
        game.UpdateSleepTimeOut(neverSleep: false);
    }
}
