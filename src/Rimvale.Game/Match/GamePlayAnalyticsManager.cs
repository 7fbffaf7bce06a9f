/*
 * Counts the local player's throws and hits from the match's events, and reports to analytics
 * through Tell, which adds the fields common to the start and end events. Init decides whether
 * anything is reported: if not, _game stays null, no event is subscribed to and the counts stay 0.
 * Otherwise it sends the start event itself, while the end event waits for a caller.
 */
using Rimvale.Engine;

namespace Rimvale.Game;

/// <summary>
/// Tells analytics how a match began and ended, and in a scripted one how each throw went. Replays and matches that run by themselves
/// tell nothing.
/// </summary>
public sealed class GamePlayAnalyticsManager : Component
{
    GameManager _gameManager = null!;
    GameStartParameters _order = null!;
    /// <summary>
    /// Null means that this match reports nothing.
    /// </summary>
    MainGameHandler? _game;

    public int localPlayerShots { get; private set; }
    public int localPlayerShotsMade { get; private set; }

    public void Init(GameManager gameManager)
    {
        (_gameManager, _order) = (gameManager, gameManager.gameStartParameters);
        if (gameManager.IsReplay() || gameManager.metaGameAdapter.mainGameHandler is not { } game) return;
        _game = game;
        // Must precede the start event, which reads the match id and the matchmaking time from
        // extraData.
        _order.extraData.Init(game.runTimeInfoHandler.matchId);
        gameManager.gameEventManager.OnBallThrown += BallThrown;
        gameManager.gameEventManager.OnBallResolved += ShotResolved;
        TriggerPelloraPlayStartEvent();
    }

    public void TriggerPelloraPlayEndEvent()
    {
        // Without a current challenge there is no end event, just as there is no start event.
        if (_game is null || _gameManager.metaGameAdapter.GetCurrentChallengeInfo() is not { } room) return;
        var balls = _game.rgVDDataHolder.ballsManager;
        Tell(
            RVAnalytics.Event.PelloraPlayEnd,
            ("court", _game.rgVDDataHolder.GetRoomNameWithIdForAnalytics(room.ID)),
            ("player_ball", balls.GetBallName(_order.GetLocalBallId())),
            ("opponent_ball", balls.GetBallName(_order.GetEnemyBallId())),
            ("result", _gameManager.gsm.GetGameEndTypeForAnalytics()),
            ("total_shots", localPlayerShots),
            ("shots_made", localPlayerShotsMade));
    }

    void TriggerPelloraPlayStartEvent()
    {
        var adapter = _gameManager.metaGameAdapter;
        if (adapter.GetCurrentChallengeInfo() is null) return;
        Tell(
            RVAnalytics.Event.PelloraPlayStart,
            ("opponent_id", adapter.GetProfileId(localPlayer: false, forAnalytics: true)),
            ("is_bot", _gameManager.isBotGame),
            ("match_type", _order.GetPelloraMatchTypeForAnalytics()),
            ("matchmake_time", _order.extraData.matchMakeTime));
    }

    void BallThrown(RGBall ball)
    {
        // Counted at the throw, but hits count at the result, so a ball still in flight at the end
        // adds to total_shots and not to shots_made.
        if (!ball.enemyBall) localPlayerShots++;
    }

    void ShotResolved(RGBall ball, BallThrowResult result)
    {
        // An intermediary result is neither counted nor reported; otherwise a ball that gives one
        // before its final result could count twice.
        if (ball.enemyBall || result.intermediaryResult) return;
        if (result.didScore) localPlayerShotsMade++;
        // Hits count in all reported matches, but single throws are reported only where a tutorial
        // driver runs.
        if (_gameManager.tutorialDriver is not { } script) return;
        // The zone and outcome go out under the lesson's own event; any other tutorial type is
        // logged as None.
        var lesson = script.tutorialType switch
        {
            TutorialType.SLINGSHOT => RVAnalytics.Event.SlingShot,
            TutorialType.FIRST_OPPONENT => RVAnalytics.Event.FirstOpponent,
            TutorialType.POWER_CARD => RVAnalytics.Event.PowerCardUse,
            _ => RVAnalytics.Event.None,
        };
        _game?.RVAnalytics?.LogEvent(lesson, ("zone", ball.baseScore), ("made", result.didScore));
    }

    /// <summary>Sends an event with what all events of a match tell.</summary>
    void Tell(RVAnalytics.Event what, params IEnumerable<(string Key, object? Value)> data)
    {
        // _game can't be null here: the end event checks it first, and the start event is sent
        // after Init has set it.
        var player = _game!.gameSessionManager;
        // The game number is one less than the matches played, so 5 played gives 4. Without cards,
        // the last field is an empty string.
        _game.RVAnalytics?.LogEvent(
            what,
            [
                ("match_id", _order.extraData.matchId),
                ("user_id", player.CurrentUserGuestID),
                .. data,
                ("game_number", player.NumberOfMatchesPlayed - 1),
                ("cards", string.Join(',', _order.localPlayerCardDatas.Select(static card => card.cN))),
            ]);
    }
}
